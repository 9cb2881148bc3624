#pragma once
#include <vector>

#include "client/menus/hub/PrivateCampaign.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// Where a player says which campaign he and his friends play, and how.
class CampaignSettings : public Engine::Component {
public:
    using Toggles = std::vector<Engine::Handle<Engine::Toggle>>;
#define CAMPAIGN_SETTINGS_FIELDS(F)                                         \
    F(Engine::Child<Engine::List>, campaigns, {})                           \
    F(Engine::Child<Engine::Label>, campaignDescription, {})                \
    F(Engine::Child<Engine::Toggle>, aiEnabledToggle, {})                   \
    F(Toggles, aiDifficultyToggles, {}) /* as PrivateCampaign lists them */ \
    F(Engine::Child<Engine::Label>, difficultyDescription, {})              \
    F(Engine::Child<Engine::Slider>, startingMoneySlider, {})               \
    F(Engine::Child<Engine::Label>, startingMoneyIndicator, {})             \
    F(Engine::Child<Engine::Slider>, turnTimerSlider, {}) /* in hours */    \
    F(Engine::Child<Engine::Label>, turnTimerIndicator, {})
    GUSHMERE_FIELDS(CAMPAIGN_SETTINGS_FIELDS)
#undef CAMPAIGN_SETTINGS_FIELDS

    PrivateCampaign Wish;
    Base::Event<CampaignSettings, int> Changed;

    void Created() override;
    void Enabled() override { Show(); }

private:
    void Show();
    void ShowCampaigns();
};

}  // namespace Gushmere::Client
