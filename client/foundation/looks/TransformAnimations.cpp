#include "client/foundation/looks/TransformAnimations.hpp"

#include <algorithm>
#include <cmath>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(TransformPositionAnimation);
ENGINE_COMPONENT(TransformRotationAnimation);
ENGINE_COMPONENT(TransformScaleAnimation);

// Returns the elapsed fraction of the current cycle: 0 to 1 during the animation, above 1 during the pause that
// follows.
static float GetShare(double time, float duration, float pause = 0) {
    return duration > 0 ? static_cast<float>(std::fmod(time, duration + pause)) / duration : 0;
}

void TransformPositionAnimation::Enabled() {
    if (beginsWhenShown) begin = GetClock().Time;
}

void TransformPositionAnimation::Update() {
    const float share = std::clamp(curve.At(GetShare(GetClock().Time - begin, duration)), 0.f, 1.f);
    GetNode().SetPosition(originalPosition + StartPositionOffset + (EndPositionOffset - StartPositionOffset) * share);
}

void TransformRotationAnimation::Update() {
    const float share = curve.At(GetShare(GetClock().Time, duration, breakDuration));
    GetNode().SetAngle(originalRotation + StartRotationOffset + (EndRotationOffset - StartRotationOffset) * share);
}

void TransformScaleAnimation::Update() {
    const float share = std::clamp(curve.At(GetShare(GetClock().Time, duration)), 0.f, 1.f);
    GetNode().SetScale(minScale + (maxScale - minScale) * share);
}

}  // namespace Gushmere::Client
