#pragma once
#include "engine/scene/Component.hpp"

namespace Engine {

// Marks a control that keyboard navigation reaches after all others, such as the cross of a window, which Escape
// presses anyway.
class ReachedLast : public Component {};

}  // namespace Engine
