#pragma once
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/online/RequestHelper.hpp"
#include "client/online/ServerAddress.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/multiplayer/AnswerLimits.hpp"
#include "core/multiplayer/MatchMessages.hpp"
#include "core/multiplayer/Messages.hpp"
#include "engine/async/Promise.hpp"

namespace Engine {
class HttpAllowance;
struct HttpRequest;
struct HttpResponse;
}  // namespace Engine

namespace Gushmere::Client {

struct HalvaneLoginCallback;

namespace Models = Multiplayer::Models;
namespace Endpoints = Multiplayer::Endpoints;

// Thrown if an unknown server answers at a known server's address, and the player doesn't want to use it.
struct UnknownServerError : std::runtime_error {
    UnknownServerError() : std::runtime_error("The player knows another server at this address.") {}
};

// Thrown if the player has logged out, or has chosen another server or account, while a login was running.
struct AbandonedLoginError : std::runtime_error {
    AbandonedLoginError() : std::runtime_error("The player has logged out or chosen another server meanwhile.") {}
};

// The connection to the game server: login and requests. core/multiplayer/Endpoints.hpp lists all requests.
//
//   MultiplayerManager& server = *MultiplayerManager::Instance();
//   server.Ask(Endpoints::GetFriends).Then(this, [this](const std::vector<Models::Friend>& friends) { ... })
//                                    .Catch(this, [](const std::exception& error) { DisplayRefusal(error); });
//   server.Ask(Endpoints::AcceptFriendRequest, {{"friend", std::to_string(id)}});
//   server.Ask(Endpoints::SetEquippedCosmetics, {}, {{portrait, frame}});
class MultiplayerManager : public Singleton<MultiplayerManager> {
public:
    MultiplayerManager();

    // --- Requests. The arguments are the URL's parameters, then the body, then options.
    template <class Answer>
    using AnswerOf = std::conditional_t<std::is_same_v<Answer, Multiplayer::Nothing>, void, Answer>;
    template <class Request, class Answer>
    Engine::Promise<AnswerOf<Answer>> Ask(const Multiplayer::Endpoint<Request, Answer>& endpoint,
                                          const Multiplayer::Parameters& parameters = {},
                                          const std::type_identity_t<Request>& sent = {},
                                          const RequestHelper& how = {}) {
        return Send({endpoint.Name, endpoint.Method, endpoint.Path, endpoint.RequiredRole}, parameters,
                    Multiplayer::EndpointText<Request>::Write(sent), how)
            .Then(Engine::NoOwner, [this, user = Session.UserID](const std::string& text) {
                Answer answer = ReadAnswer<Answer>(text);
                if constexpr (!std::is_same_v<Answer, Multiplayer::Nothing>) {
                    TrustServersIn(answer);
                    if constexpr (std::is_same_v<Answer, std::optional<Models::GameVersion>>) {
                        if (answer) VersionUpdated.Raise(*this, *answer);
                    }
                    if constexpr (std::is_same_v<Answer, std::vector<Models::ActiveCampaign>>) {
                        if (user == Session.UserID) LastActiveCampaigns = answer;
                    }
                    return answer;
                }
            });
    }
    int RequestCount = 0, SpinnerRequestCount = 0;
    Base::Event<MultiplayerManager, RequestHelper> RequestStarted;

    // --- Login
    LoginSession Session;
    bool LoggedIn() const { return !Session.Token.empty(); }
    std::string GetPlayer() const;  // the account's name, which includes its server
    // Administrators only see their tools while they have switched them on.
    bool UserIsAdmin() const { return Session.IsAdmin && AdminModeActive; }
    bool AdminModeActive = false;
    void SetAdminMode(bool isActive);
    // Logs in through the publisher, who may show a dialog. Calls during a login return the same promise.
    Engine::Promise<> LogIn();
    // Logs in with the publisher's answer, and creates the account on the server if necessary.
    Engine::Promise<> LogInAs(const HalvaneLoginCallback& login);
    Engine::Promise<> RefreshSession();  // gets a new token for the current user in the background
    void LogOut();
    // Starts a session from the server's login response. Throws if the token is invalid.
    void SetSession(const Models::HalvaneAuthUserResponse& answer);
    void ChangeUserName(const std::string& name);  // must be called when the server has accepted the name
    Base::Event<MultiplayerManager, bool> ChangeLoginEvent;
    struct NameChange {
        std::string Old, New;
    };
    Base::Event<MultiplayerManager, NameChange> ChangeUserEvent;
    Base::Event<MultiplayerManager, int> AdminModeChangedEvent;

