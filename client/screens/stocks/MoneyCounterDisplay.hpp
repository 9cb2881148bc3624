#pragma once
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// An amount of money that runs to its new value. It writes into the Label beside it.
class MoneyCounterDisplay : public Engine::Component {
public:
    void DisplayValue(float value, bool immediate);
    void Update() override;

private:
    void Show();
    float target = 0, displayed = 0;
};

}  // namespace Gushmere::Client
