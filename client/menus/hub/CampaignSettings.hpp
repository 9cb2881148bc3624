#pragma once
#include <vector>

#include "client/foundation/widgets/Choosing.hpp"
#include "client/menus/hub/PrivateCampaign.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// Where a player says which campaign he and his friends play, and how.
class CampaignSettings : public Engine::Component {
public:
    using Toggles = std::vector<Engine::Handle<Engine::Toggle>>;
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, campaigns), (Engine::Child<Engine::Label>, campaignDescription),
                     (Engine::Child<Engine::Toggle>, aiEnabledToggle),
                     (Toggles, aiDifficultyToggles),  // as PrivateCampaign lists them
                     (Engine::Child<Engine::Label>, difficultyDescription),
                     (Engine::Child<SnapSlider>, startingMoneySlider),
                     (Engine::Child<Engine::Label>, startingMoneyIndicator),
                     (Engine::Child<SnapSlider>, turnTimerSlider),  // in hours
                     (Engine::Child<Engine::Label>, turnTimerIndicator))

    PrivateCampaign Wish;
    Base::Event<CampaignSettings, int> Changed;

    void Created() override;
    void Enabled() override { Show(); }

private:
    void Show();
    void ShowCampaigns();
};

}  // namespace Gushmere::Client
