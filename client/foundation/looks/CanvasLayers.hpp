#pragma once
#include <string>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Resizes layers that extend beyond the canvas. A canvas only covers the safe area of the window; this component
// belongs to the canvas or one of its pages, and the layers are its children.
class CanvasSafeZoneHandler : public Engine::Component {
public:
    // Covers the whole window, including notches and margins.
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, backgroundLayer),
                     (bool, backgroundUsesHorizontalOffset),  // begins at the canvas's left edge instead
                     (bool, backgroundUsesVerticalOffset),    // begins at the canvas's lower edge instead
                     // Has the window's height and the maximum width of a canvas.
                     (Engine::Handle<Engine::Node>, letterboxLayer))

    void Created() override { Layout(); }
    void Layout() override;
};

// Stretches its node over the parent, apart from margins, and sets its place in the draw order.
class SubCanvasController : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, left), (float, right), (float, top), (float, bottom), (std::string, sortingLayer),
                     (int, orderInLayer))  // empty: the parent's layer

    void Enabled() override;
};

}  // namespace Gushmere::Client
