#pragma once
#include <array>

#include "engine/render/Graphic.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// A place on a window's edge where a speech arrow may grow out of it.
class SpeechArrowAnchor : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, size, 30))  // half the arrow's width there

    // Its middle (0), left (-1) or right end (1), in the space of any other node.
    Engine::Vec2 GetPoint(const Engine::Node& space, float side = 0) const;
    Engine::Vec2 GetCenterPos() const { return GetNode().GetWorldPosition(); }
};

// The triangle from a window to who speaks. It runs from point 0 to the base between points 1 and 2.
class SkewedTextArrow : public Engine::Graphic {
public:
    GUSHMERE_DERIVED_MEMBERS(Engine::Graphic, (float, outline, 2.5f),  // along its two long sides
                             (Engine::Color, outlineColor, {0.18f, 0.1f, 0.07f, 1}))

    SkewedTextArrow() { BlocksTouch = false; }

    void SetPoint(size_t index, Engine::Vec2 value) { points.at(index) = value; }  // in its node's own space
    void SetColor(const Engine::Color& color) { Tint = color; }
    // From this anchor to a point in its node's own space. Far to the side it would be a splinter, so it leaves the
    // window nearer to him: so far aside at most, as a part of its height.
    void Attach(const SpeechArrowAnchor& anchor, Engine::Vec2 speaker, float mostLean = 0.5f);
    // For a window with three anchors, from the nearest of them to a place in the world; the right one only while the
    // sidebar is open.
    void SetArrow(const SpeechArrowAnchor& left, const SpeechArrowAnchor& middle, const SpeechArrowAnchor& right,
                  bool openSidebar, Engine::Vec2 speaker);

    void Draw(Engine::Painter& painter) override;
    Engine::Rect GetBounds() const override;

private:
    std::array<Engine::Vec2, 3> points;
};

}  // namespace Gushmere::Client
