#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Under a price that is too high: how much of it there is.
class NoMoneyBar : public LevelComponent {
public:
#define NO_MONEY_BAR_FIELDS(F) F(Engine::Child<Engine::Image>, noMoneyFill, {})
    GUSHMERE_FIELDS(NO_MONEY_BAR_FIELDS)
#undef NO_MONEY_BAR_FIELDS

    void Show(double price);  // 0 for none
    double GetPrice() const { return shown; }

private:
    double shown = 0;
};

}  // namespace Gushmere::Client
