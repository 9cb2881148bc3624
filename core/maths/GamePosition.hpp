/*
 * Fixed-point arithmetic for places, offsets and directions in a level. Positions are passed by
 * value, and the compound operators, Lerp and the distance functions are built from the basic
 * operators, so a change to one of those reaches them too. Squared lengths stay in Fix64; Length
 * takes the root of one, and Normalized and the plain distances go through Length.
 */
#pragma once
#include <string>

#include "core/maths/Fix.hpp"

namespace Gushmere {

// A point or vector of the level. I grows to the right from 0 in the middle, J grows downward from 0 at the surface.
struct GamePosition {
    Fix32 I;
    Fix32 J;

    constexpr GamePosition() = default;
    constexpr GamePosition(Fix32 i, Fix32 j) : I(i), J(j) {}
    constexpr GamePosition(int i, int j) : I(i), J(j) {}
    static constexpr GamePosition Zero() { return {}; }
    static constexpr GamePosition One() { return {1, 1}; }

    friend constexpr bool operator==(GamePosition, GamePosition) = default;
    friend constexpr GamePosition operator+(GamePosition p, GamePosition q) { return {p.I + q.I, p.J + q.J}; }
    friend constexpr GamePosition operator-(GamePosition p, GamePosition q) { return {p.I - q.I, p.J - q.J}; }
    friend constexpr GamePosition operator*(GamePosition p, Fix32 f) { return {p.I * f, p.J * f}; }
    friend constexpr GamePosition operator*(Fix32 f, GamePosition p) { return p * f; }
    friend constexpr GamePosition operator/(GamePosition p, Fix32 f) { return {p.I / f, p.J / f}; }
    constexpr GamePosition& operator+=(GamePosition q) { return *this = *this + q; }
    constexpr GamePosition& operator-=(GamePosition q) { return *this = *this - q; }

    constexpr Fix64 LengthSquared() const { return Dot64(*this, *this); }  // exact, without rounding
    Fix32 Length() const { return Fix64::Sqrt32(LengthSquared()); }
    // The zero vector comes back unchanged, because dividing by its length would divide by zero.
    // (3, 4) has length 5 and becomes about (0.6, 0.8).
    GamePosition Normalized() const {
        const Fix32 length = Length();
        return length == Fix32::Zero() ? *this : *this / length;
    }
    // Needs no root, so it suits comparisons with a squared radius.
    constexpr Fix64 DistanceToSquared(GamePosition q) const { return (*this - q).LengthSquared(); }
    Fix32 DistanceTo(GamePosition q) const { return (*this - q).Length(); }
    static constexpr Fix64 DistanceSquared(GamePosition p, GamePosition q) { return p.DistanceToSquared(q); }
    static Fix32 Distance(GamePosition p, GamePosition q) { return p.DistanceTo(q); }
    // The angle of the vector from q to this position.
    Fix32 DirectionTo(GamePosition q) const { return Fix32::Atan2(J - q.J, I - q.I); }
    GamePosition Rotated(Fix32 radians) const;

    static constexpr Fix32 Dot(GamePosition a, GamePosition b) { return a.I * b.I + a.J * b.J; }
    // Adds Fix64 products, whereas Dot multiplies in Fix32. LengthSquared relies on this for its
    // exactness.
    static constexpr Fix64 Dot64(GamePosition a, GamePosition b) {
        return Fix32::Mul64(a.I, b.I) + Fix32::Mul64(a.J, b.J);
    }
    // t isn't limited: 0 gives p, 1 gives q, and values outside that range continue the line
    // beyond them. From (2, 4) to (6, 8), t = 1/2 gives (4, 6).
    static constexpr GamePosition Lerp(GamePosition p, GamePosition q, Fix32 t) { return p + t * (q - p); }

    std::string ToString() const;
    GUSHMERE_SHOW(I, J)
};

}  // namespace Gushmere
