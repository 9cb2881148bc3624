#pragma once
#include <string>
#include <vector>

#include "engine/motion/Curve.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

// What moves by itself in the title, the town and its rooms.
namespace Gushmere::Client {

// Light that flickers.
class CandleGlow : public Engine::Component {
public:
#define CANDLE_GLOW_FIELDS(F)  \
    F(float, sizeRange, 0.05f) \
    F(float, alphaRange, 0.2f) \
    F(float, delay, 0.09f) /* seconds */
    GUSHMERE_FIELDS(CANDLE_GLOW_FIELDS)
#undef CANDLE_GLOW_FIELDS

    void Created() override { startSize = GetNode().GetScale().X; }
    void Enabled() override { StartRoutine(Flicker()); }

private:
    Engine::Routine Flicker();
    float startSize = 1;
};

// A needle that seeks ever new headings, and spins when it is touched on its way.
class CompassRotation : public Engine::Component {
public:
#define COMPASS_ROTATION_FIELDS(F)                                 \
    F(float, speed, 0.25f)                                         \
    F(float, margin, 5) /* degrees: near enough to look further */ \
    F(float, friction, 0.92f)                                      \
    F(float, maxSpeed, 40)   /* degrees a frame */                 \
    F(int, degreesRange, 90) /* how far off the next heading may be */
    GUSHMERE_FIELDS(COMPASS_ROTATION_FIELDS)
#undef COMPASS_ROTATION_FIELDS

    void Created() override;
    void Update() override;

private:
    void Spin();
    float targetRotation = 0, currentSpeed = 0;
};

// Lets the picture beside it swim like something hot.
class LavaDistortion : public Engine::Component {
public:
#define LAVA_DISTORTION_FIELDS(F) \
    F(float, animSpeed, 1)        \
    F(Engine::Vec2, strength, {0.012f, 0.02f}) /* of the picture's size */
    GUSHMERE_FIELDS(LAVA_DISTORTION_FIELDS)
#undef LAVA_DISTORTION_FIELDS

    void Update() override;

private:
    float time = 0;
};

// Glints here and there in its rectangle.
class ObjectSparkle : public Engine::Component {
public:
#define OBJECT_SPARKLE_FIELDS(F)  \
    F(float, minSpawnDelay, 0.3f) \
    F(float, maxSpawnDelay, 1.1f) \
    F(std::string, sparkleObject, "town/sparkle")
    GUSHMERE_FIELDS(OBJECT_SPARKLE_FIELDS)
#undef OBJECT_SPARKLE_FIELDS

    void Update() override;

private:
    float currentDelay = 0, delay = 0;
};

// One of them: shines, turns and is gone.
class Sparkle : public Engine::Component {
public:
#define SPARKLE_FIELDS(F)                                                  \
    F(Engine::Curve, alphaTransition, {{0, 0}, {0.25f, 1}, {0.9f, 0}})     \
    F(Engine::Curve, sizeTransition, {{0, 0.2f}, {0.3f, 1}, {0.9f, 0.3f}}) \
    F(float, degreesRange, 4) /* turns up to so much a frame */
    GUSHMERE_FIELDS(SPARKLE_FIELDS)
#undef SPARKLE_FIELDS

    void Start() override;
    void Update() override;

private:
    void Show();
    float time = 0, rotation = 0;
};

// Take turns looking out.
class TitleMoles : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
#define TITLE_MOLES_FIELDS(F)    \
    F(Nodes, lookAnimations, {}) \
    F(Engine::Vec2, animationDelays, {3, 6}) /* seconds, least and most */
    GUSHMERE_FIELDS(TITLE_MOLES_FIELDS)
#undef TITLE_MOLES_FIELDS

    void Start() override { StartRoutine(LookOut()); }

private:
    Engine::Routine LookOut();
};

}  // namespace Gushmere::Client
