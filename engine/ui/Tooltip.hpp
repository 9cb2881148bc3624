#pragma once
#include "engine/input/Touchable.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

// Shows the node `tip` while the mouse rests on its node's Touchable, or a finger is held there. The tip is moved to
// stay inside the window.
class Tooltip : public Component {
public:
    GUSHMERE_MEMBERS((Child<Node>, tip), (float, Delay, 0.4f), (bool, ByPointer, true))  // off: only code opens it

    void Show();
    void Hide();

    void Created() override;
    void LateUpdate() override;
    void Disabled() override { Hide(); }

private:
    void KeepInWindow();
    float waited = -1;  // seconds; negative while the pointer is elsewhere
    Vec2 place;
};

}  // namespace Engine
