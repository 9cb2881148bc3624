#pragma once
#include "client/app/TimeManager.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Stops the town, and leads out of it.
class TownPauseMenu : public Engine::Component {
public:
#define TOWN_PAUSE_MENU_FIELDS(F)                     \
    F(Engine::Child<Engine::Button>, resume, {})      \
    F(Engine::Child<Engine::Button>, saveAndQuit, {}) \
    F(Engine::Child<Engine::Button>, close, {})
    GUSHMERE_FIELDS(TOWN_PAUSE_MENU_FIELDS)
#undef TOWN_PAUSE_MENU_FIELDS

    void Created() override;
    void Enabled() override;
    void Disabled() override { pause = {}; }
    void Resume() { GetNode().SetActive(false); }
    void ReturnToMenu();

private:
    TimeManager::Pause pause;
};

}  // namespace Gushmere::Client
