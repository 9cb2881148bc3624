#pragma once
#include <string>

#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Extends layers such as the background beyond the canvas, which only covers the safe area of the window. The layers
// are children of this component's node.
class CanvasSafeZoneHandler : public Engine::Component {
public:
    // The layer that covers the whole window, including notches and margins.
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, backgroundLayer),
                     // If true, the background begins at the canvas's left edge, otherwise at the window's.
                     (bool, backgroundUsesHorizontalOffset),
                     // If true, the background begins at the canvas's lower edge, otherwise at the window's.
                     (bool, backgroundUsesVerticalOffset),
                     // The layer that has the window's height and the maximum width of a canvas.
                     (Engine::Handle<Engine::Node>, letterboxLayer))

    void Created() override { Layout(); }
    void Layout() override;
};

// Makes its node as wide as the parent and keeps its proportions. For other editions.
class UniformParentFitter : public Engine::Component {
public:
    void Start() override { UpdateSize(); }
    void UpdateSize();
};

// Sets a node's scale without moving or scaling what its children show.
void ChangeParentScale(Engine::Node& parent, float scale);  // for other editions

}  // namespace Gushmere::Client
