#pragma once
#include <vector>

#include "client/foundation/widgets/Choosing.hpp"
#include "client/menus/hub/PrivateCampaign.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// The settings for a campaign with friends.
class CampaignSettings : public Engine::Component {
public:
    using Toggles = std::vector<Engine::Handle<Engine::Toggle>>;
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, campaigns), (Engine::Child<Engine::Label>, campaignDescription),
                     (Engine::Child<Engine::Toggle>, aiEnabledToggle),
                     (Toggles, aiDifficultyToggles),  // sorted like PrivateCampaign::Difficulties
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
