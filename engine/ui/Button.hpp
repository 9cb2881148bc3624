#pragma once
#include "engine/ui/Control.hpp"

namespace Engine {

// Listen to Clicked.
class Button : public Control {};

}  // namespace Engine
