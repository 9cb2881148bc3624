#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows the player's money and, below it, the fine for spilt oil. Changes are animated.
class MoneyCounter : public LevelComponent {
public:
    void Start() override;
    void Update() override;

private:
    double GetMoney() const;  // returns the player's money, without the amount that a lesson has lent
    double shown = 0;
};

}  // namespace Gushmere::Client
