#pragma once
#include <initializer_list>
#include <vector>

#include "base/Fields.hpp"
#include "engine/maths/Geometry.hpp"

namespace Engine {

struct CurveKey {
#define CURVE_KEY_FIELDS(F)                                    \
    F(float, Time, 0)                                          \
    F(float, Value, 0)                                         \
    F(float, In, 0)  /* slope of the curve where it arrives */ \
    F(float, Out, 0) /* and where it leaves */
    GUSHMERE_FIELDS(CURVE_KEY_FIELDS)
#undef CURVE_KEY_FIELDS
};

// A smooth line through its keys, which lie in order of time. Before the first and after the last it keeps their value.
class Curve {
public:
#define CURVE_FIELDS(F) F(std::vector<CurveKey>, Keys, {})
    GUSHMERE_FIELDS(CURVE_FIELDS)
#undef CURVE_FIELDS

    Curve() = default;
    Curve(std::initializer_list<CurveKey> keys) : Keys(keys) {}
    // Slopes that never shoot over a key. With a `period` the last key's slope is the first one's.
    static Curve Through(const std::vector<Vec2>& points, float period = 0);
    // Leaves and arrives gently.
    static Curve InOut(Vec2 from, Vec2 to) { return {{from.X, from.Y}, {to.X, to.Y}}; }

    float At(float time) const;
    float GetLength() const { return Keys.empty() ? 0 : Keys.back().Time; }
};

// From 0 to 1 while `t` goes from 0 to 1; `t` may lie outside.
namespace Ease {
float InOut(float t);
float In(float t);      // begins slowly
float Out(float t);     // ends slowly
float Back(float t);    // a little too far, and back
float Bounce(float t);  // as something that falls
}  // namespace Ease

}  // namespace Engine
