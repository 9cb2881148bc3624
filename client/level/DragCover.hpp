#pragma once
#include <vector>

#include "engine/input/ClickGuard.hpp"

namespace Engine {
class Pointers;
}

namespace Gushmere::Client {

// A finger that lifts over a button or a sign takes back what it has begun. A sign that came only as it set out, or
// while it was on its way, doesn't count: the player meant the land.
class DragCover {
public:
    void Begin(Engine::App& app) { known = Engine::ClickGuard::Of(app).ListKnown(); }  // call it when the drag begins
    bool IsOver(Engine::Pointers& pointers, Engine::PixelPoint point) const;

private:
    std::vector<Engine::ClickGuard::Life> known;  // the widgets that were visible at the beginning
};

}  // namespace Gushmere::Client
