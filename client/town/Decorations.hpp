#pragma once
#include <string>
#include <vector>

#include "engine/motion/Curve.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

// Decorative animations for the title screen, the town and its buildings.
namespace Gushmere::Client {

// A flickering light.
class CandleGlow : public Engine::Component {
public:
    // `delay` is the time between two random changes of the light, in seconds.
    GUSHMERE_MEMBERS((float, sizeRange, 0.05f), (float, alphaRange, 0.2f), (float, delay, 0.09f))

    void Created() override { startSize = GetNode().GetScale().X; }
    void Enabled() override { StartRoutine(Flicker()); }

private:
    Engine::Routine Flicker();
    float startSize = 1;
};

// A compass needle that keeps changing its direction, and spins when it is touched.
class CompassRotation : public Engine::Component {
public:
    // The next direction is chosen when fewer than `margin` degrees remain to the current one.
    GUSHMERE_MEMBERS((float, speed, 0.25f), (float, margin, 5), (float, friction, 0.92f),
                     (float, maxSpeed, 40),    // degrees per frame
                     (int, degreesRange, 90))  // the maximum change of direction, in degrees

    void Created() override;
    void Update() override;

private:
    void Spin();
    float targetRotation = 0, currentSpeed = 0;
};

// Shows sparkles at random places in its rectangle.
class ObjectSparkle : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, minSpawnDelay, 0.3f), (float, maxSpawnDelay, 1.1f),
                     (std::string, sparkleObject, "town/sparkle"))

    void Update() override;

private:
    float currentDelay = 0, delay = 0;
};

// A single sparkle, which appears, rotates and disappears.
class Sparkle : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Curve, alphaTransition, {{0, 0}, {0.25f, 1}, {0.9f, 0}}),
                     (Engine::Curve, sizeTransition, {{0, 0.2f}, {0.3f, 1}, {0.9f, 0.3f}}),
                     (float, degreesRange, 4))  // the maximum rotation per frame, in degrees

    void Start() override;
    void Update() override;

private:
    void Show();
    float time = 0, rotation = 0;
};

// Plays one of several sounds each time its node appears.
class SelectRandomSound : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::vector<std::string>, soundEffects), (bool, playOnEnable, true))

    void Enabled() override {
        if (playOnEnable) PlayRandom();
    }
    void PlayRandom();
};

}  // namespace Gushmere::Client
