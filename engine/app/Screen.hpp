#pragma once
#include "engine/maths/Geometry.hpp"

namespace Engine {

// Size of the game's picture and state of its window; all lengths are in pixels.
struct Screen {
    int Width = 1920, Height = 1080;
    Rect SafeArea{{0, 0}, {1920, 1080}};  // the part without notches and round corners
    float Dpi = 96;
    bool HasFocus = true;  // false while the player uses another program
    // The window's own size. In full screen with a lower resolution, the picture is smaller and is scaled to it.
    int WindowWidth = 1920, WindowHeight = 1080;
};

}  // namespace Engine
