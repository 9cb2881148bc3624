#pragma once
#include "client/menus/settings/SettingsPage.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// The setting for the frame rate.
class FrameRateChoice : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, fps30), (Engine::Child<Engine::Toggle>, fps60),
                     // The colours of the toggles' labels.
                     (Engine::Color, normalColor), (Engine::Color, selectedColor))

    void Created() override;
    void Enabled() override;

private:
    void Show();
};

// The settings that the main menu offers without opening the settings.
class QuickSettings : public SettingsPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, showTutorials), (Engine::Child<Engine::Toggle>, showProfitsPanel),
                     (Engine::Child<Engine::Toggle>, showAA))

    void Created() override;
};

// Settings for sound, display and confirmation prompts.
class GameSettingsMenu : public SettingsPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, showTutorials), (Engine::Child<Engine::Toggle>, showProfitsPanel),
                     (Engine::Child<Engine::Toggle>, showAA), (Engine::Child<Engine::Toggle>, scannerZoomedInView),
                     (Engine::Child<Engine::Toggle>, skipLoadingScreen),
                     (Engine::Child<Engine::Toggle>, landAuctionConfirmation))

    void Created() override;
};

}  // namespace Gushmere::Client
