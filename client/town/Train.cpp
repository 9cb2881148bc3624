#include "client/town/Train.hpp"

#include <cmath>
#include <numbers>
#include <utility>

#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Locomotive);

void Locomotive::Created() {
    finalPosition = GetNode().GetPosition();
    smokeParticle->GetNode().SetActive(false);
    ShowDuringArrival(false);
}

void Locomotive::SmokeFromCarts(bool smokes) {
    for (const auto& smoke : cartsSmokeParticles) {
        if (smoke) smokes ? smoke->Play() : smoke->Stop();
    }
}

void Locomotive::ShowDuringArrival(bool shown) {
    for (const auto& one : objectsToDisableOnArrive) {
        if (one) one->SetActive(shown);
    }
}

void Locomotive::StopSounds() { GetApp().Audio.Stop(std::exchange(sound, 0), 1); }

void Locomotive::Drive(bool leaves) {
    StopRoutines();
    StopSounds();
    driving = true;
    departing = leaves;
    smokeParticle->GetNode().SetActive(true);
    SmokeFromCarts(false);
    if (driveSound) sound = GetApp().Audio.Play(driveSound);
}

void Locomotive::StartEntrance() {
    Drive(false);
    ShowDuringArrival(true);
    GetNode().SetPosition({GetHalfOfParent() + GetNode().GetRect().Width() / 2, finalPosition.Y});
    StartRoutine(Enter());
}

Routine Locomotive::Enter() {
    while (GetNode().GetPosition().X > finalPosition.X) {
        GetNode().SetPosition(GetNode().GetPosition() - Vec2{speed * GetClock().Delta, 0});
        co_await NextFrame{};
    }
    GetNode().SetPosition(finalPosition);
    driving = false;
    StopSounds();
    if (brakeSound) GetApp().Audio.Play(brakeSound);
    smokeParticle->Stop();
    SmokeFromCarts(true);
    ShowDuringArrival(false);
    ArrivedEvent.Raise(*this, 0);
}

void Locomotive::StartDeparture(bool whistles) {
    Drive(true);
    if (whistles && leaveSound) GetApp().Audio.Play(leaveSound);
    StartRoutine(Leave());
}

Routine Locomotive::Leave() {
    // The train drives far out of sight instead of being destroyed, because other components may still refer to it.
    constexpr float Beyond = 95000;
    float pace = 0;
    while (GetNode().GetPosition().X > -GetHalfOfParent() - Beyond) {
        pace += acceleration * GetClock().Delta;
        GetNode().SetPosition(GetNode().GetPosition() - Vec2{pace * GetClock().Delta, 0});
        co_await NextFrame{};
    }
    driving = false;
    smokeParticle->Stop();
    StopSounds();
}

// A wheel that turns with the movement of the train. The width of its node is its radius.
class LocomotiveWheel : public Engine::Component {
public:
    void Start() override { circumference = GetNode().GetRect().Width() * 2 * std::numbers::pi_v<float>; }
    void Update() override {
        const Transform& place = GetNode().GetTransform();
        const float turns = place.Origin.X / place.X.Length() / circumference;
        GetNode().SetAngle(-360 * std::fmod(turns, 1.f));
    }

private:
    float circumference = 1;
};
ENGINE_COMPONENT(LocomotiveWheel);

}  // namespace Gushmere::Client
