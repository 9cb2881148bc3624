#include "client/town/Animals.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "client/campaign/TownState.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Canvas.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Bird);
ENGINE_COMPONENT(Cat);
ENGINE_COMPONENT(Vulture);

// Returns whether the underground shop has opened. Towns without this shop count as if it had.
static bool IsUndergroundOpen() {
    const auto town = TownState::Now();
    const auto* shop = town ? town->Find(BuildingType::UNDERGROUND) : nullptr;
    return !shop || shop->Occasion <= town->Data.Occasion;
}

static Node& GetCanvas(const Component& one) { return one.GetNode().GetInParents<Canvas>()->GetNode(); }
static float GetHalfWidth(const Component& one) { return GetCanvas(one).GetRect().Width() / 2; }

void Bird::Created() {
    Listen(GetNode().Require<Touchable>().Clicked, &Bird::Shoot);
    Listen(animator->Ended, [this](ClipPlayer&, const std::string& clip) { RestAgain(clip); });
}

void Bird::Start() {
    if (GetScene().Random.Value() >= presence || !IsUndergroundOpen()) return GetNode().SetActive(false);
    startLandPosition = landPosition - LandingOffset;
    GetNode().SetPosition({-GetHalfWidth(*this), startLandPosition.Y});
    animator->Play("fly");
}

void Bird::Update() {
    if (doing == BirdState::Land) {
        const float share = std::clamp(animator->GetTime("land") / animator->GetLength("land") * 2, 0.f, 1.f);
        GetNode().SetPosition(startLandPosition + LandingOffset * Ease::Out(share));
    }
    if (doing != BirdState::Fly) return;
    const float x = std::min(GetNode().GetPosition().X + forwardSpeed * GetClock().Delta, startLandPosition.X);
    // The cosine-shaped flight path must be at its lowest point when the bird lands.
    const float wave = std::sin(1.5f * std::numbers::pi_v<float> + (x - startLandPosition.X) * flightPeriod);
    GetNode().SetPosition({x, startLandPosition.Y + flightAmplitude * (1 + wave)});
    if (x >= startLandPosition.X) Land();
}

void Bird::Land() {
    doing = BirdState::Land;
    GetNode().Require<Touchable>().SetEnabled(false);
    animator->Play("land");
}

void Bird::RestAgain(const std::string& clip) {
    if (doing == BirdState::Fall) return GetNode().Destroy();
    if (clip == "land") {
        doing = BirdState::Sit;
        GetNode().SetPosition(landPosition);
    }
    if (doing == BirdState::Sit) {
        StopRoutines();
        StartRoutine(ChooseIdle());
    }
}

Routine Bird::ChooseIdle() {
    const Seconds pause{GetScene().Random.Range(1.f, 2.f)};
    co_await pause;
    static constexpr std::array Idles{"peck", "sit", "preen"};
    animator->Play(GetScene().Random.Choose(Idles));
}

void Bird::Shoot() {
    if (doing != BirdState::Fly) return;
    doing = BirdState::Fall;
    GetApp().Audio.Play(GetApp().Audio.GetSound("town/bird_hit"));
    animator->Play("fall");
    AchievementManager::Instance()->EarnAchievement("ach_bird_shot");
}

void Cat::Created() { Listen(GetNode().Require<Touchable>().Clicked, &Cat::Speak); }

void Cat::Start() {
    Random& random = GetScene().Random;
    if (random.Value() >= presence) return GetNode().SetActive(false);
    canJumpOnBuilding = IsUndergroundOpen();
    panel = &(windows ? *windows : GetCanvas(*this)).AddTemplate<GuyPanel>("widgets/guy_panel");
    panel->GetNode().SetAnchors({0.5f, 0}, {0.5f, 0});
    panel->GetNode().SetPosition(panelPosition);
    panel->CancelButton->GetNode().SetActive(false);
    panel->SetGuy(*GuyMapping::Get().Find("tootsie"));
    panel->GetNode().SetActive(false);
    Listen(panel->OkButtonClicked, [this] { panel->GetNode().SetActive(false); });
    const bool isFromLeft = random.Chance(0.5f);
    Enter(isFromLeft, random.Chance(0.5f));
}

