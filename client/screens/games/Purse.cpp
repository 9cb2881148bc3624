#include "client/screens/games/Purse.hpp"

#include <algorithm>
#include <cmath>

#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(Purse);

void Purse::Created() {
    Listen(flights->Landed, [this](FlyingCoins&, int left) {
        const int share = awaited / (left + 1);
        awaited -= share;
        held += share;
    });
}

void Purse::Show(int amount) {
    held = amount;
    shown = static_cast<float>(amount);
}

void Purse::Pay(int amount, const Node& to) {
    PlaySound(*this, "money/out");
    held -= amount;
    flights->Throw(GetNode(), to, Coins);
}

void Purse::Earn(int amount, const Node& from) {
    awaited += amount;
    flights->Throw(from, GetNode(), Coins);
}

void Purse::Update() {
    constexpr float CountTime = 0.12f;
    shown += (static_cast<float>(held) - shown) * std::min(1.f, GetClock().Delta / CountTime);
    money->Text = FormatMoney(std::round(shown));
}

}  // namespace Gushmere::Client
