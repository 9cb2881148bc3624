#include "client/screens/underground/CabinetShutter.hpp"

#include <algorithm>

#include "client/foundation/running/Sounds.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(CabinetShutter);

void CabinetShutter::StartMove(size_t index) {
    StopRoutines();
    StartRoutine(ShutterMove(index));
}

Routine CabinetShutter::ShutterMove(size_t index) {
    const float length = moveTimes.at(index), target = targetPositions.at(index);
    PlaySound(*this, "town/shutter_up");
    for (float time = 0; time < length;) {
        co_await NextFrame{};
        time = std::min(time + GetClock().Delta, length);
        GetNode().SetPosition({0, target * Ease::InOut(time / length)});
    }
}

}  // namespace Gushmere::Client
