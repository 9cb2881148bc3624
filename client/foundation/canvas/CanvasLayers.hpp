#pragma once
#include <string>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Beside a Canvas, which fits itself into the window: sizes the layers that reach beyond it. Both are its children.
class CanvasSafeZoneHandler : public Engine::Component {
public:
#define CANVAS_SAFE_ZONE_HANDLER_FIELDS(F)                                                                 \
    F(Engine::Handle<Engine::Node>, backgroundLayer, {}) /* fills the window, notches and bars as well */  \
    F(bool, backgroundUsesHorizontalOffset, false)       /* it begins at the canvas's left edge instead */ \
    F(bool, backgroundUsesVerticalOffset, false)         /* and at its lower edge */                       \
    F(Engine::Handle<Engine::Node>, letterboxLayer, {})  /* the window's height, as wide as canvases may be */
    GUSHMERE_FIELDS(CANVAS_SAFE_ZONE_HANDLER_FIELDS)
#undef CANVAS_SAFE_ZONE_HANDLER_FIELDS

    void Created() override { Layout(); }
    void Layout() override;
};

// Stretches its node over the parent, but for margins, and gives it a place in the draw order.
class SubCanvasController : public Engine::Component {
public:
#define SUB_CANVAS_CONTROLLER_FIELDS(F)                    \
    F(float, left, 0)                                      \
    F(float, right, 0)                                     \
    F(float, top, 0)                                       \
    F(float, bottom, 0)                                    \
    F(std::string, sortingLayer, {}) /* none: inherited */ \
    F(int, orderInLayer, 0)
    GUSHMERE_FIELDS(SUB_CANVAS_CONTROLLER_FIELDS)
#undef SUB_CANVAS_CONTROLLER_FIELDS

    void Enabled() override;
};

}  // namespace Gushmere::Client
