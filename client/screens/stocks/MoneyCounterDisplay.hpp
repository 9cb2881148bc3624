#pragma once
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Animates changes of an amount of money in the Label on the same node.
class MoneyCounterDisplay : public Engine::Component {
public:
    void DisplayValue(float value, bool immediate);
    void Update() override;

private:
    void Show();
    float target = 0, displayed = 0;
};

}  // namespace Gushmere::Client
