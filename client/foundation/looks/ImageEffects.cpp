#include "client/foundation/looks/ImageEffects.hpp"

#include <algorithm>
#include <cmath>

#include "engine/motion/Figure.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ImageColorPulser);
ENGINE_COMPONENT(ImageGlow);
ENGINE_COMPONENT(LavaDistortion);
ENGINE_COMPONENT(Rotator);
ENGINE_COMPONENT(CircularLoader);

void ImageColorPulser::ResetColor() {
    time = 0;
    if (Engine::Image* shown = GetImage()) shown->Tint = baseColor;
}

void ImageColorPulser::Update() {
    Engine::Image* shown = GetImage();
    if (!shown || duration <= 0) return;
    time += GetClock().Delta;
    const float share = std::clamp(animationCurve.At(std::fmod(time / duration, 1.f)), 0.f, 1.f);
    shown->Tint = Engine::Lerp(baseColor, targetColor, share);
}

void ImageGlow::UpdateGlow() {
    auto& image = GetNode().Require<Engine::Image>();
    const float width = image.GetBounds().Width();
    const float pixels = image.Picture && width > 0 ? image.Picture->Size.X / width : 1;
    image.Effect = Engine::Effect::Glow(color, outlineSize * pixels);
}

void ImageGlow::Disabled() {
    if (auto* image = GetNode().Get<Engine::Image>()) image->Effect = {};
}

void LavaDistortion::Update() {
    time = std::fmod(time + Engine::GetMotionTime(*this, false) * animSpeed, 600.f);
    GetNode().Require<Engine::Graphic>().Effect = Engine::Effect::Distortion(nullptr, time, strength);
}

void Rotator::Update() { GetNode().SetAngle(static_cast<float>(std::fmod(rotationSpeed * GetClock().Time, 360))); }

void CircularLoader::Enabled() {
    Engine::Image& ring = GetImage();
    ring.Shape = Engine::Image::Form::Filled;
    ring.FillFrom = Engine::Image::From::Round;
    ring.Fill = 0;
}

void CircularLoader::Update() {
    float& fill = GetImage().Fill;
    fill += GetClock().Delta * FillSpeed / 360;
    if (fill >= 1) fill -= std::floor(fill);
}

}  // namespace Gushmere::Client
