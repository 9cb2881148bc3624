#include "client/screens/games/Purse.hpp"

#include <cmath>

#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Purse);

namespace {

constexpr float FlightTime = 0.55f, Gap = 0.06f, Arc = 170, CountTime = 0.12f;

// Returns how much money one of the coins stands for when the amount is divided among all coins. The coins' values
// differ by one at most.
int GetShare(int amount, int index) { return amount * (index + 1) / Purse::Coins - amount * index / Purse::Coins; }

}  // namespace

void Purse::Show(int amount) {
    held = amount;
    shown = static_cast<float>(amount);
}

void Purse::Add(int amount) { held += amount; }

void Purse::Pay(int amount, Node& to) {
    PlaySound(*this, "money/out");
    Add(-amount);
    for (int i = 0; i < Coins; ++i) StartRoutine(Fly(GetNode(), to, 0, static_cast<float>(i) * Gap));
}

void Purse::Earn(int amount, Node& from) {
    for (int i = 0; i < Coins; ++i) {
        StartRoutine(Fly(from, GetNode(), GetShare(amount, i), static_cast<float>(i) * Gap));
    }
}

Routine Purse::Fly(Node& from, Node& to, int worth, float delay) {
    Node& piece = flights->AddTemplate(coin);
    const Vec2 start = flights->FromPixels(from.GetPixelPosition()), end = flights->FromPixels(to.GetPixelPosition());
    const float bend = GetScene().Random.Range(0.6f, 1.4f) * Arc;
    piece.SetPosition(start);
    piece.SetActive(false);
    co_await Seconds{delay};
    piece.SetActive(true);
    for (float time = 0; time < FlightTime; time += GetClock().Delta) {
        const float share = Ease::InOut(time / FlightTime);
        piece.SetPosition(start + (end - start) * share + Vec2{0, bend * 4 * share * (1 - share)});
        piece.SetAngle(share * 540);
        co_await NextFrame{};
    }
    Add(worth);
    PlaySound(*this, "money/coin", {.Volume = 0.6f});
    piece.Destroy();
}

void Purse::Update() {
    shown += (static_cast<float>(held) - shown) * std::min(1.f, GetClock().Delta / CountTime);
    money->Text = FormatMoney(std::round(shown));
}

}  // namespace Gushmere::Client
