#include <nlohmann/json.hpp>
#include <utility>

#include "base/Log.hpp"
#include "client/foundation/popups/Questions.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/publisher/reports/AccountReports.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/net/Http.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

constexpr Base::Log AuthLog("HalvaneHelper");

static void ReportNewUser(const HalvaneLoginCallback& login) {
    AuthLog.Info("[HalvaneHelper] RequestHalvaneUser, user created");
    const std::string account = AccountReports::GetAccountName(login);
    AccountReports::SendCreateRoleDataReport();
    AccountReports::SendRegistrationLogReport(login, account);
    AccountReports::SendCreateRoleLogReport(account);
}

// One login at the chosen server, which creates the account there if necessary. The server is identified first; then
// the player proves who they are, either with this installation's key or with a token from the publisher.
class MultiplayerManager::LoginAttempt : public Engine::Component {
public:
    Engine::Routine LogIn(HalvaneLoginCallback given, Engine::Promise<> done) {
        login = std::move(given);
        std::exception_ptr failure;
        try {
            Engine::Routine identifying = IdentifyKnownServer();
            co_await identifying;
            Engine::Routine proving = InstallationAccount::Owns(login) ? ShowKey() : ShowToken();
            co_await proving;
            BeginSession();
        } catch (const std::exception& error) {
            const bool isAbandoned = !IsWanted();
            // A login that the server has refused also ends at the publisher. After a failed renewal, the session
            // continues.
            if (hasProof && !renewedUser && !isAbandoned) HalvaneSdkHelper::Instance()->ActiveLogin.reset();
            const bool isGarbled =
                dynamic_cast<const JsonError*>(&error) || dynamic_cast<const nlohmann::json::exception*>(&error);
            // The parser's message isn't passed on, because it quotes the answer, which contains the token.
            failure = isAbandoned ? std::make_exception_ptr(AbandonedLoginError())
                      : isGarbled
                          ? std::make_exception_ptr(std::runtime_error("The server's answer to the login is invalid."))
                          : std::current_exception();
        }
        GetNode().Destroy();
        failure ? done.Reject(failure) : done.Resolve();
    }

private:
    // Checks whether a known address still leads to the same server. In another network it may lead to a different one,
    // or somebody may intercept the connection. In that case, the player gets a separate account there, and their data
    // is only sent to the known server.
    Engine::Routine IdentifyKnownServer() {
        auto identifying = game.IdentifyServer(server, InBackground);
        here = co_await identifying;
        const auto isHere = [this](const std::string& known) { return SavefileHelper::ShareFolder(known, server); };
        if (InstallationAccount::KnowsOtherServer(here.Key, isHere)) {
            co_await Engine::Until{IsCalm};
            auto question = AskPlayer(*this, MakeUnknownServerQuestion(server));
            const bool isWanted = co_await question;
            if (!isWanted) throw UnknownServerError();
        }
        RequireWanted();
    }

    Engine::Routine ShowKey() {
        auto asking = game.Ask(Endpoints::GetLoginQuestion, {}, {}, InBackground);
        const Models::LoginQuestion question = co_await asking;
        RequireWanted();
        if (here.Key.empty()) here.Key = question.Server;  // the internal server only sends its key with this answer
        hasProof = true;
        auto answering = game.Ask(Endpoints::LogInWithKey, {},
                                  InstallationAccount::Answer(question.Question, here.Key, here.Site), InBackground);
        answer = co_await answering;
    }

    Engine::Routine ShowToken() {
        Base::Log("MultiplayerManager")
            .Info("AuthHalvaneUser with args user {}, game {}, channel {}", login.userId, login.game, login.channelNo);
        auto creating = game.Ask(Endpoints::RequestHalvaneUser, {},
                                 {login.userId, login.token, login.game, login.channelNo}, InBackground);
        const Models::RequestHalvaneUser user = co_await creating;
        AuthLog.Info("[HalvaneHelper] RequestHalvaneUser result: UserCreated {}", user.UserCreated);
        if (user.UserCreated) ReportNewUser(login);
        hasProof = true;
        AuthLog.Info("[HalvaneHelper] AuthHalvaneUser");
        auto answering = game.Ask(Endpoints::AuthHalvaneUser, {},
                                  {login.userId, login.token, login.game, login.channelNo}, InBackground);
        answer = co_await answering;
    }

    void BeginSession() {
        RequireWanted();
        if (renewedUser && *renewedUser != answer.UserID) {
            game.LogOut();
            throw std::runtime_error("The server has renewed the login for another user.");
        }
        game.identities[server] = here;
        if (server != InternalServerAddress) InstallationAccount::KeepServer(here.Key, server);
        game.SetSession(answer);
        if (answer.UserCreated) ReportNewUser(login);
        if (!std::exchange(game.isWatching, true)) game.WatchSession();
    }

    // Returns whether the player has neither logged out nor chosen another server or account since this login began.
    bool IsWanted() const {
        const auto& current = HalvaneSdkHelper::Instance()->ActiveLogin;
        return server == game.BaseURL && current && current->userId == login.userId;
    }
    void RequireWanted() const {
        if (!IsWanted()) throw AbandonedLoginError();
    }

    MultiplayerManager& game = *MultiplayerManager::Instance();
    const std::string server = game.BaseURL;
    const std::optional<int> renewedUser = game.renewedUser;
    HalvaneLoginCallback login;
    ServerIdentity here;
    Models::HalvaneAuthUserResponse answer;
    bool hasProof = false;  // whether the server has been sent what it needs to log the player in
};

Engine::Promise<> MultiplayerManager::LogInAs(const HalvaneLoginCallback& login) {
    AuthLog.Info("[HalvaneHelper] Starting auth process");
    return Authenticate(login).Then(Engine::NoOwner, [] {
        AuthLog.Info("[HalvaneHelper] Successfully logged in to Halvane-bound server account");
    });
}

Engine::Promise<> MultiplayerManager::Authenticate(const HalvaneLoginCallback& login) {
    Engine::Promise<> done;
    auto& attempt = GetRunningApp().GetOverlay().GetRoot().AddChild("login").Add<LoginAttempt>();
    attempt.StartRoutine(attempt.LogIn(login, done));
    return done;
}

}  // namespace Gushmere::Client
