#pragma once
#include <initializer_list>
#include <vector>

#include "base/Fields.hpp"
#include "engine/maths/Geometry.hpp"

namespace Engine {

struct CurveKey {
    GUSHMERE_MEMBERS((float, Time), (float, Value), (float, In),  // In: slope of the curve before the key
                     (float, Out))                                // Out: slope of the curve after the key
};

// A smooth curve through its keys, which must be ordered by time. Before the first and after the last key, the value is
// constant.
class Curve {
public:
    GUSHMERE_MEMBERS((std::vector<CurveKey>, Keys))

    Curve() = default;
    Curve(std::initializer_list<CurveKey> keys) : Keys(keys) {}
    // Returns a smooth curve through the points. Between two neighbouring points, it never leaves the range of their
    // values. With a `period`, the curve can be repeated smoothly.
    static Curve Through(const std::vector<Vec2>& points, float period = 0);
    // Returns a curve that starts and ends slowly.
    static Curve InOut(Vec2 from, Vec2 to) { return {{from.X, from.Y}, {to.X, to.Y}}; }

    float At(float time) const;
    float GetLength() const { return Keys.empty() ? 0 : Keys.back().Time; }
};

// Easing functions, which go from 0 to 1 while `t` goes from 0 to 1. Other values of `t` are clamped.
namespace Ease {
float InOut(float t);
float In(float t);    // an easing curve that starts slowly
float Out(float t);   // an easing curve that ends slowly
float Back(float t);  // exceeds the end value a little, then returns to it
}  // namespace Ease

}  // namespace Engine
