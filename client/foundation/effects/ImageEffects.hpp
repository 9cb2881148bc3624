#pragma once
#include "engine/motion/Curve.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Lets an image change its colour to and fro.
class ImageColorPulser : public Engine::Component {
public:
#define IMAGE_COLOR_PULSER_FIELDS(F)                                          \
    F(Engine::Handle<Engine::Image>, image, {}) /* none: the one beside it */ \
    F(Engine::Curve, animationCurve, {{0, 0}, {0.5f, 1}, {1, 0}})             \
    F(float, duration, 1)                                                     \
    F(Engine::Color, baseColor, {1, 1, 1, 1})                                 \
    F(Engine::Color, targetColor, {1, 0, 0, 1})
    GUSHMERE_FIELDS(IMAGE_COLOR_PULSER_FIELDS)
#undef IMAGE_COLOR_PULSER_FIELDS

    void Enabled() override { Rest(); }
    void Update() override;
    void Disabled() override { Rest(); }

private:
    void Rest();
    Engine::Image* GetImage() const { return image ? image.Get() : GetNode().Get<Engine::Image>(); }
    float time = 0;
};

// Light round the shape of the image beside it.
class ImageGlow : public Engine::Component {
public:
#define IMAGE_GLOW_FIELDS(F)              \
    F(Engine::Color, color, {1, 1, 0, 1}) \
    F(float, outlineSize, 2) /* in units */
    GUSHMERE_FIELDS(IMAGE_GLOW_FIELDS)
#undef IMAGE_GLOW_FIELDS

    void Enabled() override { UpdateGlow(); }
    void Disabled() override;
    void UpdateGlow();  // after a field was changed
};

// Turns its node with the game's time: so many degrees a second.
class Rotator : public Engine::Component {
public:
#define ROTATOR_FIELDS(F) F(float, rotationSpeed, 50)
    GUSHMERE_FIELDS(ROTATOR_FIELDS)
#undef ROTATOR_FIELDS

    void Update() override;
};

// A ring that fills itself again and again, for Images of any picture.
class CircularLoader : public Engine::Component {
public:
#define CIRCULAR_LOADER_FIELDS(F)                                                   \
    F(Engine::Handle<Engine::Image>, CircleImage, {}) /* none: the one beside it */ \
    F(float, FillSpeed, 360)                          /* degrees a second */
    GUSHMERE_FIELDS(CIRCULAR_LOADER_FIELDS)
#undef CIRCULAR_LOADER_FIELDS

    void Enabled() override;
    void Update() override;

private:
    Engine::Image& GetImage() const { return CircleImage ? *CircleImage : GetNode().Require<Engine::Image>(); }
};

}  // namespace Gushmere::Client
