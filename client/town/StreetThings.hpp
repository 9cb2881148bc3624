#pragma once
#include <functional>

#include "engine/render/MeshGraphic.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// A vane that turns with the wind: seen from the side, it grows narrow and shows its other face.
class WindMole : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, windDirectionChangeTimeMin, 1),                                      // seconds
                     (float, windDirectionChangeTimeMax, 4), (float, frictionMultiplier, 0.98f),  // of a frame
                     (float, accelerationMultiplier, 0.1f))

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
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, target), (float, duration, 0.5f),
                     (float, rotationSpeed, 20),  // radians a second
                     (float, arc))                // how high it rises above the straight way, in units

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
    GUSHMERE_DERIVED_MEMBERS(MeshGraphic, (int, strings, 4), (float, speed, 8),  // a note swings for 3 / speed seconds
                             (float, distortion, 0.04f))                         // how far, as a part of their length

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
