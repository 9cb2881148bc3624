#pragma once
#include "engine/motion/Curve.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Lets an image change its colour to and fro.
class ImageColorPulser : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Image>, image),  // none: the one beside it
                     (Engine::Curve, animationCurve, {{0, 0}, {0.5f, 1}, {1, 0}}), (float, duration, 1),
                     (Engine::Color, baseColor, {1, 1, 1, 1}), (Engine::Color, targetColor, {1, 0, 0, 1}))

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
    GUSHMERE_MEMBERS((Engine::Color, color, {1, 1, 0, 1}), (float, outlineSize, 2))  // in units

    void Enabled() override { UpdateGlow(); }
    void Disabled() override;
    void UpdateGlow();  // after a field was changed
};

// Lets the picture beside it swim like something hot.
class LavaDistortion : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, animSpeed, 1), (Engine::Vec2, strength, {0.012f, 0.02f}))  // of the picture's size

    void Update() override;

private:
    float time = 0;
};

// Turns its node with the game's time: so many degrees a second.
class Rotator : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, rotationSpeed, 50))

    void Update() override;
};

// A ring that fills itself again and again, for Images of any picture.
class CircularLoader : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Image>, CircleImage),  // none: the one beside it
                     (float, FillSpeed, 360))                       // degrees a second

    void Enabled() override;
    void Update() override;

private:
    Engine::Image& GetImage() const { return CircleImage ? *CircleImage : GetNode().Require<Engine::Image>(); }
};

}  // namespace Gushmere::Client
