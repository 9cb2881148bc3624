#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// A bar below a price that shows how much of it the player can afford.
class NoMoneyBar : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, noMoneyFill))

    void Show(double price);  // a price of 0 hides the bar
    double GetPrice() const { return shown; }

private:
    double shown = 0;
};

}  // namespace Gushmere::Client
