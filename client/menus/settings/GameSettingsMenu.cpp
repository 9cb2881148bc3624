#include "client/foundation/start/DisplaySettings.hpp"
#include "client/menus/settings/SettingsPage.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The setting for the frame rate.
class FrameRateChoice : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, fps30), (Engine::Child<Engine::Toggle>, fps60),
                     // The colours of the toggles' labels.
                     (Engine::Color, normalColor), (Engine::Color, selectedColor))

    void Created() override {
        const auto choose = [this](int framesPerSecond) {
            return [this, framesPerSecond](Engine::Toggle&, bool isOn) {
                if (isOn) DisplaySettings::SetFrameRate(framesPerSecond);
                Show();
            };
        };
        Listen(fps30->Changed, choose(30));
        Listen(fps60->Changed, choose(60));
    }

    void Enabled() override {
        fps30->On = DisplaySettings::GetFrameRate() == 30;
        fps60->On = !fps30->On;
        Show();
    }

private:
    void Show() {
        for (const auto* toggle : {&*fps30, &*fps60})
            toggle->GetNode().Find("label")->Require<Engine::Label>().Tint = toggle->On ? selectedColor : normalColor;
    }
};
ENGINE_COMPONENT(FrameRateChoice);

// The settings that the main menu offers without opening the settings.
class QuickSettings : public SettingsPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, showTutorials), (Engine::Child<Engine::Toggle>, showProfitsPanel),
                     (Engine::Child<Engine::Toggle>, showAA))

    void Created() override {
        Keep(*showTutorials, Settings::ShowTutorials);
        Keep(*showProfitsPanel, Settings::ShowProfitsPanel);
        Keep(*showAA, Settings::ShowAA, DisplaySettings::SetAntiAlias);
    }
};
ENGINE_COMPONENT(QuickSettings);

// Settings for sound, display and confirmation prompts.
class GameSettingsMenu : public QuickSettings {
public:
    GUSHMERE_DERIVED_MEMBERS(QuickSettings, (Engine::Child<Engine::Toggle>, scannerZoomedInView),
                             (Engine::Child<Engine::Toggle>, skipLoadingScreen),
                             (Engine::Child<Engine::Toggle>, landAuctionConfirmation))

    void Created() override {
        QuickSettings::Created();
        Keep(*scannerZoomedInView, Settings::ScannerScope);
        Keep(*skipLoadingScreen, Settings::SkipLoadingScreen);
        Keep(*landAuctionConfirmation, Settings::LandAuctionConfirmation);
        if (auto* toggle = GetNode().Find<Engine::Toggle>("ctrlElbowToggle")) Keep(*toggle, Settings::CtrlToToggle);
    }
};
ENGINE_COMPONENT(GameSettingsMenu);

}  // namespace Gushmere::Client
