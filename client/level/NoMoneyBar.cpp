#include "client/level/NoMoneyBar.hpp"

#include <algorithm>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(NoMoneyBar);

void NoMoneyBar::Show(double price) {
    shown = price;
    const double money = GetLevel().Data().Money.Double();
    GetNode().SetActive(price > money);
    if (price > money) noMoneyFill->Fill = std::clamp(static_cast<float>(money / price), 0.f, 1.f);
}

}  // namespace Gushmere::Client
