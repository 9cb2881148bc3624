#include "client/online/MultiplayerManager.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <random>
#include <tuple>

#include "base/Binary.hpp"
#include "base/Keys.hpp"
#include "base/Log.hpp"
#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "client/publisher/Links.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/multiplayer/RequestNumber.hpp"
#include "core/multiplayer/Sites.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {
namespace {

constexpr Base::Log ServerLog("MultiplayerManager");
constexpr const char *AddressSetting = "PLAYERPREF_BASEURL", *KeyAt = "server_key ", *HomeOf = "home_of ";
constexpr int64_t Hour = 3600 * DateTime::TicksPerSecond;

struct Claims {
    DateTime Expiration;
    bool IsAdmin = false;
};

// Decodes the data in a server's token.
Claims ReadToken(const std::string& token) {
    const size_t begin = token.find('.') + 1, end = token.find('.', begin);
    if (begin == 0 || end == std::string::npos) throw std::runtime_error("The server's token has no content.");
    std::string text = token.substr(begin, end - begin);
    std::ranges::replace(text, '-', '+');
    std::ranges::replace(text, '_', '/');
    text.resize((text.size() + 3) / 4 * 4, '=');
    const Base::Bytes bytes = Base::FromBase64(text);
    const auto claims = nlohmann::json::parse(bytes.begin(), bytes.end());
    const auto expiration = claims.at("exp").get<int64_t>();
    if (expiration < 0 || expiration > DateTime{DateTime::MaxTicks}.UnixSeconds())
        throw std::runtime_error("The server's token has an impossible date.");
    return {DateTime::FromUnixSeconds(expiration), claims.value("role", "") == "admin"};
}

// Records which server uses an address. If a different server has used it, or already has a folder of that name, their
// games may have the same ids, so the new server's local data gets a separate folder.
void RecordServer(const std::string& address, const std::string& former, const std::string& key) {
    Engine::Preferences& preferences = GetRunningApp().Preferences;
    preferences.SetString(KeyAt + address, key);
    const std::string home = HomeOf + key;
    const auto isHere = [&](const std::string& other) { return SavefileHelper::ShareFolder(other, address); };
    const bool isTaken =
        (!former.empty() && former != key) || std::ranges::any_of(preferences.ListStrings(HomeOf), isHere);
    if (!isTaken || preferences.Has(home)) return;
    preferences.SetString(home, address + "-" + Base::Sha256(key).substr(0, 8));
}

// Numbers all requests that change something. The server recognises repeated requests by their numbers, so they can
// safely be sent again.
struct RequestNumbers {
    std::string Next() {
        std::random_device random;
        while (run.size() < 32) run += fmt::format("{:08x}", random());
        return fmt::format("{}-{}", run, ++count);
    }

private:
    std::string run;
    uint32_t count = 0;
};

bool IsForMatchMaker(std::string_view path) {
    return path.starts_with("/matchmaking") || path.starts_with("/serverselector") || path.starts_with("/privategame");
}

// The names of the settings with the publisher's servers. Its channels are served by different ones.
constexpr std::array Deployments{"serverOfficial", "serverThirdParty", "serverOverseas"};

}  // namespace

MultiplayerManager::MultiplayerManager() {
    const std::string chosen = GetRunningApp().Preferences.GetString(AddressSetting);
    if (IsValidUrl(chosen))
        BaseURL = chosen;
    else
        BaseURL = GetDefaultBaseURL();
    serverKey = GetRunningApp().Preferences.GetString(KeyAt + BaseURL);
    ForgetIdentities();
}

// ---- Requests

Engine::Promise<std::string> MultiplayerManager::Send(const Question& question,
                                                      const Multiplayer::Parameters& parameters, std::string body,
                                                      const RequestHelper& how) {
    const bool isForMatchMaker = !MatchMakingBaseURL.empty() && IsForMatchMaker(question.Path);
    const std::string server = !how.Server.empty() ? how.Server : isForMatchMaker ? MatchMakingBaseURL : BaseURL;
    const bool isOwn = server == BaseURL || server == MatchMakingBaseURL || trusted.contains(server);
    if (!isOwn || !IsValidUrl(server)) {
        return Engine::Promise<std::string>::Rejected(
            std::runtime_error("This server's identity couldn't be confirmed."));
    }
    const auto met = identities.find(server);
    if (server != InternalServerAddress && met == identities.end()) {
        return IdentifyServer(server, how)
            .Then(Engine::NoOwner, [=, this, player = GetPlayer()](const ServerIdentity&) {
                const bool isSame = question.RequiredRole == Multiplayer::Who::Anyone || player == GetPlayer();
                if (!isSame) throw std::runtime_error("Another player has logged in meanwhile.");
                return Send(question, parameters, body, how);
            });
    }
    // Rejects the request if another server answers at this address, because a token must only be sent to the server
    // that issued it.
    if (question.RequiredRole != Multiplayer::Who::Anyone && met != identities.end() && met->second.Key != serverKey) {
        return Engine::Promise<std::string>::Rejected(
            Engine::HttpError("Another server answers here.", {0, {}, "", Engine::HttpFailure::Unproven}));
    }
    Engine::HttpRequest request;
    if (met != identities.end()) request.ServerKey = met->second.Pin;
    using Multiplayer::Verb;
    request.Method = question.Method == Verb::Post ? "POST" : question.Method == Verb::Patch ? "PATCH" : "GET";
    request.Url = server + Multiplayer::EndpointAddress(question.Path, parameters);
    request.Body = std::move(body);
    if (question.Method != Verb::Get) {
        request.IsSafeToRepeat = true;
        auto& numbers = GetRunningApp().Members.GetOrAdd<RequestNumbers>();
        request.Headers.emplace_back(Multiplayer::RequestNumber, numbers.Next());
    }

    return SendToHost(server, std::move(request), how, question.RequiredRole)
        .Then(Engine::NoOwner, [](const Engine::HttpResponse& answer) { return answer.Body; });
}

