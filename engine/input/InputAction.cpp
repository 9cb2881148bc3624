/*
 * Combines the state of several keys into one action each frame, and leaves it all false while a
 * suspension token is alive.
 */
#include "engine/input/InputAction.hpp"

#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"

namespace Engine {

void InputAction::Read(const App& app) {
    WasPressed = WasReleased = IsPressed = false;
    if (IsSuspended()) return;
    const bool isTyping = app.Pointers.IsTyping();
    for (const Key key : Keys) {
        if (isTyping && key != Key::MouseLeft && key != Key::MouseRight) continue;
        WasPressed |= app.Input.WentDown(key);
        WasReleased |= app.Input.WentUp(key);
        IsPressed |= app.Input.IsDown(key);
    }
}

InputAction::Suspension InputAction::Suspend() {
    // All holders share one token through the weak pointer, so the action resumes only when the
    // last copy is gone.
    Suspension token = suspended.lock();
    if (!token) token = std::make_shared<int>();
    suspended = token;
    return token;
}

}  // namespace Engine
