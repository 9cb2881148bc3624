#pragma once
#include "client/mpcampaign/overview/Ledger.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A player's portrait beside lines and rows. AIs have a cogwheel.
class CampaignOverviewTenant : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<FrameCosmeticData>, currentFrame), (Engine::Child<Engine::Node>, cogwheel),
                     (Engine::Handle<Engine::Label>, nameText))  // only shown in the list of players

    void Setup(const Multiplayer::Models::PlayerInfo& seat);
};

// Returns the colours of the players' lines, based on the tenants' colours but strong enough for paper. If two are
// similar, the second one is lighter.
std::vector<Engine::Color> GetLineColors(const Seats& seats);

}  // namespace Gushmere::Client
