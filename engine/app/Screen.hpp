#pragma once
#include "engine/maths/Geometry.hpp"

namespace Engine {

// Size and state of the window; all lengths are in pixels.
struct Screen {
    int Width = 1920, Height = 1080;
    Rect SafeArea{{0, 0}, {1920, 1080}};  // the part without notches and round corners
    float Dpi = 96;
    bool HasFocus = true;  // false while the player uses another program
};

}  // namespace Engine
