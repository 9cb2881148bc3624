#pragma once
#include <memory>
#include <vector>

#include "engine/input/Input.hpp"

namespace Engine {

class App;

// An action that the player triggers with any of several keys. Call Read once a frame before other code uses its state.
class InputAction {
public:
    std::vector<Key> Keys;
    // The state of the keys in this frame. While the player types text, only mouse buttons count.
    bool WasPressed = false, WasReleased = false, IsPressed = false;
    void Read(const App& app);

    // Disables the action for as long as the returned token exists.
    using Suspension = std::shared_ptr<const void>;
    [[nodiscard]] Suspension Suspend();
    bool IsSuspended() const { return !suspended.expired(); }

private:
    std::weak_ptr<const void> suspended;
};

}  // namespace Engine
