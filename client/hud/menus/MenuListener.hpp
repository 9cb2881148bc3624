#pragma once
#include <vector>

#include "client/app/TimeManager.hpp"
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// The level's menus: those open lie on a stack, and only the topmost is seen. The game stands as long as there is one.
// Its node's children are the menus; to add one, add a child with an id.
//
//   MenuListener::Of(GetScene()).OpenMenu("pauseMenu");
//
// Escape and the pause key press the open menu's button "close"; Escape opens the pause menu when it has nothing else
// to end. So does leaving the window, and so does coming back to a level that was left.
class MenuListener : public LevelComponent {
public:
    static MenuListener& Of(Engine::Scene& scene);  // the HUD has one, "menus"

    void OpenMenu(std::string_view id);
    void CloseCurrentMenu();  // the one below is seen again
    void CloseAll();          // and the game goes on
    bool AnyMenuOpen() const { return !menusOpened.empty(); }
    // In the last frame there was something else that a key may have ended: it isn't meant for the menus, too.
    bool WasBusy() const { return wasBusy; }

    void Created() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;

private:
    void Show();
    std::vector<Engine::Handle<Engine::Node>> menusOpened;
    TimeManager::Pause pause;
    bool wasOpen = false, wasBusy = false;  // in the last frame: one key does one thing
};

}  // namespace Gushmere::Client
