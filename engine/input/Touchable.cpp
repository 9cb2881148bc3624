/*
 * Works out the area that a Touchable covers in its node's own space, and tests points and other
 * Touchables against it.
 */
#include "engine/input/Touchable.hpp"

#include "engine/render/Graphic.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Touchable);

bool Touchable::Contains(Vec2 point) const {
    if (Shape == Form::Circle) return Distance(point, HitOffset) <= Radius;
    return GetHitRect().Contains(point);
}

Rect Touchable::GetHitRect() const {
    // The square around the circle: a radius of 5 gives a size of 10 by 10.
    if (Shape == Form::Circle) return Rect::Around(HitOffset, Vec2{Radius, Radius} * 2);
    if (HitSize != Vec2{}) return Rect::Around(HitOffset, HitSize);
    const Graphic* graphic = GetNode().Get<Graphic>();
    const Rect own = graphic ? graphic->GetBounds() : GetNode().GetRect();
    return {own.Min + HitOffset, own.Max + HitOffset};
}

bool Touchable::Overlaps(const Touchable& other) const {
    // Two rectangles don't overlap if a line along an edge of either one separates them.
    const auto isApart = [](const Touchable& a, const Touchable& b) {
        const Rect rect = a.GetHitRect();
        const Transform inverse = a.GetNode().GetTransform().Inverse();
        return !rect.Overlaps((inverse * b.GetNode().GetTransform()).Around(b.GetHitRect()));
    };
    // Each call tests only along the edges of its first argument, so rotated rectangles need both
    // directions.
    return !isApart(*this, other) && !isApart(other, *this);
}

}  // namespace Engine
