#pragma once
#include <string_view>

#include "engine/ui/Control.hpp"
#include "tools/gallery/Page.hpp"

namespace Gallery {

// A widget of data/layouts/widgets with the middle of its left end here.
Engine::Node& AddWidget(Engine::Node& page, std::string_view layout, Engine::Vec2 place, std::string_view text = {});
Engine::Node& AddPanel(Engine::Node& page, const Engine::Rect& area);

// The states side by side, so that all can be seen without a pointer.
inline constexpr const char* StateNames[] = {"at rest 平时", "pointed at 指向", "pressed 按下", "disabled 禁用"};
void Pose(Engine::Node& widget, int state);

}  // namespace Gallery
