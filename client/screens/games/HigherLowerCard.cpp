#include "client/screens/games/HigherLowerCard.hpp"

#include <cmath>

#include "client/foundation/running/Sounds.hpp"
#include "client/screens/games/HigherLowerMiniGame.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(HigherLowerCard);

namespace {

constexpr float DealTime = 0.35f, Lift = 0.12f;

}  // namespace

void HigherLowerCard::Link(HigherLowerMiniGame& game) {
    Listen(voteHigher->Clicked, [&game] { game.GuessHigher(); });
    Listen(voteLower->Clicked, [&game] { game.GuessLower(); });
    ChangeImage({});
}

void HigherLowerCard::SetButtons(bool state) {
    voteHigher->GetNode().SetActive(state);
    voteLower->GetNode().SetActive(state);
    glow->SetActive(state);
}

// Turns the card around its vertical axis, slightly above the table.
Routine HigherLowerCard::FlipCard(Card card) {
    Node& node = cardImage->GetNode();
    bool isTurned = false;
    for (float time = 0; time < flipDuration; time += GetClock().Delta) {
        const float share = time / flipDuration, lifted = 1 + Lift * std::sin(share * 3.14159f);
        if (!isTurned && share >= 0.5f) {
            isTurned = true;
            ChangeImage(card);
        }
        node.SetScale(Vec2{std::abs(std::cos(share * 3.14159f)) * lifted, lifted});
        co_await NextFrame{};
    }
    ChangeImage(card);
    node.SetScale(1);
}

Routine HigherLowerCard::Deal(Vec2 from, float delay) {
    Node& node = cardImage->GetNode();
    const Vec2 to = node.GetPosition();
    node.SetPosition(from);
    node.SetActive(false);
    co_await Seconds{delay};
    node.SetActive(true);
    PlaySound(*this, "games/card_flip", {.Volume = 0.7f});
    for (float time = 0; time < DealTime; time += GetClock().Delta) {
        const float share = Ease::Out(time / DealTime);
        node.SetPosition(from + (to - from) * share);
        node.SetAngle((1 - share) * 200);
        co_await NextFrame{};
    }
    node.SetPosition(to);
    node.SetAngle(0);
}

Routine HigherLowerCard::Shake() {
    Node& node = cardImage->GetNode();
    const Vec2 rest = node.GetPosition();
    for (float time = 0; time < 0.5f; time += GetClock().Delta) {
        node.SetPosition(rest + Vec2{std::sin(time * 48) * 16 * (1 - time / 0.5f), 0});
        co_await NextFrame{};
    }
    node.SetPosition(rest);
}

}  // namespace Gushmere::Client
