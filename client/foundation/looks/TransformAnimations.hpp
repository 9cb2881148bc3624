#pragma once
#include "engine/motion/Curve.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

// Components that move, rotate or scale their node continuously, for use in layouts. They all follow the game's time,
// so equal animations stay in step.
namespace Gushmere::Client {

class TransformPositionAnimation : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Curve, curve, Engine::Curve::InOut({0, 0}, {1, 1})), (Engine::Vec2, StartPositionOffset),
                     (Engine::Vec2, EndPositionOffset), (float, duration, 1),
                     // If true, starts when the node is shown; if false, all nodes move in sync.
                     (bool, beginsWhenShown))

    void Enabled() override;
    void Start() override { originalPosition = GetNode().GetPosition(); }
    void Update() override;

private:
    Engine::Vec2 originalPosition;
    double begin = 0;
};

class TransformRotationAnimation : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Curve, curve, Engine::Curve::InOut({0, 0}, {1, 1})),
                     (float, StartRotationOffset),  // in degrees
                     // EndRotationOffset: the angle during the pause, in degrees.
                     (float, EndRotationOffset), (float, duration, 1), (float, breakDuration))

    void Start() override { originalRotation = GetNode().GetAngle(); }
    void Update() override;

private:
    float originalRotation = 0;
};

class TransformScaleAnimation : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Curve, curve, Engine::Curve::InOut({0, 0}, {1, 1})), (float, minScale, 0.8f),
                     (float, maxScale, 1.2f), (float, duration, 1))

    void Update() override;
};

}  // namespace Gushmere::Client
