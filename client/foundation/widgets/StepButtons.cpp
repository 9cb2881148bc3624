#include "client/foundation/widgets/StepButtons.hpp"

#include <utility>

namespace Gushmere::Client {

void StepButtons::Connect(Engine::Button& more, Engine::Button& less, std::function<void(int)> change) {
    plus = more;
    minus = less;
    step = std::move(change);
    for (const auto& [button, way] : {std::pair(&more, 1), std::pair(&less, -1)}) {
        Listen(button->Pressed, [this] { press.Begin(GetClock()); });
        Listen(button->Clicked, [this, way = way] {
            if (!wasHeld) step(way);
        });
        Listen(button->Released, [this] { wasHeld = false; });
    }
}

void StepButtons::Update() {
    for (const auto& [button, way] : {std::pair(plus.Get(), 1), std::pair(minus.Get(), -1)}) {
        while (button && press.TakeStep(*button, GetClock())) {
            wasHeld = true;
            step(way);
        }
    }
}

}  // namespace Gushmere::Client
