#pragma once
#include <functional>

#include "engine/scene/Component.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Lets the player close a panel with Escape or the phone's back key. Each press closes the panel that was opened last,
// by pressing its close button if it has one.
class DeactivateWithEscape : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Button>, closeButtonToTrigger),  // empty: the panel is hidden
                     (bool, canActivateDisabledButton),  // also works while the button itself is hidden
                     (bool, closesWhileTyping))          // for small windows with a single text field

    std::function<void()> Close;  // replaces both ways of closing

    static bool AnyInStack();  // whether there is a panel to close, or one was closed in this frame
    void Trigger();

    void Enabled() override;
    void Update() override;
    void Disabled() override;
};

}  // namespace Gushmere::Client
