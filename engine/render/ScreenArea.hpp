#pragma once
#include "engine/scene/Node.hpp"

namespace Engine {

// Returns the area that a node covers on the screen, for nodes in the world as seen by the main camera.
Rect GetScreenArea(const Node& node);

}  // namespace Engine
