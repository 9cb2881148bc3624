#pragma once
#include <string>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// A canvas fits itself into the window. This, on the canvas or a page of it, sizes the layers that reach beyond: its
// children.
class CanvasSafeZoneHandler : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, backgroundLayer),  // fills the window, notches and bars as well
                     (bool, backgroundUsesHorizontalOffset),           // it begins at the canvas's left edge instead
                     (bool, backgroundUsesVerticalOffset),             // and at its lower edge
                     (Engine::Handle<Engine::Node>, letterboxLayer))  // the window's height, as wide as canvases may be

    void Created() override { Layout(); }
    void Layout() override;
};

// Stretches its node over the parent, but for margins, and gives it a place in the draw order.
class SubCanvasController : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, left), (float, right), (float, top), (float, bottom), (std::string, sortingLayer),
                     (int, orderInLayer))  // none: the parent's

    void Enabled() override;
};

}  // namespace Gushmere::Client
