#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// For the button of a row that can be deleted: holding it shows or hides the delete button.
class DeleteOnHoldInteraction : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, deleteButton), (float, buttonHoldDuration, 0.5f),  // in seconds
                     (bool, disableButtonInteractionDuringHold),   // releasing the button after that doesn't click it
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
