#pragma once
#include "engine/scene/Node.hpp"

namespace Engine {

// Returns the area that a node covers on the screen. For nodes in the world, this is the area that the main camera
// shows.
Rect GetScreenArea(const Node& node);

}  // namespace Engine
