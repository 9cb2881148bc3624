#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Node.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Belongs to the button of a row that can be deleted: holding this button shows or hides the row's delete button.
class DeleteOnHoldInteraction : public Engine::Component {
public:
    // buttonHoldDuration: how long the button must be held to show or hide the delete button, in seconds.
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, deleteButton), (float, buttonHoldDuration, 0.5f),
                     // If true, releasing the button after a long hold doesn't click it.
                     (bool, disableButtonInteractionDuringHold),
                     (bool, disableDeleteButtonOnDeselect, true))  // a touch elsewhere hides the delete button

    Base::Event<DeleteOnHoldInteraction, bool> Shown;  // raised when the delete button is shown (true) or hidden

    void Created() override;

private:
    Engine::Routine WaitForHold();
    Engine::Routine ReleaseButton();
    Engine::Routine HideAfterRelease();
    void Show(bool isShown);
    Engine::Button& GetButton() const { return GetNode().Require<Engine::Button>(); }
    bool isPressed = false;
    int press = 0;
};

}  // namespace Gushmere::Client
