#pragma once
#include "engine/motion/Curve.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Lets an image alternate between two colours.
class ImageColorPulser : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Image>, image),  // if empty, the image of the same node is used
                     (Engine::Curve, animationCurve, {{0, 0}, {0.5f, 1}, {1, 0}}), (float, duration, 1),
                     (Engine::Color, baseColor, {1, 1, 1, 1}), (Engine::Color, targetColor, {1, 0, 0, 1}))

    void Enabled() override { ResetColor(); }
    void Update() override;
    void Disabled() override { ResetColor(); }

private:
    void ResetColor();
    Engine::Image* GetImage() const { return image ? image.Get() : GetNode().Get<Engine::Image>(); }
    float time = 0;
};

// Adds a glow around the image of the same node.
class ImageGlow : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Color, color, {1, 1, 0, 1}), (float, outlineSize, 2))  // in interface units

    void Enabled() override { UpdateGlow(); }
    void Disabled() override;
    void UpdateGlow();  // must be called after changing a field
};

// Distorts the image of the same node with a moving heat effect.
class LavaDistortion : public Engine::Component {
public:
    // The strength is relative to the picture's size.
    GUSHMERE_MEMBERS((float, animSpeed, 1), (Engine::Vec2, strength, {0.012f, 0.02f}))

    void Update() override;

private:
    float time = 0;
};

// Rotates its node continuously, by a number of degrees per second of the game's time.
class Rotator : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, rotationSpeed, 50))

    void Update() override;
};

// Fills a ring-shaped image repeatedly, as a progress indicator.
class CircularLoader : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Image>, CircleImage),  // if empty, the image of the same node is used
                     (float, FillSpeed, 360))                       // degrees per second

    void Enabled() override;
    void Update() override;

private:
    Engine::Image& GetImage() const { return CircleImage ? *CircleImage : GetNode().Require<Engine::Image>(); }
};

}  // namespace Gushmere::Client
