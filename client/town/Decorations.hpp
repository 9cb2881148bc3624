#pragma once
#include <string>

#include "engine/motion/Curve.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

// What moves by itself in the title, the town and its rooms.
namespace Gushmere::Client {

// Light that flickers.
class CandleGlow : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, sizeRange, 0.05f), (float, alphaRange, 0.2f), (float, delay, 0.09f))  // seconds

    void Created() override { startSize = GetNode().GetScale().X; }
    void Enabled() override { StartRoutine(Flicker()); }

private:
    Engine::Routine Flicker();
    float startSize = 1;
};

// A needle that seeks ever new headings, and spins when it is touched on its way.
class CompassRotation : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, speed, 0.25f), (float, margin, 5),        // degrees: near enough to look further
                     (float, friction, 0.92f), (float, maxSpeed, 40),  // degrees a frame
                     (int, degreesRange, 90))                          // how far off the next heading may be

    void Created() override;
    void Update() override;

private:
    void Spin();
    float targetRotation = 0, currentSpeed = 0;
};

// Glints here and there in its rectangle.
class ObjectSparkle : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, minSpawnDelay, 0.3f), (float, maxSpawnDelay, 1.1f),
                     (std::string, sparkleObject, "town/sparkle"))

    void Update() override;

private:
    float currentDelay = 0, delay = 0;
};

// One of them: shines, turns and is gone.
class Sparkle : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Curve, alphaTransition, {{0, 0}, {0.25f, 1}, {0.9f, 0}}),
                     (Engine::Curve, sizeTransition, {{0, 0.2f}, {0.3f, 1}, {0.9f, 0.3f}}),
                     (float, degreesRange, 4))  // turns up to so much a frame

    void Start() override;
    void Update() override;

private:
    void Show();
    float time = 0, rotation = 0;
};

}  // namespace Gushmere::Client
