#include "client/town/Decorations.hpp"

#include <algorithm>
#include <cmath>

#include "client/foundation/running/Sounds.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(CandleGlow);
ENGINE_COMPONENT(CompassRotation);
ENGINE_COMPONENT(ObjectSparkle);
ENGINE_COMPONENT(Sparkle);
ENGINE_COMPONENT(SelectRandomSound);

Routine CandleGlow::Flicker() {
    Random& random = GetScene().Random;
    while (true) {
        GetNode().Require<Image>().Tint = {1, 1, 1, 1 - random.Range(0.f, alphaRange)};
        GetNode().SetScale(startSize - random.Range(-sizeRange, sizeRange));
        const Seconds pause{delay};
        co_await pause;
    }
}

void CompassRotation::Created() { Listen(GetNode().Require<Touchable>().Clicked, &CompassRotation::Spin); }

void CompassRotation::Update() {
    const auto wrap = [](float degrees) { return std::fmod(std::fmod(degrees, 360.f) + 360, 360.f); };
    const float heading = wrap(GetNode().GetAngle());
    currentSpeed = friction * (currentSpeed + GetClock().Delta * speed * (targetRotation - heading));
    GetNode().SetAngle(wrap(heading + currentSpeed));
    if (std::abs(heading - targetRotation) >= margin) return;
    const auto range = static_cast<float>(degreesRange);
    targetRotation = wrap(targetRotation + GetScene().Random.Range(-range, range));
}

void CompassRotation::Spin() {
    currentSpeed = std::clamp(currentSpeed * 10, -maxSpeed, maxSpeed);
    GetApp().Audio.Play(GetApp().Audio.GetSound("town/compass"));
}

void ObjectSparkle::Update() {
    delay += GetClock().Delta;
    if (delay <= currentDelay) return;
    Random& random = GetScene().Random;
    const Vec2 half = GetNode().GetRect().Size() / 2;
    const float x = random.Range(-half.X, half.X), y = random.Range(-half.Y, half.Y);
    GetNode().AddTemplate(sparkleObject).SetPosition({x, y});
    delay = 0;
    currentDelay = random.Range(minSpawnDelay, maxSpawnDelay);
}

void Sparkle::Start() {
    rotation = GetScene().Random.Range(-degreesRange, degreesRange);
    Show();
}

void Sparkle::Update() {
    time += GetClock().Delta;
    if (time > alphaTransition.GetLength()) return GetNode().Destroy();
    Show();
}

void Sparkle::Show() {
    GetNode().Require<Image>().Tint = {1, 1, 1, alphaTransition.At(time)};
    GetNode().SetScale(sizeTransition.At(time));
    GetNode().SetAngle(GetNode().GetAngle() + rotation * std::min(time, 1.f));
}

void SelectRandomSound::PlayRandom() {
    if (!soundEffects.empty()) PlaySound(*this, GetScene().Random.Choose(soundEffects));
}

}  // namespace Gushmere::Client