Engine::Promise<Engine::HttpResponse> MultiplayerManager::SendToHost(const std::string& server,
                                                                     Engine::HttpRequest request,
                                                                     const RequestHelper& how,
                                                                     Multiplayer::Who sender) {
    request.TimeoutSeconds = static_cast<float>(how.Timeout.value_or(20));
    request.Retries = how.Retries;
    request.MostBytes = 4 << 20;
    request.IsAwaited = how.ShowSpinner;
    request.AvoidsPrivateNetworks = !MayBeNearby(server);
    if (BaseURL != InternalServerAddress) request.Allowance = allowance;
    ++RequestCount;
    SpinnerRequestCount += how.ShowSpinner;
    RequestStarted.Raise(*this, how);
    return (sender == Multiplayer::Who::Anyone ? GetRunningApp().Http.Send(std::move(request)) : SendWithToken(request))
        .Finally(Engine::NoOwner, [this, isShown = how.ShowSpinner] {
            --RequestCount;
            SpinnerRequestCount -= isShown;
            CloseEmptyAllowance();
        });
}

// Once the server has used up its allowance, tells the player and deletes the rules that it has left on the disk.
void MultiplayerManager::CloseEmptyAllowance() {
    if (!allowance->IsEmpty() || allowance == closedAllowance) return;
    closedAllowance = allowance;
    ServerLog.Warn("{} has sent too much.", BaseURL);
    SavefileHelper::Instance()->ClearMultiplayerCache();
    SavefileHelper::Instance()->Announce("online_too_much");
}

double MultiplayerManager::GetAllowance() const { return allowance->GetLeft(); }

void MultiplayerManager::ForgetIdentities() {
    identities.clear();
    allowance = GetRunningApp().Http.OpenAllowance();
}

// Sends a request with the session's token. If the server no longer accepts the token, for example because the computer
// was asleep when it expired, the request is sent once more with a new one.
Engine::Promise<Engine::HttpResponse> MultiplayerManager::SendWithToken(const Engine::HttpRequest& request) {
    const auto send = [this, request] {
        Engine::HttpRequest signedRequest = request;
        signedRequest.Headers.emplace_back("Authorization", "bearer " + Session.Token);
        return GetRunningApp().Http.Send(std::move(signedRequest));
    };
    if (!LoggedIn()) return send();
    const auto renew = [=, this, token = Session.Token, player = GetPlayer()](const std::exception& error) {
        if (Engine::GetStatus(error) != 401) throw;
        ServerLog.Info("Session token no longer valid. Refreshing session.");
        // A renewal may never end, because the publisher can ask the player.
        constexpr float LongestRenewal = 20;
        const Engine::Promise<> renewing = token == Session.Token ? RenewSession() : Engine::Promise<>::Resolved();
        const auto sendAgain = [=, this, failure = std::current_exception()] {
            const bool isRenewed = LoggedIn() && token != Session.Token && player == GetPlayer();
            if (!isRenewed) std::rethrow_exception(failure);
            return send();
        };
        return PromiseTimer::Instance()->WaitAtMost(LongestRenewal, renewing).Then(Engine::NoOwner, sendAgain);
    };
    return Recover(send(), Engine::NoOwner, renew);
}

void MultiplayerManager::Trust(const std::string& address) {
    if (address == InternalServerAddress && BaseURL != address) return;
    const auto met = identities.find(BaseURL);
    constexpr size_t MostServers = 1'000;  // a server could name new ones for ever
    if (trusted.size() == MostServers) trusted.clear();
    const bool hasPath = address.find('/', std::string_view("https://").size()) != std::string::npos;
    // If the player has reconnected meanwhile, the server isn't identified yet. Only the internal one never is.
    trusted[address] = met == identities.end() ? BaseURL == InternalServerAddress : met->second.IsNearby && !hasPath;
}

