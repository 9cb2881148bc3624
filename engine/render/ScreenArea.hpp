#pragma once
#include "engine/scene/Node.hpp"

namespace Engine {

// Returns the area that a node covers on the screen. Nodes in the world are measured as the main camera shows them.
Rect GetScreenArea(const Node& node);

}  // namespace Engine
