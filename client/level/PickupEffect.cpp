#include "client/level/PickupEffect.hpp"

#include <cmath>

#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(PickupEffect);

PickupEffect& PickupEffect::Show(Engine::Node& parent, Engine::Vec2 at, const Engine::Sprite* picture) {
    auto& effect = parent.AddTemplate<PickupEffect>("level/pickup_effect");
    effect.GetNode().SetPosition(at);
    effect.GetNode().Require<Engine::Image>().Picture = picture;
    return effect;
}

void PickupEffect::Created() {
    animationTimer = animationDelay;
    GetNode().SetScale(0.f);
}

void PickupEffect::Update() {
    animationTimer -= GetClock().Delta * GetClock().Scale;  // the animation is shorter while fast-forwarding
    if (animationTimer <= 0) return GetNode().Destroy();
    GetNode().SetScale(maxScale * (1 - std::abs(2 * animationTimer / animationDelay - 1)));
}

}  // namespace Gushmere::Client
