#pragma once
#include <vector>

#include "engine/ui/Button.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// Enables keyboard navigation in a scene: Tab and Shift+Tab move between controls in reading order. Return presses the
// selected button, or moves from a text field to the next one. The arrow keys move sliders and switches. A frame shows
// what the keyboard has chosen, until the mouse is pressed or the control disappears.
class InputNavigator : public Engine::Component {
public:
    // pressesNext: in a form's last field, Return presses the button that follows.
    // answer: the button that Return presses if the keyboard hasn't chosen a control.
    GUSHMERE_MEMBERS((bool, pressesNext, true), (Engine::Handle<Engine::Button>, answer))

    void LateUpdate() override;
    void Disabled() override { Forget(); }

private:
    std::vector<Engine::Control*> FindInOrder();
    Engine::Toggle* FindChosenSwitch() const;
    void Navigate(bool isBackward, bool wraps, bool activates);
    void Choose(Engine::Control& control);
    void Forget();
    void HideFrame();
    void Activate(Engine::Control& control);
    Engine::Handle<Engine::Control> chosen;  // the control selected by keyboard
    Engine::Handle<Engine::Node> frame;      // around that control
};

}  // namespace Gushmere::Client
