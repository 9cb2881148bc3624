/*
 * Rotations and text output for positions and triangles, with the matrix arithmetic behind them.
 * Both Rotated functions go through TMatrix::Rotation, which therefore sets the direction of
 * turning for all.
 */
#include "core/maths/Shapes.hpp"

namespace Gushmere {

GamePosition GamePosition::Rotated(Fix32 radians) const { return TMatrix::Rotation(radians) * *this; }

std::string GamePosition::ToString() const { return "(" + I.ToString() + ";" + J.ToString() + ")"; }

TMatrix TMatrix::Rotation(Fix32 radians) {
    const Fix32 sin = Fix32::Sin(radians);
    const Fix32 cos = Fix32::Cos(radians);
    return {cos, -sin, sin, cos};
}

// The product applies b first, then a.
TMatrix operator*(const TMatrix& a, const TMatrix& b) {
    return {a.x11 * b.x11 + a.x12 * b.x21, a.x11 * b.x12 + a.x12 * b.x22, a.x21 * b.x11 + a.x22 * b.x21,
            a.x21 * b.x12 + a.x22 * b.x22};
}

TMatrix operator*(Fix32 c, const TMatrix& m) { return {c * m.x11, c * m.x12, c * m.x21, c * m.x22}; }

TMatrix operator+(const TMatrix& a, const TMatrix& b) {
    return {a.x11 + b.x11, a.x12 + b.x12, a.x21 + b.x21, a.x22 + b.x22};
}

// Swaps the diagonal, negates the other two entries and divides by the determinant: {2, 1, 1, 1}
// gives {1, -1, -1, 2}.
TMatrix TMatrix::Inverse() const { return Fix32::One() / Determinant() * TMatrix{x22, -x12, -x21, x11}; }

GamePosition Triangle::GetMeanPosition() const { return (P1 + P2 + P3) / Fix32(3); }

// Turns each corner's offset from origin, then adds origin back. A quarter turn around (1, 1)
// moves (3, 1) to about (1, 3).
Triangle Triangle::Rotated(Fix32 radians, GamePosition origin) const {
    const TMatrix rotation = TMatrix::Rotation(radians);
    const auto turned = [&](GamePosition corner) { return origin + rotation * (corner - origin); };
    return {turned(P1), turned(P2), turned(P3)};
}

std::string Triangle::ToString() const { return "<" + P1.ToString() + "," + P2.ToString() + "," + P3.ToString() + ">"; }

}  // namespace Gushmere
