#pragma once
#include <functional>
#include <string>

#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A question that belongs to a screen's layout, as a hidden node with "template": "widgets/confirmation_popup". Set its
// texts and callbacks, then show it with GetNode().SetActive(true). Either answer hides it.
class ConfirmationPopup : public Engine::Component {
public:
    using Action = std::function<void()>;

    void SetYesText(const std::string& text) { yesText->Text = text; }
    void SetNoText(const std::string& text) { noText->Text = text; }
    void SetDialogText(const std::string& text) { dialogText->Text = text; }
    // Sets the only action of the "yes" button, replacing any former one. The dialog is hidden after the action.
    void SetYesCallback(Action action) { yes.Set(*this, std::move(action)); }
    void SetNoCallback(Action action) { no.Set(*this, std::move(action)); }
    // Adds another action for the yes button. The action is removed when the subscription ends.
    [[nodiscard]] Base::Subscription AddYesCallbackListener(Action action) { return yes.Add(std::move(action)); }
    // For other editions.
    [[nodiscard]] Base::Subscription AddNoCallbackListener(Action action) { return no.Add(std::move(action)); }

    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, yesButton), (Engine::Child<Engine::Button>, noButton),
                     (Engine::Child<Engine::Label>, dialogText), (Engine::Child<Engine::Label>, yesText),
                     (Engine::Child<Engine::Label>, noText))
    void Created() override;

private:
    struct Answer {
        Base::Event<ConfirmationPopup, int> Chosen;
        Base::Subscriptions Own;
        void Set(ConfirmationPopup& popup, Action action);
        Base::Subscription Add(Action action);
    };
    Answer yes, no;
};

}  // namespace Gushmere::Client
