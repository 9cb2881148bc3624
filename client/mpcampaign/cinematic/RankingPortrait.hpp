#pragma once
#include "client/mpcampaign/cinematic/EndGameCredits.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows a player in the final ranking or riding out of town, with the portrait that they use online. An AI is shown as
// the tenant whom it has played.
class RankingPortrait : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<FrameCosmeticData>, portrait), (Engine::Handle<Engine::Figure>, figure),
                     (Engine::Handle<Engine::Label>, rankText), (Engine::Handle<Engine::Label>, nameText))

    void Setup(const EndGamePlayer& player);
};

}  // namespace Gushmere::Client
