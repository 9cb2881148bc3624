#include "client/level/views/DowserScript.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/level/CameraController.hpp"
#include "client/level/Finds.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/views/FirstCourse.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DowserScript);

void DowserScript::Bound() {
    balloon->SetActive(false);
    found->SetActive(false);
    depth->GetNode().SetActive(false);
    Dowser& dowser = Shown();
    Listen(dowser.DowserSearching, [this] {
        if (GetLevelScript().isReplaySkipping) return;
        const float depth = GetLevel().Config().DowserMaxSearchDepthFactor.Float();
        pulse->Emit({.Position = {}, .Velocity = Vec2{0, -depth}, .Size = depth * 20});
    });
    Listen(dowser.DowserDone, [this] {
        figure->SetName("people/dowser");
        if (Shown().TargetWell()) return PlaySound("level/dowser_done");
        // Shows no message while a replay skips ahead, or for dowsers that were already there when the level began.
        if (GetLevelScript().isReplaySkipping || Shown().MoveInstant) return;
        // Keeps the text between the two buyers, even if the dowser is further out.
        const Fix32 edge = GetLevel().Config().LevelHalfWidth - 190;
        ParticleManager::Of(GetScene())
            .Explain(ExplainNoFind(GetLevel()), {std::clamp(Shown().Position, -edge, edge), Fix32(-20)});
    });
    if (dowser.Done) figure->SetName("people/dowser");
    if (Well* well = dowser.TargetWell()) {
        const auto& elbows = GetLevel().Data().Elbows;
        const bool isDrilled =
            std::any_of(elbows.begin(), elbows.end(), [&](const Elbow& one) { return one.Done && one.Well() == well; });
        if (isDrilled) return GetNode().Destroy();  // the oil was drilled before this scene was opened
        Listen(well->WellDrilled, [this] {
            if (GetLevelScript().isReplaySkipping) return GetNode().Destroy();
            if (!std::exchange(leaves, true)) StartRoutine(FadeAway());
        });
    }
}

void DowserScript::Update() {
    // While the game is paused, updates only the signs for discovered oil.
    if (GetScene().IsPaused()) return ShowFind();
    const Dowser& dowser = Shown();
    const float x = ToWorld(dowser.Position), was = GetNode().GetPosition().X;
    if (std::abs(x - was) > 0.003f) figure->GetNode().SetScale({std::copysign(0.62f, x - was), 0.62f});
    GetNode().SetPosition({x, 0});
    StepAside();
    ShowBalloon();
    ShowFind();
    const auto hop = static_cast<float>(std::abs(std::sin(GetClock().RealTime * 4)));
    found->SetPosition({0, overHead + 0.6f * hop});
    if (!dowser.Done)
        return Play(dowser.Position != dowser.Target() ? "walk" : dowser.CurrentTimer > Fix32(2) ? "bend" : "wait");
    // The dowser waves continuously and jumps at intervals.
    nextJump -= GetClock().Delta;
    if (nextJump < -JumpSeconds) nextJump = GetScene().Random.Range(2.f, 10.f);
    Play(nextJump < 0 ? "jump" : "wave");
    if (std::abs(x) > ToWorld(GetLevel().Config().LevelHalfWidth)) GetNode().Destroy();
}

// Moves the dowser's figure away from nearby rigs, so that the player can drag pipes from their joints.
void DowserScript::StepAside() {
    constexpr float Room = 6.5f, Speed = 8;
    const float x = GetNode().GetPosition().X;
    float wanted = 0;
    hasRigForOil = false;
    for (const Rig& rig : GetLevel().Data().Rigs) {
        const float away = x - ToWorld(rig.Position);
        if (!Shown().Done || std::abs(away) > Room) continue;
        const Well* goal = FirstCourse::FindGoal(GetLevelScript(), rig);
        hasRigForOil |= goal && goal == Shown().TargetWell();
        wanted = std::copysign(Room, away) - away;
    }
    const float step = Speed * GetClock().Delta, now = figure->GetNode().GetPosition().X;
    figure->GetNode().SetPosition({now + std::clamp(wanted - now, -step, step), 0});
}

