#include "client/level/views/WagonScript.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "client/level/views/Tanks.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(WagonScript);

constexpr float Walk = 0.03f, Trot = 0.6f;  // speeds at which these gaits begin, as fractions of the top speed

void WagonScript::Bound() {
    lastX = GetNode().GetPosition().X;
    Level& level = GetLevel();
    int older = 0;
    for (const Wagon& wagon : level.Data().Wagons) {
        if (&wagon == &Shown()) break;
        ++older;
    }
    age = static_cast<float>(older);  // older wagons are drawn in front
    coat = std::array{"", "_bay", "_grey"}[static_cast<size_t>(older) % 3];
    UpdateSprites();
    if (GetLevelScript().IsProvinceSnow()) breath->Play();
    Listen(level.WagonOperationChanged, [this](Level&, const EventArgs::WagonEventArgs& args) {
        if (&args.Wagon == &Shown()) UpdateSprites();
    });
    Listen(level.WagonsUpgraded, &WagonScript::UpdateSprites);
}

void WagonScript::UpdateSprites() {
    const Level& level = GetLevel();
    const auto& companies = level.Data().Companies;
    const char* color = "neutral";
    // While a buyer switches between products, the wagon already shows the next one.
    const auto choose = [&](int index, const char* oil, const char* petrol) {
        const Company* company = companies.Find(index);
        if (company)
            color =
                IsCompanySwitchingProduct(level.Data(), level.Config(), *company) != company->BuysOil() ? oil : petrol;
    };
    if (Shown().Operation() == WagonOperation::Left) choose(0, "blue", "green");
    if (Shown().Operation() == WagonOperation::Right) choose(1, "red", "yellow");
    figure->SetName(std::string(level.Data().WagonTier > 0 ? "world/wagon_long_" : "world/wagon_short_") + color +
                    coat);
}

void WagonScript::Update() {
    if (GetScene().IsPaused()) return UpdateSounds(0);
    const Wagon& wagon = Shown();
    // Interpolates between ticks, so that the movement is smooth at any frame rate.
    const float target = ToWorld(wagon.Position);
    const float x = Lerp(lastX, target, std::min(1.f, GetClock().Delta * 18));
    if (std::abs(target - lastX) > 0.004f) goesLeft = target < lastX;
    KeepLane(x);
    const float way = x - std::exchange(lastX, x);
    RollWheels(way);
    const float most = WagonMaxSpeed(GetLevel().Data(), GetLevel().Config()).Float();
    // A wagon that is waiting still has a speed in the simulation, so its real movement is measured.
    const bool stands = std::abs(way) < 0.02f * GetClock().Delta;
    const float speed = stands || most <= 0 ? 0 : std::abs(wagon.SpeedPerSecond().Float()) / most;
    ClipPlayer& clips = figure->GetPlayer();
    clips.Play(speed < Walk ? "stand" : speed < Trot ? "walk" : "trot", std::max(0.5f, speed * 1.2f), 0.25f);
    UpdateSounds(speed);
    if (const Node* neck = breath->IsPlaying() ? figure->GetPart("neck") : nullptr)
        breath->GetNode().SetWorldPosition(neck->GetTransform() * nostrils);
    UpdateContents();
}

// Moves the wagon to its side of the road. Wagons that drive to the left use the far side, so that they don't collide
// with others.
void WagonScript::KeepLane(float x) {
    constexpr float ChangePerSecond = 3, Far = 1000;
    const float change = ChangePerSecond * GetClock().Delta;
    lane = std::clamp(lane + (goesLeft ? change : -change), 0.f, 1.f);
    const float size = Lerp(1.f, farSize, lane);
    GetNode().SetPosition({x, farHeight * lane});
    GetNode().SetScale({goesLeft ? -size : size, size});
    GetNode().SetZ(age + (lane > 0.5f ? Far : 0));
}

void WagonScript::UpdateSounds(float speed) {
    const bool isHeard = IsWorkAudible();
    UpdateContinuousSound(walking, "level/wagon_walk", isHeard && speed >= Walk && speed < Trot);
    UpdateContinuousSound(trotting, "level/wagon_trot", isHeard && speed >= Trot);
    const bool isEmpty = Shown().Supply.Oil + Shown().Supply.Petrol <= 0;
    constexpr double Pause = 12;
    if (std::exchange(wasEmpty, isEmpty) && !isEmpty) GetLevelScript().PlayRateLimitedSound("level/wagon_fill", Pause);
}

void WagonScript::Disabled() {
    for (VoiceId* voice : {&walking, &trotting}) UpdateContinuousSound(*voice, {}, false);
}

void WagonScript::UpdateContents() {
    Node* contents = figure->GetPart("contents");
    if (!contents) return;
    const Container& supply = Shown().Supply;
    const bool isOil = supply.Oil > 0;
    const float storage = WagonOilStorage(GetLevel().Data(), GetLevel().Config()).Float();
    const float amount = (isOil ? supply.Oil : supply.Petrol).Float();
    const float share = storage > 0 ? amount / storage : 0;
    contents->SetActive(share > 0);
    Image& image = contents->Require<Image>();
    image.ShowSprite(isOil ? "world/fill_oil" : "world/fill_petrol");
    const bool isLong = GetLevel().Data().WagonTier > 0;
    const Sprite* tank = GetApp().Resources.GetSprite(isLong ? "world/tank_long_neutral" : "world/tank_short_neutral");
    ShowFill(*contents, *tank, share);
}

// Turns the wheels. They always turn forward, because the whole picture is mirrored when the wagon turns round.
void WagonScript::RollWheels(float way) {
    constexpr float DegreesPerWorldUnit = 33;  // 5 for a game unit
    wheelAngle -= std::min(std::abs(way) * DegreesPerWorldUnit, wheelRotationDeltaMax * GetClock().Delta);
    for (const char* id : {"wheelLeft", "wheelRight", "wheelMiddle"}) {
        if (Node* wheel = figure->GetPart(id)) wheel->SetAngle(wheelAngle);
    }
}

}  // namespace Gushmere::Client
