#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string_view>

// x to the right, y up, angles in degrees anticlockwise: everywhere.
namespace Engine {

// A place or a distance in the tree: world units, or interface units on a canvas.
struct Vec2 {
    float X = 0, Y = 0;

    Vec2 operator+(Vec2 o) const { return {X + o.X, Y + o.Y}; }
    Vec2 operator-(Vec2 o) const { return {X - o.X, Y - o.Y}; }
    Vec2 operator-() const { return {-X, -Y}; }
    Vec2 operator*(float f) const { return {X * f, Y * f}; }
    Vec2 operator*(Vec2 o) const { return {X * o.X, Y * o.Y}; }
    Vec2 operator/(float f) const { return {X / f, Y / f}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    Vec2& operator*=(float f) { return *this = *this * f; }
    bool operator==(const Vec2&) const = default;

    float Length() const { return std::hypot(X, Y); }
    // Degrees anticlockwise from the x axis, -180 to 180.
    float Angle() const;
    Vec2 Normalized() const {
        const float length = Length();
        return length > 0 ? *this / length : Vec2{};
    }
    Vec2 Rotated(float degrees) const;
};

inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
inline float Dot(Vec2 a, Vec2 b) { return a.X * b.X + a.Y * b.Y; }
inline float Lerp(float a, float b, float t) { return a + (b - a) * t; }
inline Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }

// Pixels of the window, from its lower left. A type of its own, so that it can't be taken for a tree position.
struct PixelPoint {
    float X = 0, Y = 0;
    PixelPoint operator+(PixelPoint o) const { return {X + o.X, Y + o.Y}; }
    PixelPoint operator-(PixelPoint o) const { return {X - o.X, Y - o.Y}; }
    bool operator==(const PixelPoint&) const = default;
    float Length() const { return std::hypot(X, Y); }
};

struct Rect {
    Vec2 Min, Max;

    static Rect At(Vec2 min, Vec2 size) { return {min, min + size}; }
    static Rect Around(Vec2 centre, Vec2 size) { return {centre - size / 2, centre + size / 2}; }

    Vec2 Size() const { return Max - Min; }
    float Width() const { return Max.X - Min.X; }
    float Height() const { return Max.Y - Min.Y; }
    Vec2 Centre() const { return (Min + Max) / 2; }
    // 0,0 is the lower left corner, 1,1 the upper right.
    Vec2 At(Vec2 fraction) const { return Min + Size() * fraction; }
    bool IsEmpty() const { return Max.X <= Min.X || Max.Y <= Min.Y; }
    bool Contains(Vec2 p) const { return p.X >= Min.X && p.X <= Max.X && p.Y >= Min.Y && p.Y <= Max.Y; }
    bool Overlaps(const Rect& o) const {
        return Min.X < o.Max.X && o.Min.X < Max.X && Min.Y < o.Max.Y && o.Min.Y < Max.Y;
    }
    Rect Grown(float margin) const { return {Min - Vec2{margin, margin}, Max + Vec2{margin, margin}}; }
    Rect Intersection(const Rect& o) const {
        return {{std::max(Min.X, o.Min.X), std::max(Min.Y, o.Min.Y)},
                {std::min(Max.X, o.Max.X), std::min(Max.Y, o.Max.Y)}};
    }
    bool operator==(const Rect&) const = default;
};

// Red, green, blue and opacity, 0 to 1. Not premultiplied: the renderer does that.
struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    // "#rgb", "#rrggbb" or "#rrggbbaa", with or without "#"; throws std::invalid_argument on anything else.
    static Color FromHex(std::string_view text);
    Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    Color operator*(const Color& o) const { return {R * o.R, G * o.G, B * o.B, A * o.A}; }
    bool operator==(const Color&) const = default;
};
inline Color Lerp(const Color& a, const Color& b, float t) {
    return {Lerp(a.R, b.R, t), Lerp(a.G, b.G, t), Lerp(a.B, b.B, t), Lerp(a.A, b.A, t)};
}

namespace Colors {
inline constexpr Color White{1, 1, 1, 1}, Black{0, 0, 0, 1}, Clear{0, 0, 0, 0};
}

// Where a node's own space lies in another one: turned, scaled and moved.
struct Transform {
    Vec2 X{1, 0}, Y{0, 1}, Origin;

    static Transform Of(Vec2 position, float angle, Vec2 scale);
    Vec2 operator*(Vec2 p) const { return X * p.X + Y * p.Y + Origin; }
    // The inner transform first, then this one.
    Transform operator*(const Transform& inner) const {
        return {X * inner.X.X + Y * inner.X.Y, X * inner.Y.X + Y * inner.Y.Y, *this * inner.Origin};
    }
    // A flattened space (scale 0) has no inverse: everything then maps to its origin.
    Transform Inverse() const;
    // The smallest upright rectangle around the transformed one.
    Rect Around(const Rect& rect) const;
    bool operator==(const Transform&) const = default;
};

}  // namespace Engine
