#pragma once
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Rolls up before the curiosities, a shelf for each land that the player has reached.
class CabinetShutter : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::vector<float>, targetPositions, {236, 456, 676}),  // heights
                     (std::vector<float>, moveTimes, {0.7f, 1, 1.3f}))        // seconds

    void ResetPos() { GetNode().SetPosition({}); }
    void StartMove(size_t index);  // always from the closed shutter

private:
    Engine::Routine ShutterMove(size_t index);
};

}  // namespace Gushmere::Client
