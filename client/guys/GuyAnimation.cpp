#include "client/guys/GuyAnimation.hpp"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(GuyAnimation);

void GuyAnimation::MoveToPoint(Vec2 point, std::function<void()> next, float unitsASecond) {
    if (unitsASecond <= 0) {
        throw std::invalid_argument("Could not start guy movement coroutine as it will never end with a speed of " +
                                    std::to_string(unitsASecond));
    }
    arrived = std::move(next);
    target = point;
    speed = unitsASecond;
    steppedAt = GetApp().GetWallTime();
    const Vec2 way = target - GetNode().GetPosition();
    if (flipWalkAnimation && way.X != 0) {
        const float size = std::abs(figure->GetNode().GetScale().X);
        figure->GetNode().SetScale({way.X < 0 ? -size : size, size});
    }
    SetState(GuyState::Walk);
}

void GuyAnimation::SetState(GuyState next) {
    if (std::exchange(doing, next) == next) return;
    ClipPlayer& player = figure->GetPlayer();
    player.Play(next == GuyState::Walk ? "walk" : "idle", 1, 0.2f);
    if (next < GuyState::Talk) player.Stop("talk");
    if (next >= GuyState::Talk) player.Play("talk");
    if (next == GuyState::TalkWaving) player.Play("wave");
    if (next == GuyState::TalkPointing) player.Play("point");
}

// Moves the figure by real time. With a low frame rate the scene's time is slower, and the player would have to wait
// longer.
void GuyAnimation::Step() {
    constexpr float Longest = 10;  // the maximum duration of a step, as a multiple of the frame's
    const double now = GetApp().GetWallTime();
    const float passed = static_cast<float>(now - std::exchange(steppedAt, now)) * GetClock().Scale;
    const float seconds = std::clamp(passed, GetClock().Delta, GetClock().Delta * Longest);
    const Vec2 at = GetNode().GetPosition(), way = target - at;
    const float step = speed * seconds, left = way.Length();
    if (left > step) return GetNode().SetPosition(at + way * (step / left));
    GetNode().SetPosition(target);
    SetState(GuyState::Idle);
    randomTime = GetClock().Time;
    if (const auto call = std::exchange(arrived, nullptr)) call();
}

void GuyAnimation::Update() {
    if (IsWalking()) return Step();
    const double now = GetClock().Time;
    if (now >= randomTime) {
        GuyState next = oldState;
        while (next == oldState) next = static_cast<GuyState>(GetScene().Random.Range(2, 5));
        SetState(oldState = next);
        const double turn = GetScene().Random.Range(minRand / 2, maxRand / 2);
        halfTime = now + turn;
        randomTime = now + 2 * turn;
    } else if (now >= halfTime) {
        SetState(GuyState::Idle);
    }
}

}  // namespace Gushmere::Client
