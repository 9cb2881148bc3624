#pragma once
#include "client/mpcampaign/overview/Ledger.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Whose line, land or bar it is: people in their own frames, machines on a wooden board with a cogwheel, and a free
// seat without a face.
class CampaignOverviewTenant : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<FrameCosmeticData>, currentFrame), (Engine::Child<Engine::Node>, machine),
                     (Engine::Child<Engine::Image>, portrait), (Engine::Child<Engine::Image>, background),
                     (Engine::Child<Engine::Node>, cogwheel),
                     (Engine::Handle<Engine::Label>, nameText))  // only beside the pages

    void Setup(const Multiplayer::Models::PlayerInfo& seat);
};

// The colours of the players' lines: those of their tenants, strong enough for paper. Where two would look alike, the
// second is paler.
std::vector<Engine::Color> GetLineColors(const Seats& seats);

}  // namespace Gushmere::Client
