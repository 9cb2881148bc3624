#pragma once
#include "client/level/LevelView.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The player's money, and below it what he owes for spilt oil. It runs to a new amount instead of jumping.
class MoneyCounter : public LevelComponent {
public:
    void Start() override;
    void Update() override;

private:
    double shown = 0;
};

}  // namespace Gushmere::Client
