#pragma once
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// The shutter in front of the cabinet. It opens one shelf for each land that the player has reached.
class CabinetShutter : public Engine::Component {
public:
    // The shutter's heights, for one, two and three open shelves.
    GUSHMERE_MEMBERS((std::vector<float>, targetPositions, {236, 456, 676}),
                     (std::vector<float>, moveTimes, {0.7f, 1, 1.3f}))  // the duration of each movement, in seconds

    void ResetPos() { GetNode().SetPosition({}); }
    void StartMove(size_t index);  // opens the shutter to targetPositions[index], always starting from closed

private:
    Engine::Routine ShutterMove(size_t index);
};

}  // namespace Gushmere::Client
