#pragma once
#include "engine/input/Touchable.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

// Shows the node `tip` while the mouse rests on this component's node, or while a finger is held on it. The node needs
// a Touchable. The tip is moved to stay inside the window.
class Tooltip : public Component {
public:
    GUSHMERE_MEMBERS((Child<Node>, tip), (float, Delay, 0.4f), (const Sound*, OpenSound))

    void Show();
    void Hide();

    void Created() override;
    void LateUpdate() override;
    void Disabled() override { Hide(); }

private:
    void KeepInWindow();
    float waited = -1;  // seconds that the pointer has rested on this node; -1 if elsewhere
    Vec2 place;
};

}  // namespace Engine
