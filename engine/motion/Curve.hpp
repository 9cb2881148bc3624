#pragma once
#include <initializer_list>
#include <vector>

#include "base/Fields.hpp"
#include "engine/maths/Geometry.hpp"

namespace Engine {

struct CurveKey {
    GUSHMERE_MEMBERS((float, Time), (float, Value), (float, In),  // slope of the curve where it arrives
                     (float, Out))                                // and where it leaves
};

// A smooth line through its keys, which lie in order of time. Before the first and after the last it keeps their value.
class Curve {
public:
    GUSHMERE_MEMBERS((std::vector<CurveKey>, Keys))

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
float In(float t);    // begins slowly
float Out(float t);   // ends slowly
float Back(float t);  // a little too far, and back
}  // namespace Ease

}  // namespace Engine
