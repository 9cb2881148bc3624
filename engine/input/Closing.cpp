/*
 * Turns isShut into a delayed block that starts only in a frame without touches and, once started,
 * lasts until isShut is false again.
 */
#include "engine/input/Closing.hpp"

#include "engine/app/App.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Input.hpp"

namespace Engine {

void Closing::Step(bool isShut, const App& app) {
    const auto* surprises = app.Members.Get<ClickGuard>();
    const double seen = surprises ? surprises->GetSeenSeconds() : app.GetVisibleSeconds();
    if (!isShut) openAt = app.GetVisibleSeconds();
    stops = isShut && (stops || (seen - openAt >= Late && app.Input.GetTouches().empty()));
}

}  // namespace Engine
