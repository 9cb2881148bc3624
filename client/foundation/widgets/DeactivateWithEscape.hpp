#pragma once
#include <functional>

#include "engine/scene/Component.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Lets the player close a panel with Escape or the phone's back key. Each press closes the panel that was opened last,
// by pressing its close button if it has one.
class DeactivateWithEscape : public Engine::Component {
public:
    // The button that Escape presses. If it is empty, Escape hides the panel.
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Button>, closeButtonToTrigger),
                     (bool, canActivateDisabledButton),  // Escape also works while the close button is hidden
                     (bool, closesWhileTyping))  // Escape also works while typing; for windows with a single text field

    std::function<void()> Close;  // if set, called instead of pressing the button or hiding the panel

    static bool AnyInStack();  // whether a panel is open or was closed in this frame
    void Trigger();

    void Enabled() override;
    void Update() override;
    void Disabled() override;
};

}  // namespace Gushmere::Client