bool MultiplayerManager::MayBeNearby(const std::string& server) const {
    const auto named = trusted.find(server);
    return server == BaseURL || named == trusted.end() || named->second;
}

// ---- Identifying the server

// Identifies the server before any personal data is sent; afterwards no other server is accepted. If a different server
// uses the address now, the start screen asks the player. The server signs its identity: either its own key, which all
// further connections must use, or its address, which must then be confirmed by a recognised certificate.
Engine::Promise<MultiplayerManager::ServerIdentity> MultiplayerManager::IdentifyServer(const std::string& server,
                                                                                       const RequestHelper& how) {
    if (server == InternalServerAddress)
        return Engine::Promise<ServerIdentity>::Resolved(ServerIdentity{"", server, ""});
    if (const auto met = identities.find(server); met != identities.end())
        return Engine::Promise<ServerIdentity>::Resolved(met->second);
    return SendToHost(server,
                      {.Url = server + Multiplayer::EndpointAddress(Endpoints::GetLoginQuestion.Path),
                       .ServerKey = Engine::HttpRequest::AnyKey},
                      how, Multiplayer::Who::Anyone)
        .Then(Engine::NoOwner, [this, server](const Engine::HttpResponse& answer) {
            const auto asked = Multiplayer::ReadAnswer<Models::LoginQuestion>(answer.Body);
            const std::string pin = Base::GetPin(asked.Server), site = Multiplayer::NormalizeAddress(server);
            const auto isFor = [&](const std::string& what) {
                return Base::IsSignedBy(asked.Server, Multiplayer::MakeLoginText(what, asked.Question),
                                        asked.Signature);
            };
            const bool isNearby = answer.IsFromPrivateNetwork;
            if (server.starts_with("https:") && isFor(pin))
                return identities[server] = {asked.Server, pin, pin, isNearby};
            if (isFor(site)) return identities[server] = {asked.Server, site, "", isNearby};
            throw Engine::HttpError("This server goes by another address.", {.Status = 421, .Body = ""});
        });
}

// ---- Results of levels

Engine::Promise<> MultiplayerManager::SumbitChallengeScore(const ChallengeSubmission& done) {
    return Ask(Endpoints::SumbitChallengeScore, {},
               {done.Profit, done.Depth, ToBase64(done.ReplayCommands), done.ReplayVersion, done.ChallengeID});
}

Engine::Promise<> MultiplayerManager::SubmitSingleGame(int matchID, const std::string& server,
                                                       const LevelProgressData& level) {
    return Ask(Endpoints::SubmitSingleGame, {{"match", std::to_string(matchID)}},
               {level.Score, ToBase64(level.Commands), level.ReplayVersion}, {.Server = server});
}

// ---- The session

std::string MultiplayerManager::GetPlayer() const {
    return std::to_string(Session.UserID) + " " + SavefileHelper::Instance()->ConnectionString;
}

Engine::Promise<> MultiplayerManager::LogIn() { return HalvaneHelper::Instance()->ShowLogin(); }

// Returns the address at which the game first contacted this server. Local data about the server's games is stored
// under that address.
std::string MultiplayerManager::FindHome() const {
    if (serverKey.empty()) return BaseURL;
    Engine::Preferences& preferences = GetRunningApp().Preferences;
    const std::string key = HomeOf + serverKey;
    if (!preferences.Has(key)) preferences.SetString(key, BaseURL);
    return preferences.GetString(key);
}

Engine::Promise<> MultiplayerManager::RefreshSession() {
    if (!refreshing.IsSettled()) return refreshing;
    const HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    const bool isKnown = publisher.ActiveLogin && DateTime::Now() < publisher.TokenExpiration;
    return refreshing = isKnown ? Authenticate(*publisher.ActiveLogin) : LogIn();
}

void MultiplayerManager::SetSession(const Models::HalvaneAuthUserResponse& answer) {
    ServerLog.Info("Setting session for '{}'", answer.UserName);
    ServerLog.Info("The user's id is {}", answer.UserID);
    const Claims claims = ReadToken(answer.AuthToken);
    SavefileHelper& saves = *SavefileHelper::Instance();
    const LoginSession before = Session;
    if (const auto met = identities.find(BaseURL); met != identities.end())
        RecordServer(BaseURL, std::exchange(serverKey, met->second.Key), met->second.Key);
    Session = {.Token = answer.AuthToken,
               .Username = answer.UserName,
               .Expiration = claims.Expiration,
               .UserID = answer.UserID,
               .Blocked = answer.Blocked,
               .FriendCode = answer.FriendCode};
    Session.IsAdmin = claims.IsAdmin;
    saves.ConnectionString = FindHome();
    saves.SetSaveOwner(Session.UserID);
    KeepSession();
    const auto tell = [](const LoginSession& one) {
        return std::tuple(one.Token.empty(), one.UserID, one.Username, one.Blocked, one.IsAdmin, one.FriendCode);
    };
    // Doesn't raise the event if the same user has only received a new token.
    if (tell(before) != tell(Session)) ChangeLoginEvent.Raise(*this, true);
}

