#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "client/foundation/running/Sounds.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/ComponentTypes.hpp"

// Decorative animations for the title screen, the town and its buildings.
namespace Gushmere::Client {

using namespace Engine;

// A flickering light.
class CandleGlow : public Component {
public:
    // `delay` is the time between two random changes of the light, in seconds.
    GUSHMERE_MEMBERS((float, sizeRange, 0.05f), (float, alphaRange, 0.2f), (float, delay, 0.09f))

    void Created() override { startSize = GetNode().GetScale().X; }
    void Enabled() override { StartRoutine(Flicker()); }

private:
    Routine Flicker() {
        Random& random = GetScene().Random;
        while (true) {
            GetNode().Require<Image>().Tint = {1, 1, 1, 1 - random.Range(0.f, alphaRange)};
            GetNode().SetScale(startSize - random.Range(-sizeRange, sizeRange));
            const Seconds pause{delay};
            co_await pause;
        }
    }

    float startSize = 1;
};
ENGINE_COMPONENT(CandleGlow);

// A compass needle that keeps changing its direction, and spins when it is touched.
class CompassRotation : public Component {
public:
    // The next direction is chosen when fewer than `margin` degrees remain to the current one.
    GUSHMERE_MEMBERS((float, speed, 0.25f), (float, margin, 5), (float, friction, 0.92f),
                     (float, maxSpeed, 40),    // degrees per frame
                     (int, degreesRange, 90))  // the maximum change of direction, in degrees

    void Created() override { Listen(GetNode().Require<Touchable>().Clicked, &CompassRotation::Spin); }

    void Update() override {
        const auto wrap = [](float degrees) { return std::fmod(std::fmod(degrees, 360.f) + 360, 360.f); };
        const float heading = wrap(GetNode().GetAngle());
        currentSpeed = friction * (currentSpeed + GetClock().Delta * speed * (targetRotation - heading));
        GetNode().SetAngle(wrap(heading + currentSpeed));
        if (std::abs(heading - targetRotation) >= margin) return;
        const auto range = static_cast<float>(degreesRange);
        targetRotation = wrap(targetRotation + GetScene().Random.Range(-range, range));
    }

private:
    void Spin() {
        currentSpeed = std::clamp(currentSpeed * 10, -maxSpeed, maxSpeed);
        GetApp().Audio.Play(GetApp().Audio.GetSound("town/compass"));
    }

    float targetRotation = 0, currentSpeed = 0;
};
ENGINE_COMPONENT(CompassRotation);

// Shows sparkles at random places in its rectangle.
class ObjectSparkle : public Component {
public:
    GUSHMERE_MEMBERS((float, minSpawnDelay, 0.3f), (float, maxSpawnDelay, 1.1f),
                     (std::string, sparkleObject, "town/sparkle"))

    void Update() override {
        delay += GetClock().Delta;
        if (delay <= currentDelay) return;
        Random& random = GetScene().Random;
        const Vec2 half = GetNode().GetRect().Size() / 2;
        const float x = random.Range(-half.X, half.X), y = random.Range(-half.Y, half.Y);
        GetNode().AddTemplate(sparkleObject).SetPosition({x, y});
        delay = 0;
        currentDelay = random.Range(minSpawnDelay, maxSpawnDelay);
    }

private:
    float currentDelay = 0, delay = 0;
};
ENGINE_COMPONENT(ObjectSparkle);

// A single sparkle, which appears, rotates and disappears.
class Sparkle : public Component {
public:
    GUSHMERE_MEMBERS((Curve, alphaTransition, {{0, 0}, {0.25f, 1}, {0.9f, 0}}),
                     (Curve, sizeTransition, {{0, 0.2f}, {0.3f, 1}, {0.9f, 0.3f}}),
                     (float, degreesRange, 4))  // the maximum rotation per frame, in degrees

    void Start() override {
        rotation = GetScene().Random.Range(-degreesRange, degreesRange);
        Show();
    }

    void Update() override {
        time += GetClock().Delta;
        if (time > alphaTransition.GetLength()) return GetNode().Destroy();
        Show();
    }

private:
    void Show() {
        GetNode().Require<Image>().Tint = {1, 1, 1, alphaTransition.At(time)};
        GetNode().SetScale(sizeTransition.At(time));
        GetNode().SetAngle(GetNode().GetAngle() + rotation * std::min(time, 1.f));
    }

    float time = 0, rotation = 0;
};
ENGINE_COMPONENT(Sparkle);

// Plays one of several sounds each time its node appears. For other editions.
class SelectRandomSound : public Component {
public:
    GUSHMERE_MEMBERS((std::vector<std::string>, soundEffects), (bool, playOnEnable, true))

    void Enabled() override {
        if (playOnEnable) PlayRandom();
    }
    void PlayRandom() {
        if (!soundEffects.empty()) PlaySound(*this, GetScene().Random.Choose(soundEffects));
    }
};
ENGINE_COMPONENT(SelectRandomSound);

}  // namespace Gushmere::Client