    // --- The server
    std::string BaseURL = InternalServerAddress;
    std::string MatchMakingBaseURL;  // the server that finds games and opponents; if empty, BaseURL does
    // Uses the server that data/links.json names for the publisher's channel, unless the player has chosen one. Returns
    // whether the server has changed, so that the game must connect again.
    bool LoadBaseURL();
    bool IsMultiplayerEnabled = true;  // if false, the main menu doesn't show challenges
    bool IsAllowedUsername = true;     // whether the server lets the player choose a name
    Base::Event<MultiplayerManager, Models::GameVersion> VersionUpdated;
    // Changes the server and logs the player out; returns false if the address isn't secure.
    bool SetBaseURL(const std::string& address);
    // Begins a new connection: the next request identifies its server again, and the server's allowance is full.
    void ForgetIdentities();
    double GetAllowance() const;  // returns how many bytes the server may send now
    void PlayWithoutServer();     // uses the internal server until the game ends, without changing the player's choice
    // Returns the address at which the game first contacted this server. Local data about the server's games is stored
    // under that address.
    std::string FindHome() const;
    std::string HalvaneServerIdentifier = "0";  // "1" to "3" for the servers of data/links.json

    bool HasSubmittedChallenge = false;
    std::vector<Models::ActiveCampaign> LastActiveCampaigns;  // the player's games, as the server last listed them

    // --- Results of levels
    Engine::Promise<> SumbitChallengeScore(const ChallengeSubmission& done);  // the misspelling is required
    Engine::Promise<> SubmitSingleGame(int matchID, const std::string& server, const LevelProgressData& level);

private:
    // --- Sending requests
    using Question = Multiplayer::Endpoint<void, void>;
    Engine::Promise<std::string> Send(const Question& question, const Multiplayer::Parameters& parameters,
                                      std::string body, const RequestHelper& how);
    // Sends a request to the chosen server, or to one that it has named. The chosen server's allowance pays for both.
    Engine::Promise<Engine::HttpResponse> SendToHost(const std::string& server, Engine::HttpRequest request,
                                                     const RequestHelper& how, Multiplayer::Who sender);
    Engine::Promise<Engine::HttpResponse> SendWithToken(const Engine::HttpRequest& request);
    template <class Answer>
    static Answer ReadAnswer(const std::string& text) {
        try {
            return Multiplayer::ReadAnswer<Answer>(text);
        } catch (const std::exception&) {
            ReportInvalidAnswer();
            throw;
        }
    }
    static void ReportInvalidAnswer();
    void CloseEmptyAllowance();
    std::shared_ptr<Engine::HttpAllowance> allowance, closedAllowance;

    // --- The session
    class LoginAttempt;
    Engine::Promise<> Authenticate(const HalvaneLoginCallback& login);  // defined in LoginAttempt.cpp
    void KeepSession() const;
    void WatchSession();
    Engine::Promise<> RenewSession();  // never fails: if there is no new token, the session keeps the old one or ends
    bool isWatching = false;
    Engine::Promise<> refreshing = Engine::Promise<>::Resolved();
    // The user whose login is being renewed in the background. If the server then names another user, the player is
    // logged out. Otherwise, open menus would request everything again, and a server could cause endless logins.
    std::optional<int> renewedUser;

    // --- The server's identity
    static std::string GetDefaultBaseURL();
    void Enter(const std::string& address);
    bool isTemporaryServer = false;
    std::string serverKey;  // the key of the session's server, which may have several addresses
    // A server that has been identified since the start of the game: see core/multiplayer/Sites.hpp.
    struct ServerIdentity {
        // Pin is the only key that the server may use. It is empty without TLS, or if a recognised certificate
        // identifies the server.
        std::string Key, Site, Pin;
        bool IsNearby = false;  // whether the server is on this machine or in a private network
    };
    std::map<std::string, ServerIdentity> identities;
    Engine::Promise<ServerIdentity> IdentifyServer(const std::string& server, const RequestHelper& how);

    // --- Other servers. The token is only sent to the server that issued it, and to servers that the issuing server
    // names in an answer.
    template <class Answer>
    void TrustServersIn(const Answer& answer) {
        if constexpr (requires { answer.ServerAddress; }) Trust(answer.ServerAddress);
        if constexpr (requires { answer.ServerAdress; }) Trust(answer.ServerAdress);
        if constexpr (requires { answer.CampaignServerURL; }) Trust(answer.CampaignServerURL);
        if constexpr (requires { answer.CampaignServerUrl; }) Trust(answer.CampaignServerUrl);
    }
    template <class One>
    void TrustServersIn(const std::vector<One>& answers) {
        for (const One& answer : answers) TrustServersIn(answer);
    }
    void Trust(const std::string& address);
    bool MayBeNearby(const std::string& server) const;
    // The servers that the chosen one has named, and whether they may be in a private network. No server can make the
    // game control devices in the player's home: one on the internet can't name private addresses, and one in the home
    // can only name those without a path.
    std::map<std::string, bool> trusted;
};

}  // namespace Gushmere::Client
