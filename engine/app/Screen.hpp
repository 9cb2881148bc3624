#pragma once
#include "engine/maths/Geometry.hpp"

namespace Engine {

// The window's picture, in pixels.
struct Screen {
    int Width = 1920, Height = 1080;
    Rect SafeArea{{0, 0}, {1920, 1080}};  // free of notches and round corners
    float Dpi = 96;
    bool HasFocus = true;  // false while the player is in another program
};

}  // namespace Engine
