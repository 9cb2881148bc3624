#pragma once
#include <string>

#include "core/maths/GamePosition.hpp"

namespace Gushmere {

// A row-major 2 by 2 matrix. Functions that the game doesn't call are there for tools.
struct TMatrix {
    Fix32 x11 = Fix32::One();
    Fix32 x12;
    Fix32 x21;
    Fix32 x22 = Fix32::One();

    static constexpr TMatrix Identity() { return {}; }
    static TMatrix Rotation(Fix32 radians);  // a positive angle turns the I axis towards the J axis

    friend constexpr GamePosition operator*(const TMatrix& m, GamePosition p) {
        return {m.x11 * p.I + m.x12 * p.J, m.x21 * p.I + m.x22 * p.J};
    }
    friend TMatrix operator*(const TMatrix& a, const TMatrix& b);
    friend TMatrix operator*(Fix32 c, const TMatrix& m);
    friend TMatrix operator+(const TMatrix& a, const TMatrix& b);
    Fix32 Determinant() const { return x11 * x22 - x12 * x21; }
    TMatrix Transpose() const { return {x11, x21, x12, x22}; }
    TMatrix Inverse() const;  // zero for a singular matrix
};

struct Triangle {
    GUSHMERE_MEMBERS((GamePosition, P1), (GamePosition, P2), (GamePosition, P3))

    friend constexpr bool operator==(const Triangle&, const Triangle&) = default;
    GamePosition GetMeanPosition() const;
    Triangle Rotated(Fix32 radians, GamePosition origin) const;
    std::string ToString() const;
};

struct LineSegment {
    GUSHMERE_MEMBERS((GamePosition, begin), (GamePosition, end))
};

// A date in the level's calendar. Month and day start at 1.
struct Date {
    int Month = 0;
    int Day = 0;
    friend constexpr bool operator==(Date, Date) = default;
};

}  // namespace Gushmere
