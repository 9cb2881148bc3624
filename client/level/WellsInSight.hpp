#pragma once
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// Returns how many visible wells a window covers. Invisible ones don't count; otherwise the window's position would
// reveal them.
size_t CountWellsUnder(const Engine::Node& window);
size_t CountPipesUnder(const Engine::Node& window);

// Returns whether a line touches the area.
bool Crosses(const Engine::Rect& area, Engine::Vec2 from, Engine::Vec2 to);

}  // namespace Gushmere::Client
