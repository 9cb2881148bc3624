#include "engine/input/Closing.hpp"

#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Surprises.hpp"

namespace Engine {

void Closing::Step(bool isShut, const App& app) {
    const auto* surprises = app.Members.Get<Surprises>();
    const double seen = surprises ? surprises->GetSeenSeconds() : app.GetLookedSeconds();
    if (!isShut) openAt = app.GetLookedSeconds();
    stops = isShut && (stops || (seen - openAt >= Late && app.Input.GetTouches().empty()));
}

}  // namespace Engine
