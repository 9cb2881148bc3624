#pragma once
#include <functional>

#include "engine/render/MeshGraphic.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// A vane that turns with the wind: seen from the side, it grows narrow and shows its other face.
class WindMole : public Engine::Component {
public:
#define WIND_MOLE_FIELDS(F)                               \
    F(float, windDirectionChangeTimeMin, 1) /* seconds */ \
    F(float, windDirectionChangeTimeMax, 4)               \
    F(float, frictionMulitplier, 0.98f) /* of a frame */  \
    F(float, accelerationMulitplier, 0.1f)
    GUSHMERE_FIELDS(WIND_MOLE_FIELDS)
#undef WIND_MOLE_FIELDS

    void Start() override { ChooseTime(); }
    void Update() override;

private:
    void ChooseTime();
    double nextWindChange = 0;
    float targetAngle = 1, currentAngle = 0, speed = 0;  // degrees
};

// Flies to its target, wherever that is by then, and is gone.
class StartCoin : public Engine::Component {
public:
#define START_COIN_FIELDS(F)                           \
    F(Engine::Handle<Engine::Node>, target, {})        \
    F(float, duration, 0.5f)                           \
    F(float, rotationSpeed, 20) /* radians a second */ \
    F(float, arc, 0)            /* how high it rises above the straight way, in units */
    GUSHMERE_FIELDS(START_COIN_FIELDS)
#undef START_COIN_FIELDS

    std::function<void()> Arrived;

    void Start() override { startPosition = GetNode().GetWorldPosition(); }
    void Update() override;

private:
    float time = 0;
    Engine::Vec2 startPosition;
};

// Strings from the top to the bottom of their node. One touch, one note.
class BanjoStrings : public Engine::MeshGraphic {
public:
#define BANJO_STRINGS_FIELDS(F)                                           \
    F(int, strings, 4)                                                    \
    F(float, speed, 8)          /* a note swings for 3 / speed seconds */ \
    F(float, distortion, 0.04f) /* how far, as a part of their length */
    GUSHMERE_DERIVED_FIELDS(MeshGraphic, BANJO_STRINGS_FIELDS)
#undef BANJO_STRINGS_FIELDS

    void Created() override;
    void Start() override { Stretch(0); }
    void Update() override;
    bool IsSwinging() const { return active; }

private:
    void Pluck();
    void Stretch(float rise);
    bool active = false;
    float progress = 0;
};

}  // namespace Gushmere::Client
