#include "engine/input/Touchable.hpp"

#include "engine/render/Graphic.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Touchable);

bool Touchable::Contains(Vec2 point) const {
    if (Shape == Form::Circle) return Distance(point, HitOffset) <= Radius;
    if (HitSize != Vec2{}) return Rect::Around(HitOffset, HitSize).Contains(point);
    const Graphic* graphic = GetNode().Get<Graphic>();
    return (graphic ? graphic->GetBounds() : GetNode().GetRect()).Contains(point - HitOffset);
}

}  // namespace Engine
