#include "client/screens/games/Dice.hpp"

#include <cmath>

#include "client/screens/games/DiceMinigame.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Dice);

constexpr Vec2 ShadowFall{7, -9};
constexpr int Hops = 3;

void Dice::OnPressed() {
    if (!canLock || !parent) return;
    parent->GetGame().IsDiceLocked(index) ? parent->UnlockDice(index) : parent->LockDice(index);
}

void Dice::ShowFace(int face) { image->Picture = parent->dieFaces.at(static_cast<size_t>(face - 1)); }

void Dice::RandomizeRotation() { Place(GetNode().GetPosition(), 0, GetScene().Random.Range(0.f, 360.f)); }

void Dice::Place(Vec2 at, float height, float angle) {
    GetNode().SetPosition(at);
    for (const auto& part : {image, shadow}) part->GetNode().SetAngle(angle);
    image->GetNode().SetPosition({0, height});
    image->GetNode().SetScale(1 + height / 400);
    shadow->GetNode().SetPosition(ShadowFall * (1 + height / 30));
}

Routine Dice::Roll(Vec2 from, Vec2 to, int face, float seconds) {
    isMoving = true;
    const float angle = GetScene().Random.Range(0.f, 360.f), turns = GetScene().Random.Range(500.f, 900.f);
    int seen = 0, now = 0;
    for (float time = 0; time < seconds; time += GetClock().Delta) {
        const float share = time / seconds, way = Ease::Out(share), left = 1 - way;
        Place(from + (to - from) * way, std::abs(std::sin(way * Hops * 3.14159f)) * 90 * left * left,
              angle - left * turns);
        // The die rolls more and more slowly, so each face is visible longer than the previous one.
        if (const int next = static_cast<int>(way * 14); next != seen || now == 0) {
            seen = next;
            now = share > 0.9f ? face : 1 + (now + GetScene().Random.Range(0, 5)) % 6;
            ShowFace(now);
        }
        co_await NextFrame{};
    }
    Place(to, 0, angle);
    ShowFace(face);
    isMoving = false;
}

Routine Dice::Slide(Vec2 from, float seconds) {
    isMoving = true;
    const Vec2 to = GetNode().GetPosition();
    const float angle = image->GetNode().GetAngle();
    for (float time = 0; time < seconds; time += GetClock().Delta) {
        const float share = Ease::InOut(time / seconds);
        Place(from + (to - from) * share, 50 * 4 * share * (1 - share), angle);
        co_await NextFrame{};
    }
    Place(to, 0, angle);
    isMoving = false;
}

Routine Dice::Vanish(Vec2 into, float seconds) {
    isMoving = true;
    const Vec2 from = GetNode().GetPosition();
    const float angle = image->GetNode().GetAngle();
    for (float time = 0; time < seconds; time += GetClock().Delta) {
        const float share = Ease::In(time / seconds);
        Place(from + (into - from) * share, 0, angle - share * 260);
        GetNode().SetScale(1 - share * 0.5f);
        co_await NextFrame{};
    }
    GetNode().SetScale(1);
    GetNode().SetActive(false);
}

void Dice::Update() {
    if (!parent) return;
    const bool isOver = parent->hasFinished(), isLocked = parent->GetGame().IsDiceLocked(index);
    const bool isKept = isOver || (isLocked && canLock);
    button->Interactable = canLock && !isOver && !isMoving && (isInBarrel || !isLocked);
    image->Tint = isInBarrel ? (isKept ? parent->normalColor : parent->lockedColor)
                             : (isKept ? parent->selectedColor : parent->normalColor);
}

}  // namespace Gushmere::Client
