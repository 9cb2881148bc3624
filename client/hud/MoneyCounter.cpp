#include "client/hud/MoneyCounter.hpp"

#include <cmath>

#include "client/foundation/texts/Money.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MoneyCounter);

void MoneyCounter::Start() { shown = GetLevel().Data().Money.Double(); }

void MoneyCounter::Update() {
    const double money = GetLevel().Data().Money.Double();
    const double keep = std::pow(0.002, static_cast<double>(GetClock().RealDelta));
    shown = std::abs(shown - money) < 1 ? money : money + (shown - money) * keep;
    GetNode().Require<Engine::Label>().Text = FormatMoney(shown);
}

}  // namespace Gushmere::Client
