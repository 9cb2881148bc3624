#pragma once
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/multiplayer/MatchMessages.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// The answer to every request while nobody speaks to the server.
template <class T = void>
struct NoServer {
    Engine::Promise<T> operator()(const auto&...) const {
        return Engine::Promise<T>::Rejected(std::runtime_error("There is no server."));
    }
};

// The game's side of its server, as far as the foundation asks.
class MultiplayerManager : public Singleton<MultiplayerManager> {
public:
    bool LoggedIn = false;
    bool UserIsAdmin() const { return Session.IsAdmin; }
    Base::Event<MultiplayerManager, int> AdminModeChangedEvent;
    LoginSession Session;

    std::string BaseURL;
    std::string HalvaneServerIdentifier = "0";  // "1" to "3" once a server is chosen
    int RequestCount = 0, SpinnerRequestCount = 0;
    bool HasSubmittedChallenge = false;
    std::vector<Multiplayer::Models::ActiveCampaign> LastActiveCampaigns;  // when last asked

    // --- Results of levels. Who speaks to the server puts its requests here; until then each fails.
    std::function<Engine::Promise<>(const ChallengeSubmission&)> SumbitChallengeScore = NoServer<>{};
    std::function<Engine::Promise<>(int matchID, const LevelProgressData&)> SubmitSingleGame = NoServer<>{};
    std::function<Engine::Promise<std::string>(int campaignGameID)> GetGameServer = NoServer<std::string>{};  // address
    std::function<Engine::Promise<>(const std::string& address, int campaignGameID, const LevelProgressData&)>
        SubmitCampaignLevel = NoServer<>{};
    std::function<Engine::Promise<>(int campaignGameID)> LeaveGame = NoServer<>{};  // the AI takes the seat
    std::string CampaignServerUrl;                                                  // of the open online campaign
};

}  // namespace Gushmere::Client
