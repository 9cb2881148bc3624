#pragma once
#include "client/devtools/Panels.hpp"
#include "tools/gallery/Stage.hpp"

namespace Gallery {

// Opens a developer panel over the current screen, as in a game started with --developer.
//
//   auto& editor = OpenPanel<AiUpgradeProfilePanel>(stage, "Rivals: profiles");
template <class T = Gushmere::Client::Panel>
T& OpenPanel(Stage& stage, std::string_view title) {
    Gushmere::Client::Panels& panels = Gushmere::Client::Panels::Begin();
    panels.CloseAll();
    T& panel = dynamic_cast<T&>(panels.Open(title));
    stage.Hand.Step(2);
    return panel;
}

}  // namespace Gallery
