#pragma once
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Beside the button of a row that can be deleted: holding it shows the delete button, holding it again hides that.
class DeleteOnHoldInteraction : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, deleteButton), (float, buttonHoldDuration, 0.5f),  // seconds
                     (bool, disableButtonInteractionDuringHold),   // the release then doesn't click
                     (bool, disableDeleteButtonOnDeselect, true))  // a touch elsewhere hides it

    Base::Event<DeleteOnHoldInteraction, bool> Shown;  // or hidden: the delete button

    void Created() override;

private:
    Engine::Routine WaitForHold();
    Engine::Routine ReleaseButton();
    Engine::Routine HideUnlessTouched();
    void Show(bool isShown);
    Engine::Button& GetButton() const { return GetNode().Require<Engine::Button>(); }
    bool isPressed = false;
    int press = 0;
};

}  // namespace Gushmere::Client
