#pragma once
#include <vector>

#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Enables keyboard navigation in a window or screen: Tab and Shift+Tab move between its controls in reading order, the
// arrow keys to the neighbouring one. Return and Space press the selected control; Return also moves from a text field
// to the next one. The arrow keys move sliders and switches, and scroll texts. If several windows are open, the keys
// belong to the one that was opened last.
//
// Quick presses of Return continue through texts, but decide nothing: they only press an `answer` without framesAnswer,
// or what the keyboard has chosen.
//
// Until the mouse is pressed again, a frame shows what Return would press. If another window or page covers the chosen
// control, it is chosen again afterwards. When this window closes, it forgets the choice.
class InputNavigator : public Engine::Component {
public:
    // pressesNext: in a form's last field, Return presses the button that follows.
    // answer: the button that Return presses if the keyboard hasn't chosen a control. Without one, Return waits for a
    // choice, so don't name a button that costs something the player hasn't asked for.
    // framesAnswer: Return is ignored until the player can have seen `answer`, because it costs money or isn't the only
    // answer. The frame is shown even after a mouse press if the player has ever used the keyboard.
    GUSHMERE_MEMBERS((bool, pressesNext, true), (Engine::Handle<Engine::Button>, answer), (bool, framesAnswer))

    // Returns whether the keyboard has chosen a control, which Space presses.
    static bool HasChoice();
    void Forget();  // ends the choice

    void Enabled() override;
    void LateUpdate() override;
    void Disabled() override;

private:
    Engine::Control* GetChosen() const;
    std::vector<Engine::Control*> FindInOrder();
    void ReturnToPlace();
    void HandleKeys();
    bool HasAnswer() const { return answer && answer->IsActive() && answer->IsInteractable(); }
    void PressAnswer();
    void Press(Engine::Control& control);
    void MoveByArrow(Engine::Vec2 direction);
    bool Scroll();
    void Navigate(bool isBackward, bool wraps, bool activates);
    void Choose(Engine::Control& control);
    void Activate(Engine::Control& control);
    void ShowFrame();
    void FitFrame();
    void HideFrame();

    // The controls that were chosen by keyboard: the current one at the end, before it those that were covered by
    // windows or pages which have been opened since.
    std::vector<Engine::Handle<Engine::Control>> places;
    Engine::Handle<Engine::Node> frame;
    Engine::Handle<Engine::Control> framed;  // the control that Return would press, inside the frame if there is one
    uint64_t meaning = 0;                    // what that control does, see ClickGuard
    double changedAt = 0;                    // when that control appeared or changed without being chosen by the player
};

}  // namespace Gushmere::Client
