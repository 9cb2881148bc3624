#pragma once
#include <string_view>

#include "engine/ui/Control.hpp"
#include "tools/gallery/Page.hpp"

namespace Gallery {

// Adds a widget of data/layouts/widgets. `place` is the middle of its left edge.
Engine::Node& AddWidget(Engine::Node& page, std::string_view layout, Engine::Vec2 place, std::string_view text = {});
Engine::Node& AddPanel(Engine::Node& page, const Engine::Rect& area);

// Shows a widget in one of these states without a pointer, so that all states can be seen side by side.
inline constexpr const char* StateNames[] = {"at rest 平时", "pointed at 指向", "pressed 按下", "disabled 禁用"};
void Pose(Engine::Node& widget, int state);

}  // namespace Gallery
