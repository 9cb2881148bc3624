#pragma once
#include "engine/motion/Curve.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

// Nodes that sway, turn or breathe for ever, said in their layouts. They go by the game's time, all in step.
namespace Gushmere::Client {

class TransformPositionAnimation : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Curve, curve, Engine::Curve::InOut({0, 0}, {1, 1})), (Engine::Vec2, StartPositionOffset),
                     (Engine::Vec2, EndPositionOffset), (float, duration, 1),
                     (bool, beginsWhenShown))  // else all of them are in step

    void Enabled() override;
    void Start() override;
    void Update() override;

private:
    Engine::Vec2 originalPosition;
    double begin = 0;
};

class TransformRotationAnimation : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Curve, curve, Engine::Curve::InOut({0, 0}, {1, 1})),
                     (float, StartRotationOffset),                                              // degrees
                     (float, EndRotationOffset), (float, duration, 1), (float, breakDuration))  // rests at its end

    void Start() override;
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
