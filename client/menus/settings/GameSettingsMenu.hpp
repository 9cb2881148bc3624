#pragma once
#include "client/menus/settings/SettingsPage.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// How many pictures a second the game shows.
class FrameRateChoice : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, fps30), (Engine::Child<Engine::Toggle>, fps60),
                     (Engine::Color, normalColor), (Engine::Color, selectedColor))  // of the toggles' labels

    void Created() override;
    void Enabled() override;

private:
    void Show();
};

// What the player hears, sees and is asked in the game.
class GameSettingsMenu : public SettingsPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, showTutorials), (Engine::Child<Engine::Toggle>, showProfitsPanel),
                     (Engine::Child<Engine::Toggle>, showAA), (Engine::Child<Engine::Toggle>, scannerZoomedInView),
                     (Engine::Child<Engine::Toggle>, skipLoadingScreen),
                     (Engine::Child<Engine::Toggle>, landAuctionConfirmation))

    void Created() override;
};

}  // namespace Gushmere::Client
