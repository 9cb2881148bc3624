#pragma once
#include <array>

#include "engine/render/Graphic.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// A place at the edge of a window where a speech arrow can begin.
class SpeechArrowAnchor : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, size, 30))  // half the arrow's width

    // Returns a point of the anchor in the coordinates of `space`: the left end if `side` is -1, the centre if it is 0,
    // or the right end if it is 1.
    Engine::Vec2 GetPoint(const Engine::Node& space, float side = 0) const;
    Engine::Vec2 GetCenterPos() const { return GetNode().GetWorldPosition(); }
};

// The curved tail between a window and the speaker. Point 0 is the tip, points 1 and 2 are the base, which lies on the
// outline of the window. All points are in the coordinates of this node.
class SkewedTextArrow : public Engine::Graphic {
public:
    GUSHMERE_DERIVED_MEMBERS(Engine::Graphic, (float, outline, 2.5f),  // the outline's width along the two long sides
                             (Engine::Color, outlineColor, {0.18f, 0.1f, 0.07f, 1}))

    SkewedTextArrow() { BlocksTouch = false; }

    void SetPoint(size_t index, Engine::Vec2 value) { points.at(index) = value; }  // for other editions
    void SetColor(const Engine::Color& color) { Tint = color; }
    // Draws the arrow from the anchor to a point in this node's coordinates.
    void Attach(const SpeechArrowAnchor& anchor, Engine::Vec2 speaker);
    // Draws the arrow from the nearest of three anchors to a position in the world. The right anchor is only used while
    // the sidebar is open.
    void SetArrow(const SpeechArrowAnchor& left, const SpeechArrowAnchor& middle, const SpeechArrowAnchor& right,
                  bool openSidebar, Engine::Vec2 speaker);

    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override;

private:
    std::array<Engine::Vec2, 3> points;
};

}  // namespace Gushmere::Client
