#pragma once
#include "engine/input/Touchable.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

// Shows a node of its own while the pointer rests on its node's Touchable, or a finger is held there. The tip is moved
// so that all of it lies in the window.
class Tooltip : public Component {
public:
    GUSHMERE_MEMBERS((Child<Node>, tip), (float, Delay, 0.4f), (bool, ByPointer, true))  // off: only code shows it

    void Show();
    void Hide();

    void Created() override;
    void LateUpdate() override;
    void Disabled() override { Hide(); }

private:
    void KeepInWindow();
    float waited = -1;  // negative: the pointer isn't there
    Vec2 place;
};

}  // namespace Engine
