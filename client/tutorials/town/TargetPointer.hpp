#pragma once
#include "client/level/RequireInScene.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Handle.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// A hand that sways beside the left edge of a widget and points at it. Its node contains the hand's picture.
class TargetPointer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, hand), (Engine::Handle<Engine::Node>, target),
                     // The periods of the movements to the side, up and down, and of the tilt, in seconds.
                     (float, durationX, 1.25f), (float, durationY, 2.5f), (float, durationAngle, 2.5f),
                     (float, angle1, -75), (float, angle2, -105),  // the two ends of the tilt, in degrees
                     (float, heightFactor, 0.95f),  // the part of the widget's height over which the hand moves
                     // The two ends of the movement to the side, from the widget's left edge, in hundreds of interface
                     // units.
                     (float, x1, -1), (float, x2, -0.1f),
                     (float, appearanceTime, 0.5f))  // how many seconds the hand needs to grow to its full size

    static TargetPointer& Of(Engine::Scene& scene) { return RequireInScene<TargetPointer>(scene, "targetPointer"); }

    void LateUpdate() override;

private:
    double shownAt = 0;
};

}  // namespace Gushmere::Client
