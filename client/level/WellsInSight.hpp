#pragma once
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// How many wells a window over the level hides. Only those that can be seen count: where it goes gives no other away.
size_t CountWellsUnder(const Engine::Node& window);
size_t CountPipesUnder(const Engine::Node& window);

// Whether a line touches the area.
bool Crosses(const Engine::Rect& area, Engine::Vec2 from, Engine::Vec2 to);

}  // namespace Gushmere::Client
