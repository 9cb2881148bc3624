#pragma once
#include <functional>

#include "client/foundation/widgets/HeldPress.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Two buttons that change an amount: by one step for each click, and faster and faster while a button is held.
//
//   GetNode().Add<StepButtons>().Connect(*plus, *minus, [this](int step) { Change(step); });
class StepButtons : public Engine::Component {
public:
    // Calls `change` with 1 for each step of the button `more`, and with -1 for each step of `less`.
    void Connect(Engine::Button& more, Engine::Button& less, std::function<void(int)> change);
    void Update() override;

private:
    Engine::Handle<Engine::Button> plus, minus;
    std::function<void(int)> step;
    HeldPress press{2};    // slow enough to stop at an amount
    bool wasHeld = false;  // whether holding the button has already changed the amount
};

}  // namespace Gushmere::Client
