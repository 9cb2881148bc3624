#include "client/tutorials/town/TargetPointer.hpp"

#include <algorithm>
#include <cmath>

#include "engine/render/ScreenArea.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(TargetPointer);

void TargetPointer::LateUpdate() {
    constexpr float Unit = 100, HandLength = 75;
    const double now = GetClock().RealTime;
    const bool isShown = target && target->IsActiveInScene();
    if (!hand->IsActive()) shownAt = now;
    hand->SetActive(isShown);
    if (!isShown) return;
    // Returns a value that rises smoothly from 0 to 1 and falls back within the period.
    const auto swing = [&](float period) {
        const auto phase = static_cast<float>(std::fmod(2 * now / period, 2));
        const float way = std::min(phase, 2 - phase);
        return way * way * (3 - 2 * way);
    };
    const Rect pixels = GetScreenArea(*target);
    const Vec2 low = GetNode().FromPixels({pixels.Min.X, pixels.Min.Y}),
               high = GetNode().FromPixels({pixels.Max.X, pixels.Max.Y});
    const float margin = (high.Y - low.Y) * (1 - heightFactor) / 2;
    // Keeps the hand in sight if the widget is at the screen's left edge.
    const float edge = GetNode().FromPixels({0, 0}).X + HandLength;
    hand->SetPosition({std::max(edge, low.X + Unit * Lerp(x1, x2, swing(durationX))),
                       Lerp(low.Y + margin, high.Y - margin, swing(durationY))});
    hand->SetAngle(Lerp(angle1, angle2, swing(durationAngle)));
    hand->SetScale(appearanceTime > 0 ? std::min(1.f, static_cast<float>(now - shownAt) / appearanceTime) : 1);
}

}  // namespace Gushmere::Client
