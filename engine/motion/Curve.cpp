#include "engine/motion/Curve.hpp"

#include <algorithm>
#include <cmath>

namespace Engine {

float Curve::At(float time) const {
    if (Keys.empty()) return 0;
    if (time <= Keys.front().Time) return Keys.front().Value;
    if (time >= Keys.back().Time) return Keys.back().Value;
    const auto next = std::ranges::upper_bound(Keys, time, {}, &CurveKey::Time);
    const CurveKey &a = *std::prev(next), &b = *next;
    const float span = b.Time - a.Time;
    const float t = (time - a.Time) / span, t2 = t * t, t3 = t2 * t;
    if (std::isinf(a.Out) || std::isinf(b.In)) return a.Value;  // an infinite slope stands for a step
    return a.Value * (2 * t3 - 3 * t2 + 1) + b.Value * (3 * t2 - 2 * t3) +
           span * (a.Out * (t3 - 2 * t2 + t) + b.In * (t3 - t2));
}

Curve Curve::Through(const std::vector<Vec2>& points, float period) {
    Curve curve;
    const size_t count = points.size();
    const bool closed = period > 0 && count > 2;
    for (size_t i = 0; i < count; ++i) {
        Vec2 before = points[i > 0 ? i - 1 : 0], after = points[i + 1 < count ? i + 1 : i];
        if (closed && i == 0) before = points[count - 2] - Vec2{period, 0};
        if (closed && i + 1 == count) after = points[1] + Vec2{period, 0};
        const Vec2 here = points[i], back = here - before, on = after - here;
        float slope = 0;
        if (back.X > 0 && on.X > 0 && back.Y * on.Y > 0) {  // the slope stays 0 at turning points
            const float a = back.Y / back.X, b = on.Y / on.X;
            slope = std::copysign(
                std::min({std::abs((after.Y - before.Y) / (after.X - before.X)), 3 * std::abs(a), 3 * std::abs(b)}), a);
        }
        curve.Keys.push_back({here.X, here.Y, slope, slope});
    }
    return curve;
}

float Ease::InOut(float t) {
    t = std::clamp(t, 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

float Ease::In(float t) {
    t = std::clamp(t, 0.f, 1.f);
    return t * t;
}

float Ease::Out(float t) { return 1 - In(1 - t); }

float Ease::Back(float t) {
    t = std::clamp(t, 0.f, 1.f) - 1;
    return 1 + t * t * (2.7f * t + 1.7f);
}

}  // namespace Engine
