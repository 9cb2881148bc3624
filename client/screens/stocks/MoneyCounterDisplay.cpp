#include "client/screens/stocks/MoneyCounterDisplay.hpp"

#include <cmath>

#include "client/foundation/texts/Money.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MoneyCounterDisplay);

void MoneyCounterDisplay::DisplayValue(float value, bool immediate) {
    target = value;
    if (immediate) displayed = value;
    Show();
}

void MoneyCounterDisplay::Update() {
    if (displayed == target) return;
    const float left = (displayed - target) * std::pow(0.0002f, GetClock().RealDelta);
    displayed = std::abs(left) < 20 ? target : target + left;
    Show();
}

void MoneyCounterDisplay::Show() { GetNode().Require<Engine::Label>().Text = FormatMoney(std::round(displayed)); }

}  // namespace Gushmere::Client