// Marks the oil that the dowser has found, until a pipe leads to it.
void DowserScript::ShowFind() {
    const Well* well = Shown().TargetWell();
    const auto& elbows = GetLevel().Data().Elbows;
    const bool isDrilled = std::any_of(elbows.begin(), elbows.end(),
                                       [&](const Elbow& elbow) { return !elbow.Destroyed && elbow.Well() == well; });
    // The dowser's discovery stays marked until a pipe leads to the well or a rig is built for it. A rig that stands
    // above the well by chance doesn't count.
    const bool isFound = Shown().Done && well && !isDrilled && !hasRigForOil;
    const bool isGuided = GetLevelScript().IsGuided;
    depth->GetNode().SetActive(isFound && isGuided && PlacementMode::Of(GetScene()).IsActive() &&
                               GetLevel().Data().Ground.FogAt(well->Position));
    if (depth->GetNode().IsActive()) ShowDepth(*well);
    opening->GetNode().SetActive(false);
    if (isFound) ShowOpening(*well);
    found->SetActive(isFound);
    // The upper sign would cover a buyer's counter.
    upperSign->SetActive(std::ranges::none_of(GetLevel().Data().Companies, [&](const Company& one) {
        return std::abs(ToWorld(one.Position) - GetNode().GetPosition().X) <
               ToWorld(GetLevel().Config().CompanyHalfWidth);
    }));
    lowerSign->SetActive(isGuided || !upperSign->IsActive());
}

// Shows a balloon at the upper edge if the dowser has found something while the surface isn't visible.
void DowserScript::ShowBalloon() {
    constexpr float Height = 5;  // the height of the figure
    const CameraController& camera = CameraController::Of(GetScene());
    const Rect view = camera.GetCamera().GetView();
    const float x = GetNode().GetPosition().X;
    const bool isTold = Shown().Done && view.Max.Y < Height / 2 && x > view.Min.X && x < view.Max.X;
    balloon->SetActive(isTold);
    if (!isTold) return;
    const float size = camera.zoomFactor();
    balloon->SetScale(size);
    balloon->SetWorldPosition({x, view.Max.Y - belowBar * size});
}

// On guided lands, shows the depth of the oil while the player is holding a tool. The line leads straight down from the
// dowser, even if the oil is further to the side: only a pipe reveals its exact position.
void DowserScript::ShowDepth(const Well& oil) {
    const float x = GetNode().GetPosition().X;
    depth->Show({x, 0}, {x, ToWorld(oil.Position).Y}, false);
}

// Shows a sign with the date on which the ground around the oil becomes accessible, so that the player doesn't pay for
// a rig too early. The sign is placed below other signs and hints.
void DowserScript::ShowOpening(const Well& oil) {
    constexpr float BelowSigns = 3.6f, BelowHint = 11;
    const auto all = GetScene().GetRoot().GetAllBelow<DowserScript>();
    const auto others = std::ranges::subrange(all.begin(), std::ranges::find(all, this));
    Vec2 place{GetNode().GetPosition().X, depth->GetNode().IsActive() ? -BelowHint : -BelowSigns};
    for (size_t row = 0; row <= all.size(); ++row) {
        opening->ShowBelow(place, oil.Position.J);
        const Rect here = opening->GetRect();
        const auto covers = [&](const DowserScript* one) {
            return one->opening->GetNode().IsActive() && one->opening->GetRect().Overlaps(here);
        };
        if (!opening->GetNode().IsActive() || std::ranges::none_of(others, covers)) return;
        place.Y -= here.Height();
    }
}

Routine DowserScript::FadeAway() {
    for (float left = dowserFadeTime; left > 0; left -= GetClock().Delta) {
        GetNode().SetOpacity(left / dowserFadeTime);
        co_await NextFrame{};
    }
    GetNode().Destroy();
}

}  // namespace Gushmere::Client
