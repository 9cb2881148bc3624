#pragma once
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/multiplayer/MatchMessages.hpp"

namespace Gushmere::Client {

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
};

}  // namespace Gushmere::Client
