#pragma once
#include "client/app/SceneSwitcher.hpp"
#include "engine/scene/Scene.hpp"
#include "tools/gallery/Stage.hpp"

namespace Gallery {

// Opens the main menu as it appears after the game has started.
inline void OpenMenu(Stage& stage) {
    const char* name = Gushmere::Client::SceneNames::MenuSceneName;
    if (auto* open = stage.App.FindScene(name)) open->Close();
    stage.Hand.Step();
    stage.App.OpenScene(name);
    stage.Hand.Wait(1.6f);
}

}  // namespace Gallery
