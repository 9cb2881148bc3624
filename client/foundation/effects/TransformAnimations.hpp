#pragma once
#include "engine/motion/Curve.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

// Nodes that sway, turn or breathe for ever, said in their layouts. They go by the game's time, all in step.
namespace Gushmere::Client {

class TransformPositionAnimation : public Engine::Component {
public:
#define TRANSFORM_POSITION_ANIMATION_FIELDS(F)                    \
    F(Engine::Curve, curve, Engine::Curve::InOut({0, 0}, {1, 1})) \
    F(Engine::Vec2, StartPositionOffset, {})                      \
    F(Engine::Vec2, EndPositionOffset, {})                        \
    F(float, duration, 1)
    GUSHMERE_FIELDS(TRANSFORM_POSITION_ANIMATION_FIELDS)
#undef TRANSFORM_POSITION_ANIMATION_FIELDS

    void Start() override;
    void Update() override;

private:
    Engine::Vec2 originalPosition;
};

class TransformRotationAnimation : public Engine::Component {
public:
#define TRANSFORM_ROTATION_ANIMATION_FIELDS(F)                    \
    F(Engine::Curve, curve, Engine::Curve::InOut({0, 0}, {1, 1})) \
    F(float, StartRotationOffset, 0) /* degrees */                \
    F(float, EndRotationOffset, 0)                                \
    F(float, duration, 1)                                         \
    F(float, breakDuration, 0) /* rests at its end */
    GUSHMERE_FIELDS(TRANSFORM_ROTATION_ANIMATION_FIELDS)
#undef TRANSFORM_ROTATION_ANIMATION_FIELDS

    void Start() override;
    void Update() override;

private:
    float originalRotation = 0;
};

class TransformScaleAnimation : public Engine::Component {
public:
#define TRANSFORM_SCALE_ANIMATION_FIELDS(F)                       \
    F(Engine::Curve, curve, Engine::Curve::InOut({0, 0}, {1, 1})) \
    F(float, minScale, 0.8f)                                      \
    F(float, maxScale, 1.2f)                                      \
    F(float, duration, 1)
    GUSHMERE_FIELDS(TRANSFORM_SCALE_ANIMATION_FIELDS)
#undef TRANSFORM_SCALE_ANIMATION_FIELDS

    void Update() override;
};

}  // namespace Gushmere::Client
