#pragma once
#include <vector>

#include "client/app/TimeManager.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"

namespace Gushmere::Client {

// Manages the level's menus. Open menus form a stack of which only the topmost is visible, and the game is paused while
// there is one. The menus are the children of this node; to add one, add a child with an id.
//
//   MenuListener::Of(GetScene()).OpenMenu("pauseMenu");
//
// Escape and the pause key press the button "close" of the open menu. Escape opens the pause menu if there is nothing
// else to close. The pause menu also opens when the window loses focus, and when an unfinished level is continued.
class MenuListener : public LevelComponent {
public:
    // Returns the component of the node "menus" in the interface.
    static MenuListener& Of(Engine::Scene& scene) { return RequireInScene<MenuListener>(scene, "hud/menus"); }

    void OpenMenu(std::string_view id);
    void CloseCurrentMenu();  // shows the previous menu again
    void CloseAll();          // closes all menus and continues the game
    bool AnyMenuOpen() const { return !menusOpened.empty(); }
    // Returns whether something other than a menu was open in the last frame. A key like Escape may just have closed
    // it, and must not affect the menus as well.
    bool WasBusy() const { return wasBusy; }

    void Created() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;

private:
    void Show();
    void PauseIdleLevel();
    int lastPlayed = 0;  // the tick in which the player last did something
    size_t lastCommands = 0;
    std::vector<Engine::Handle<Engine::Node>> menusOpened;
    TimeManager::Pause pause;
    bool wasOpen = false, wasBusy = false;  // the previous frame's state, so that a key press has only one effect
};

}  // namespace Gushmere::Client
