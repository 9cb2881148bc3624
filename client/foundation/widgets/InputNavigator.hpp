#pragma once
#include <vector>

#include "engine/scene/Fields.hpp"
#include "engine/ui/Control.hpp"

namespace Gushmere::Client {

// One in a scene lets its players go through it by keys: Tab and Shift+Tab from control to control, in reading order;
// Return presses the one that they lead to, and goes from a text field to the next. Arrows move a slider.
class InputNavigator : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, pressesNext, true))  // Return in a form's last field: the button behind it

    void LateUpdate() override;

private:
    std::vector<Engine::Control*> FindInOrder();
    void Navigate(bool isBackward, bool wraps, bool activates);
    void Choose(Engine::Control& control);
    void Activate(Engine::Control& control);
    Engine::Handle<Engine::Control> chosen;  // by keys
};

}  // namespace Gushmere::Client
