#include "client/foundation/widgets/DeleteOnHoldInteraction.hpp"

#include "engine/app/App.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DeleteOnHoldInteraction);

void DeleteOnHoldInteraction::Created() {
    deleteButton->SetActive(false);
    Listen(GetButton().Pressed, [this] {
        if (!IsActive()) return;
        isPressed = true;
        ++press;
        StartRoutine(WaitForHold());
    });
    Listen(GetButton().Released, [this] {
        isPressed = false;
        if (IsActive() && disableButtonInteractionDuringHold) StartRoutine(ReleaseButton());
    });
    Listen(GetButton().Deselected, [this] {
        if (IsActive() && disableDeleteButtonOnDeselect) StartRoutine(HideAfterRelease());
    });
}

Routine DeleteOnHoldInteraction::WaitForHold() {
    const int mine = press;
    co_await Seconds{buttonHoldDuration};
    if (!isPressed || mine != press) co_return;
    Show(!deleteButton->IsActive());
    if (disableButtonInteractionDuringHold) GetButton().Interactable = false;
}

Routine DeleteOnHoldInteraction::ReleaseButton() {
    co_await EndOfFrame{};
    GetButton().Interactable = true;
}

// Hides the delete button after a touch elsewhere. Touches on the delete button itself are ignored, although it belongs
// to the same row.
Routine DeleteOnHoldInteraction::HideAfterRelease() {
    co_await EndOfFrame{};
    const Touchable* now = GetApp().Pointers.GetSelected();
    for (const Node* at = now ? &now->GetNode() : nullptr; at; at = at->GetParent()) {
        if (at == GetNode().GetParent()) co_return;
    }
    Show(false);
}

void DeleteOnHoldInteraction::Show(bool isShown) {
    if (deleteButton->IsActive() == isShown) return;
    deleteButton->SetActive(isShown);
    Shown.Raise(*this, isShown);
}

}  // namespace Gushmere::Client
