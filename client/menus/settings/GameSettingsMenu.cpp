#include "client/menus/settings/GameSettingsMenu.hpp"

#include "client/foundation/start/DisplaySettings.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FrameRateChoice);
ENGINE_COMPONENT(QuickSettings);
ENGINE_COMPONENT(GameSettingsMenu);

void FrameRateChoice::Created() {
    const auto choose = [this](int framesPerSecond) {
        return [this, framesPerSecond](Engine::Toggle&, bool isOn) {
            if (isOn) DisplaySettings::SetFrameRate(framesPerSecond);
            Show();
        };
    };
    Listen(fps30->Changed, choose(30));
    Listen(fps60->Changed, choose(60));
}

void FrameRateChoice::Enabled() {
    fps30->On = DisplaySettings::GetFrameRate() == 30;
    fps60->On = !fps30->On;
    Show();
}

void FrameRateChoice::Show() {
    for (const auto* toggle : {&*fps30, &*fps60})
        toggle->GetNode().Find("label")->Require<Engine::Label>().Tint = toggle->On ? selectedColor : normalColor;
}

void QuickSettings::Created() {
    Keep(*showTutorials, Settings::ShowTutorials);
    Keep(*showProfitsPanel, Settings::ShowProfitsPanel);
    Keep(*showAA, Settings::ShowAA, DisplaySettings::SetAntiAlias);
}

void GameSettingsMenu::Created() {
    Keep(*showTutorials, Settings::ShowTutorials);
    Keep(*showProfitsPanel, Settings::ShowProfitsPanel);
    Keep(*showAA, Settings::ShowAA, DisplaySettings::SetAntiAlias);
    Keep(*scannerZoomedInView, Settings::ScannerScope);
    Keep(*skipLoadingScreen, Settings::SkipLoadingScreen);
    Keep(*landAuctionConfirmation, Settings::LandAuctionConfirmation);
    if (auto* toggle = GetNode().Find<Engine::Toggle>("ctrlElbowToggle")) Keep(*toggle, Settings::CtrlToToggle);
}

}  // namespace Gushmere::Client
