#include "client/foundation/popups/ConfirmationPopup.hpp"

#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ConfirmationPopup);

void ConfirmationPopup::Created() {
    if (yesText->Text.empty()) SetYesText(Localization::GetString("button_confirm"));
    if (noText->Text.empty()) SetNoText(Localization::GetString("button_decline"));
    yesButton->Question = noButton->Question = dialogText;
    Listen(yesButton->Clicked, [this] { yes.Chosen.Raise(*this, 0); });
    Listen(noButton->Clicked, [this] { no.Chosen.Raise(*this, 0); });
}

void ConfirmationPopup::Answer::Set(ConfirmationPopup& popup, Action action) {
    Chosen = {};
    Own.End();
    Own += Add(std::move(action));
    Own += Add([&popup] { popup.GetNode().SetActive(false); });
}

Base::Subscription ConfirmationPopup::Answer::Add(Action action) {
    return Chosen.Subscribe([action = std::move(action)](ConfirmationPopup&, int) {
        if (action) action();
    });
}

}  // namespace Gushmere::Client
