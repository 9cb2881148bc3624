#include "engine/input/Closing.hpp"

#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"

namespace Engine {

void Closing::Step(bool isShut, const App& app) {
    const double now = app.GetLookedSeconds();
    if (!isShut) openAt = now;
    stops = isShut && (stops || (now - openAt >= Late && app.Input.GetTouches().empty()));
}

}  // namespace Engine
