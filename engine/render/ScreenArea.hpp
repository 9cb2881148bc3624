#pragma once
#include "engine/scene/Node.hpp"

namespace Engine {

// What a node covers of the screen, through the main camera for things in the world.
Rect GetScreenArea(const Node& node);

}  // namespace Engine
