#pragma once
#include <vector>

#include "engine/input/ClickGuard.hpp"

namespace Engine {
class Pointers;
}

namespace Gushmere::Client {

// Detects whether a drag ends over a button or a sign, which cancels the drag. Widgets that appeared just before or
// during the drag are ignored, because the player was aiming at the land.
class DragCover {
public:
    // Remembers which widgets are visible. Must be called when a drag begins.
    void Begin(Engine::App& app) { known = Engine::ClickGuard::Of(app).ListKnown(); }
    bool IsOver(Engine::Pointers& pointers, Engine::PixelPoint point) const;

private:
    std::vector<Engine::ClickGuard::Life> known;  // the widgets that were visible when the drag began
};

}  // namespace Gushmere::Client
