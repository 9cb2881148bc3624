#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Under a price that is too high: how much of it there is.
class NoMoneyBar : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, noMoneyFill))

    void Show(double price);  // 0 for none
    double GetPrice() const { return shown; }

private:
    double shown = 0;
};

}  // namespace Gushmere::Client
