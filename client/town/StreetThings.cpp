#include "client/town/StreetThings.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(StartCoin);
ENGINE_COMPONENT(BanjoStrings);

// A weather vane that turns with the wind. It becomes narrower when seen from the side, and shows its other face.
class WindMole : public Engine::Component {
public:
    // The range of pauses between changes of the wind, in seconds.
    GUSHMERE_MEMBERS((float, windDirectionChangeTimeMin, 1), (float, windDirectionChangeTimeMax, 4),
                     (float, frictionMultiplier, 0.98f),  // the rotation speed is multiplied by this in each frame
                     (float, accelerationMultiplier, 0.1f))

    void Start() override { ChooseTime(); }
    void Update() override {
        if (GetClock().Time > nextWindChange) {
            targetAngle = targetAngle == 0 ? 180.f : 0.f;
            ChooseTime();
        }
        const float direct = targetAngle - currentAngle, across = direct + 360;
        const float way = std::abs(direct) < std::abs(across) ? direct : across;
        speed = speed * frictionMultiplier + way * GetClock().Delta * accelerationMultiplier;
        currentAngle = std::fmod(currentAngle + speed + 360, 360.f);
        GetNode().SetScale({std::cos(currentAngle * std::numbers::pi_v<float> / 180), 1});
    }

private:
    void ChooseTime() {
        nextWindChange =
            GetClock().Time + GetScene().Random.Range(windDirectionChangeTimeMin, windDirectionChangeTimeMax);
    }

    double nextWindChange = 0;
    float targetAngle = 1, currentAngle = 0, speed = 0;  // angles in degrees
};
ENGINE_COMPONENT(WindMole);

void StartCoin::Update() {
    if (!target || time >= duration) {
        GetNode().Destroy();
        if (Arrived) Arrived();
        return;
    }
    time += GetClock().Delta;
    const float share = std::min(time / duration, 1.f);
    GetNode().SetWorldPosition(startPosition + (target->GetWorldPosition() - startPosition) * share);
    if (arc != 0) GetNode().SetPosition(GetNode().GetPosition() + Vec2{0, 4 * arc * share * (1 - share)});
    GetNode().SetScale({1, std::cos(time * rotationSpeed)});
}

void BanjoStrings::Created() { Listen(GetNode().Require<Touchable>().Clicked, &BanjoStrings::Pluck); }

void BanjoStrings::Pluck() {
    active = true;
    progress = 0;
    GetApp().Audio.Play(GetApp().Audio.GetSound("town/banjo_string"));
}

void BanjoStrings::Update() {
    if (!active) return;
    progress += GetClock().Delta * speed;
    active = progress < 3;
    Stretch(active ? std::sin(progress) : 0);
}

void BanjoStrings::Stretch(float rise) {
    const Rect& area = GetNode().GetRect();
    const float pi = std::numbers::pi_v<float>, time = static_cast<float>(std::fmod(GetClock().Time, 60.0));
    Mesh.Clear();
    for (int i = 0; i < strings; ++i) {
        const float x = area.Min.X + area.Width() * (static_cast<float>(i) + 0.5f) / static_cast<float>(strings);
        const float swing = rise * distortion * area.Height() * std::sin(time * 90 + static_cast<float>(i) * 1.7f);
        std::array<Vec2, 17> points;
        for (size_t k = 0; k < points.size(); ++k) {
            const float share = static_cast<float>(k) / static_cast<float>(points.size() - 1);
            points[k] = {x + swing * std::sin(pi * share), area.Min.Y + area.Height() * share};
        }
        Mesh.AddLine(points, 1.6f, Color::FromHex("#fff3cf"));
    }
}

}  // namespace Gushmere::Client
