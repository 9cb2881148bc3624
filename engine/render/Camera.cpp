/*
 * Maps between world units and the pixels of the window or a render target. The viewport's pixel
 * rectangle is the basis: the projection centres the node on it, and the visible area and both
 * point conversions use that projection or its inverse. Nothing is cached here, so each call reads
 * the current node, viewport and target.
 */
#include "engine/render/Camera.hpp"

#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Camera);

RenderTarget* Camera::GetTarget() const { return Target ? Target : GetScene().Target; }

PixelRect Camera::GetPixelRect() const {
    const Screen& screen = GetApp().Screen;
    const RenderTarget* target = GetTarget();
    const auto width = static_cast<float>(target ? target->Width : screen.Width);
    const auto height = static_cast<float>(target ? target->Height : screen.Height);
    // Edges are rounded, not sizes, so viewports that share an edge leave no gap: at width 101, a
    // split at 0.5 gives 0 to 51 and 51 to 101.
    const auto edge = [](float fraction, float whole) { return static_cast<int>(std::lround(fraction * whole)); };
    const int left = edge(Viewport.Min.X, width), bottom = edge(Viewport.Min.Y, height);
    return {left, bottom, edge(Viewport.Max.X, width) - left, edge(Viewport.Max.Y, height) - bottom};
}

Transform Camera::GetProjection() const {
    const PixelRect pixels = GetPixelRect();
    // Pixels per world unit: a height of 1080 with HalfHeight 16.875 gives 1080 / 33.75 = 32. The
    // lower bound prevents division by zero.
    const float scale = static_cast<float>(pixels.Height) / (2 * std::max(HalfHeight, 1e-6f));
    const Vec2 middle{static_cast<float>(pixels.X) + static_cast<float>(pixels.Width) / 2,
                      static_cast<float>(pixels.Y) + static_cast<float>(pixels.Height) / 2};
    const Transform& own = GetNode().GetTransform();
    // The world turns against the camera's rotation. The node's own scale is left out, so it
    // doesn't zoom.
    const Transform turn = Transform::Of({}, -own.X.Angle(), {scale, scale});
    // This offset makes the node's origin land exactly on the middle.
    return {turn.X, turn.Y, middle - turn * own.Origin};
}

Rect Camera::GetView() const {
    const PixelRect pixels = GetPixelRect();
    const Vec2 low{static_cast<float>(pixels.X), static_cast<float>(pixels.Y)};
    const Vec2 size{static_cast<float>(pixels.Width), static_cast<float>(pixels.Height)};
    return GetProjection().Inverse().Around(Rect::At(low, size));
}

PixelPoint Camera::ToPixels(Vec2 world) const {
    const Vec2 point = GetProjection() * world;
    return {point.X, point.Y};
}

Vec2 Camera::ToWorld(PixelPoint pixels) const { return GetProjection().Inverse() * Vec2{pixels.X, pixels.Y}; }

}  // namespace Engine