void Cat::Enter(bool isFromLeft, bool runs) {
    fromLeft = isFromLeft;
    running = runs;
    onRoof = false;
    const Vec2 size = animator->GetNode().GetScale();
    animator->GetNode().SetScale({std::abs(size.X) * (fromLeft ? 1.f : -1.f), size.Y});
    GetNode().SetPosition({GetHalfWidth(*this) * (fromLeft ? -1.f : 1.f), GetNode().GetPosition().Y});
    Walk();
}

void Cat::Walk() {
    moving = true;
    numActions = 0;
    animator->Play(running ? "run" : "walk");
    stateEnd = GetClock().Time + GetScene().Random.Range(minWalkTime, maxWalkTime);
}

void Cat::Update() {
    if (climbing) return;
    if (moving) {
        const float step = GetClock().Delta * (running ? runSpeed : walkSpeed);
        Vec2 at = GetNode().GetPosition();
        const bool wasBefore = at.X > crateAnimationStart;
        at.X += fromLeft ? step : -step;
        const bool climbs = running && !fromLeft && canJumpOnBuilding && wasBefore && at.X <= crateAnimationStart;
        if (climbs) at.X = crateAnimationStart;
        GetNode().SetPosition(at);
        if (climbs) {
            moving = false;
            StartRoutine(Climb());
            return;
        }
    }
    if (GetClock().Time < stateEnd) return;
    if (moving) numActions = GetScene().Random.Range(minNumActions, maxNumActions);
    moving = false;
    OnFinishCurrentState();
}

void Cat::OnFinishCurrentState() {
    if (--numActions <= 0 && !onRoof) return Walk();
    const char* clip = GetScene().Random.Chance(0.5f) ? "wash" : "sit";
    animator->Play(clip);
    stateEnd = GetClock().Time + animator->GetLength(clip);
}

Routine Cat::Climb() {
    climbing = true;
    for (const Vec2 way : {Vec2{-72.835f, 71.719f}, Vec2{-48.373f, 16.691f}}) {
        Routine jump = Jump(way);
        co_await jump;
    }
    climbing = false;
    onRoof = true;
    animator->Play("sit");
    stateEnd = GetClock().Time + animator->GetLength("sit");
}

Routine Cat::Jump(Vec2 way) {
    const Vec2 from = GetNode().GetPosition();
    const float length = animator->GetLength("jump");
    animator->Stop("jump", 0);
    animator->Play("jump");
    for (float time = 0; time < length; time += GetClock().Delta) {
        const float share = Ease::InOut(std::clamp((time / length - 0.2f) / 0.6f, 0.f, 1.f));
        GetNode().SetPosition(from + way * share + Vec2{0, 60 * share * (1 - share)});
        co_await NextFrame{};
    }
    GetNode().SetPosition(from + way);
}

void Cat::Speak() {
    if (!panel) return;
    panel->Dialog->Text = Localization::GetString("cat_speech_" + std::to_string(GetScene().Random.Range(1, 5)));
    panel->GetNode().SetActive(true);
    panel->UpdateSize();
    panel->AddArrow(*speechAnchor);
    AchievementManager::Instance()->EarnAchievement("ach_cat_talk");
}

// A horse at the stable that occasionally moves.
class VantrelStableHorse : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::ClipPlayer>, animator),
                     (Engine::Vec2, idleTime, {2, 6}))  // the range of pauses between animations, in seconds

    void Created() override {
        Listen(animator->Ended, [this] { StartRoutine(SelectNewRandomIdleAnimation()); });
    }

    void Enabled() override { StartRoutine(SelectNewRandomIdleAnimation()); }

private:
    Engine::Routine SelectNewRandomIdleAnimation() {
        const Seconds pause{GetScene().Random.Range(idleTime.X, idleTime.Y)};
        co_await pause;
        static constexpr std::array Idles{"leg", "eat", "prance"};
        animator->Play(GetScene().Random.Choose(Idles));
    }
};
ENGINE_COMPONENT(VantrelStableHorse);

void Vulture::Start() {
    if (!vultureSpots.empty()) vulture->SetPosition(GetScene().Random.Choose(vultureSpots));
}

}  // namespace Gushmere::Client
