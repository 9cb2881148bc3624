#pragma once
#include <vector>

#include "engine/ui/Control.hpp"

namespace Gushmere::Client {

// One in a scene lets its players go through forms by keys: Tab and Shift+Tab from control to control, in reading
// order; Return from a text field to the next field or button, which it presses.
class InputNavigator : public Engine::Component {
public:
    void LateUpdate() override;

private:
    std::vector<Engine::Control*> FindInOrder();
    void Navigate(bool isBackward, bool wraps, bool activates);
    void Activate(Engine::Control& control);
};

}  // namespace Gushmere::Client
