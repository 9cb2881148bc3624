#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string_view>

// In all coordinate systems x points to the right and y up; angles are in degrees anticlockwise.
namespace Engine {

// A position or distance in the scene tree, in world units, or in interface units on a canvas.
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
    // Returns the angle to the x axis in degrees, from -180 to 180.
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

// A position in pixels, measured from the window's lower left corner. It has its own type so that it can't be confused
// with Vec2.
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
    // Returns a point of the rectangle: 0,0 is the lower left corner, 1,1 the upper right.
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

// Red, green, blue and alpha from 0 to 1, without premultiplied alpha.
struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    // Parses "#rgb", "#rrggbb" or "#rrggbbaa", with or without "#". Throws std::invalid_argument for other texts.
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

// Converts positions from one coordinate system to another: rotates, scales and moves them.
struct Transform {
    Vec2 X{1, 0}, Y{0, 1}, Origin;

    static Transform Of(Vec2 position, float angle, Vec2 scale);
    Vec2 operator*(Vec2 p) const { return X * p.X + Y * p.Y + Origin; }
    // Combines two transforms: `inner` is applied first.
    Transform operator*(const Transform& inner) const {
        return {X * inner.X.X + Y * inner.X.Y, X * inner.Y.X + Y * inner.Y.Y, *this * inner.Origin};
    }
    // Returns the inverse transform. If the scale is 0, no inverse exists, and the result maps every position to the
    // origin.
    Transform Inverse() const;
    // Returns the bounding rectangle of the transformed rectangle.
    Rect Around(const Rect& rect) const;
    bool operator==(const Transform&) const = default;
};

}  // namespace Engine
