#pragma once
#include "client/menus/hub/MultiplayerMenu.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Where all games begin, and where levels and towns lead back to.
class MainMenu : public Engine::Component {
public:
#define MAIN_MENU_FIELDS(F)                                                         \
    F(Engine::Child<Engine::Node>, menu, {})                                        \
    F(Engine::Child<Engine::Button>, campaign, {}) /* the one played last */        \
    F(Engine::Child<Engine::Button>, level, {})    /* a single one that was left */ \
    F(Engine::Child<Engine::Button>, online, {})                                    \
    F(Engine::Child<Engine::Button>, quit, {})                                      \
    F(Engine::Child<MultiplayerMenu>, multiplayerMenu, {})
    GUSHMERE_FIELDS(MAIN_MENU_FIELDS)
#undef MAIN_MENU_FIELDS

    void Created() override;
    void Start() override;
    void Update() override;
    void Disabled() override;

private:
    Engine::VoiceId music{};
    void OpenOnline();
    void EnterOnline();
    void ShowOnline(bool isShown);
};

}  // namespace Gushmere::Client
