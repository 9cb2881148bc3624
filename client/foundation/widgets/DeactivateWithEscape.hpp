#pragma once
#include <functional>

#include "engine/scene/Component.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// On a panel that the player can close with Escape or the phone's back key: one press closes the panel that was opened
// last, through its close button if it has one.
class DeactivateWithEscape : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Button>, closeButtonToTrigger),  // none: the panel is hidden
                     (bool, canActivateDisabledButton),                       // also while the button itself is hidden
                     (bool, closesWhileTyping))  // a small window that is there for its one field

    std::function<void()> Close;  // code's own way, in place of both

    static bool AnyInStack();  // whether Escape has something to close, or just had
    void Trigger();

    void Enabled() override;
    void Update() override;
    void Disabled() override;
};

}  // namespace Gushmere::Client
