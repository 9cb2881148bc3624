#pragma once
#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/online/RequestHelper.hpp"
#include "client/online/ServerAddress.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/multiplayer/EndpointTexts.hpp"
#include "core/multiplayer/MatchMessages.hpp"
#include "core/multiplayer/Messages.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

struct HalvaneLoginCallback;

namespace Models = Multiplayer::Models;
namespace Endpoints = Multiplayer::Endpoints;

// Another server answers where the player knows one, and he doesn't want to play on it.
struct StrangeServer : std::runtime_error {
    StrangeServer() : std::runtime_error("The player knows another server at this address.") {}
};

// The game's side of its server: who is logged in where, and every question. core/multiplayer/Endpoints.hpp lists them.
//
//   MultiplayerManager& server = *MultiplayerManager::Instance();
//   server.Ask(Endpoints::GetFriends).Then(this, [this](const std::vector<Models::Friend>& friends) { ... })
//                                    .Catch(this, [](const std::exception& error) { TellRefusal(error); });
//   server.Ask(Endpoints::AcceptFriendRequest, {{"friend", std::to_string(id)}});
//   server.Ask(Endpoints::SetEquippedCosmetics, {}, {{portrait, frame}});
class MultiplayerManager : public Singleton<MultiplayerManager> {
public:
    MultiplayerManager();

    // --- Questions. Who asks for names or numbers in the path gives them by name; then what is sent; then how.
    template <class Answer>
    using AnswerOf = std::conditional_t<std::is_same_v<Answer, Multiplayer::Nothing>, void, Answer>;
    template <class Request, class Answer>
    Engine::Promise<AnswerOf<Answer>> Ask(const Multiplayer::Endpoint<Request, Answer>& endpoint,
                                          const Multiplayer::Parameters& parameters = {},
                                          const std::type_identity_t<Request>& sent = {},
                                          const RequestHelper& how = {}) {
        return Send({endpoint.Name, endpoint.Method, endpoint.Path, endpoint.May}, parameters,
                    Multiplayer::EndpointText<Request>::Write(sent), how)
            .Then(Engine::NoOwner, [this](const std::string& text) {
                Answer answer = Multiplayer::EndpointText<Answer>::Read(text);
                if constexpr (!std::is_same_v<Answer, Multiplayer::Nothing>) {
                    Note(answer);
                    return answer;
                }
            });
    }
    int RequestCount = 0, SpinnerRequestCount = 0;
    Base::Event<MultiplayerManager, RequestHelper> RequestStarted;

    // --- Who is logged in
    LoginSession Session;
    bool LoggedIn() const { return !Session.Token.empty(); }
    std::string GetPlayer() const;  // names the account together with its server
    bool UserIsAdmin() const { return Session.IsAdmin; }
    // By the publisher, who may have a word with the player; a second call joins the first.
    Engine::Promise<> LogIn();
    // With what the publisher has answered: the account there is made if need be.
    Engine::Promise<> LogInAs(const HalvaneLoginCallback& login);
    Engine::Promise<> RefreshSession();  // for who is logged in: a new token, and nobody notices
    void LogOut();
    // Throws for a token that makes no sense. The saves stay the same on every server.
    void SetSession(const Models::HalvaneAuthUserResponse& answer);
    void ChangeUserName(const std::string& name);  // the server has accepted it
    Base::Event<MultiplayerManager, bool> ChangeLoginEvent;
    Base::Event<MultiplayerManager, std::string> ChangeUserEvent;  // the new name
    Base::Event<MultiplayerManager, int> AdminModeChangedEvent;

    // --- Where
    std::string BaseURL = ServerInside;
    bool SetBaseURL(const std::string& address);  // logs out; false: no address for secrets
    void MeetAnew() { meetings.clear(); }         // another one may answer there now: the player is asked
    void PlayWithout();                           // on the server inside, for this run: the chosen one stays chosen
    std::string FindHome() const;                 // where it was first met: what lies here of its games lies by that
    std::string HalvaneServerIdentifier = "0";    // "1" to "3" once a server is chosen

    bool HasSubmittedChallenge = false;
    std::vector<Models::ActiveCampaign> LastActiveCampaigns;  // when last asked

    // --- Results of levels
    Engine::Promise<> SubmitChallengeScore(const ChallengeSubmission& done);
    Engine::Promise<> SubmitSingleGame(int matchID, const std::string& server, const LevelProgressData& level);

private:
    using Question = Multiplayer::Endpoint<void, void>;
    Engine::Promise<std::string> Send(const Question& question, const Multiplayer::Parameters& parameters,
                                      std::string body, const RequestHelper& how);
    Engine::Promise<bool> Authenticate(const HalvaneLoginCallback& login);  // whether the account is new
    void Enter(const std::string& address);
    void KeepSession() const;
    std::string serverKey;  // of the one that the session is for, wherever it stands

    // Which servers have answered in this run: see core/multiplayer/Sites.hpp.
    struct Meeting {
        std::string Key, Site, Pin;  // the last is empty where a certificate vouches, or nobody
    };
    std::map<std::string, Meeting> meetings;
    Engine::Promise<Meeting> Meet(const std::string& server, const RequestHelper& how);
    Engine::Promise<Meeting> MeetKnown(const std::string& server, const RequestHelper& how);
    bool isForNow = false;
    void WatchSession();
    void Renew();
    bool isWatching = false;

    // The token goes to the server that wrote it and to those that it names.
    template <class Answer>
    void Note(const Answer& answer) {
        if constexpr (requires { answer.ServerAddress; }) trusted.insert(answer.ServerAddress);
        if constexpr (requires { answer.ServerAdress; }) trusted.insert(answer.ServerAdress);
        if constexpr (requires { answer.CampaignServerURL; }) trusted.insert(answer.CampaignServerURL);
        if constexpr (requires { answer.CampaignServerUrl; }) trusted.insert(answer.CampaignServerUrl);
    }
    template <class One>
    void Note(const std::vector<One>& answers) {
        for (const One& answer : answers) Note(answer);
    }
    std::set<std::string> trusted;
    Engine::Promise<> refreshing = Engine::Promise<>::Resolved();
};

}  // namespace Gushmere::Client