void MultiplayerManager::LogOut() {
    ServerLog.Info("LogOut()");
    Session = {};
    // A renewal that is still running belongs to the former session.
    renewedUser.reset();
    refreshing = Engine::Promise<>::Resolved();
    trusted.clear();
    LastActiveCampaigns.clear();
    KeepSession();
    ChangeLoginEvent.Raise(*this, false);
}

void MultiplayerManager::ChangeUserName(const std::string& name) {
    ServerLog.Info("Changing username for '{0}'", Session.UserID);
    const std::string before = std::exchange(Session.Username, name);
    KeepSession();
    ChangeUserEvent.Raise(*this, {before, name});
}

void MultiplayerManager::SetAdminMode(bool isActive) {
    AdminModeActive = isActive;
    AdminModeChangedEvent.Raise(*this, 0);
}

// Renews the token an hour before it expires, because games can last longer.
void MultiplayerManager::WatchSession() {
    PromiseTimer::Instance()->WaitFor(60).Then(Engine::NoOwner, [this] {
        WatchSession();
        if (!LoggedIn() || DateTime::Now().Ticks + Hour < Session.Expiration.Ticks) return;
        ServerLog.Info("Login session expired or expiring soon: requesting new token");
        RenewSession();
    });
}

Engine::Promise<> MultiplayerManager::RenewSession() {
    renewedUser = Session.UserID;
    return RefreshSession()
        .Finally(Engine::NoOwner, [this] { renewedUser.reset(); })
        .Catch(Engine::NoOwner, [this](const std::exception& error) {
            if (Engine::GetStatus(error) == 401) {  // the account doesn't exist any more
                ServerLog.Warn("Error while authenticating. Logging out.");
                return LogOut();
            }
            ServerLog.Warn("The login can't be renewed at the moment.");
        });
}

void MultiplayerManager::ReportInvalidAnswer() {
    // The answer isn't logged, because it may contain a token.
    Base::Log("RestClient").Warn("RestClient - Invalid JSON format");
}

// Returns the server for the publisher's channel, or the internal one if data/links.json names none.
std::string MultiplayerManager::GetDefaultBaseURL() {
    const HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    const std::string host = GetSetting(Deployments[publisher.IsThirdPartyChina() ? 1
                                                    : publisher.IsOverseas()      ? 2
                                                                                  : 0]);
    return host.empty() ? InternalServerAddress : "https://" + host;
}

bool MultiplayerManager::LoadBaseURL() {
    const std::string address = GetDefaultBaseURL();
    if (GetRunningApp().Preferences.Has(AddressSetting) || isTemporaryServer || address == BaseURL) return false;
    Enter(address);
    return true;
}

bool MultiplayerManager::SetBaseURL(const std::string& given) {
    const std::string address = NormalizeServerAddress(given);
    for (size_t i = 0; i < Deployments.size(); ++i) {
        const std::string host = GetSetting(Deployments[i]);
        if (!host.empty() && address.find(host) != std::string::npos) HalvaneServerIdentifier = std::to_string(i + 1);
    }
    if (!IsValidUrl(address)) {
        ServerLog.Error("Trying to set invalid http url as base url: {}", address);
        return false;
    }
    ServerLog.Info("Set BaseURL: {}", address);
    GetRunningApp().Preferences.SetString(AddressSetting, address);
    isTemporaryServer = false;
    if (address != BaseURL) Enter(address);
    return true;
}

void MultiplayerManager::PlayWithoutServer() {
    Enter(InternalServerAddress);
    isTemporaryServer = true;
}

void MultiplayerManager::Enter(const std::string& address) {
    BaseURL = address;
    MatchMakingBaseURL.clear();
    ForgetIdentities();
    serverKey = GetRunningApp().Preferences.GetString(KeyAt + BaseURL);
    HalvaneSdkHelper::Instance()->ActiveLogin.reset();  // its token is only valid for the former server
    LogOut();  // also deletes the token on disk, so that the next start doesn't send it to another server
}

// Saves the session. Sessions of the internal server aren't saved if it only replaces the chosen server temporarily.
void MultiplayerManager::KeepSession() const {
    if (!isTemporaryServer) SavefileHelper::Instance()->SaveLoginSession(Session);
}

}  // namespace Gushmere::Client
