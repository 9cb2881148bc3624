#pragma once
#include <memory>
#include <vector>

#include "engine/input/Input.hpp"

namespace Engine {

class App;

// What the player wants, whatever key means it. Read it once a frame, before those who ask.
class InputAction {
public:
    std::vector<Key> Keys;
    // In this frame, by any of the keys. While the player types only the mouse counts.
    bool WasPressed = false, WasReleased = false, IsPressed = false;
    void Read(const App& app);

    // The action rests as long as somebody keeps a token.
    using Suspension = std::shared_ptr<const void>;
    [[nodiscard]] Suspension Suspend();
    bool IsSuspended() const { return !suspended.expired(); }

private:
    std::weak_ptr<const void> suspended;
};

}  // namespace Engine
