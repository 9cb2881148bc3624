#pragma once
#include <string_view>

#include "engine/ui/Control.hpp"
#include "tools/gallery/Page.hpp"

namespace Gallery {

// Adds a widget of data/layouts/widgets. `place` is the middle of its left edge.
Engine::Node& AddWidget(Engine::Node& page, std::string_view layout, Engine::Vec2 place, std::string_view text = {});
Engine::Node& AddPanel(Engine::Node& page, const Engine::Rect& area);

// The states in which widgets can be shown without a pointer, so that all states can be compared.
inline constexpr const char* StateNames[] = {"at rest 平时", "pointed at 指向", "pressed 按下", "disabled 禁用"};
void Pose(Engine::Node& widget, int state);

}  // namespace Gallery
