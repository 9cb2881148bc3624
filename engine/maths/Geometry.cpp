/*
 * Holds the 2D maths that needs trigonometry, parsing or several steps. Vectors are rotated by way
 * of Transform, whose X and Y are the images of the unit axes. The functions depend only on their
 * arguments and keep no state.
 */
#include "engine/maths/Geometry.hpp"

#include <numbers>
#include <stdexcept>
#include <string>

namespace Engine {
namespace {

constexpr float DegreesToRadians = std::numbers::pi_v<float> / 180;

int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

}  // namespace

float Vec2::Angle() const { return std::atan2(Y, X) / DegreesToRadians; }

Vec2 Vec2::Rotated(float degrees) const { return Transform::Of({}, degrees, {1, 1}) * *this; }

Color Color::FromHex(std::string_view text) {
    const std::string given(text);
    if (!text.empty() && text[0] == '#') text.remove_prefix(1);
    // With one digit per channel, `high` and `low` read the same character, so "f80" gives 255,
    // 136 and 0, like "ff8800".
    const size_t digits = text.size() == 3 ? 1 : 2;
    if (text.size() != 3 && text.size() != 6 && text.size() != 8) throw std::invalid_argument("not a colour: " + given);
    float parts[4] = {1, 1, 1, 1};
    for (size_t i = 0; i * digits < text.size(); ++i) {
        const int high = HexDigit(text[i * digits]);
        const int low = HexDigit(text[i * digits + digits - 1]);
        if (high < 0 || low < 0) throw std::invalid_argument("not a colour: " + given);
        parts[i] = static_cast<float>(high * 16 + low) / 255;
    }
    return {parts[0], parts[1], parts[2], parts[3]};
}

Transform Transform::Of(Vec2 position, float angle, Vec2 scale) {
    if (angle == 0) return {{scale.X, 0}, {0, scale.Y}, position};
    const float c = std::cos(angle * DegreesToRadians);
    const float s = std::sin(angle * DegreesToRadians);
    return {{c * scale.X, s * scale.X}, {-s * scale.Y, c * scale.Y}, position};
}

Transform Transform::Inverse() const {
    const float determinant = X.X * Y.Y - X.Y * Y.X;
    if (determinant == 0) return {{0, 0}, {0, 0}, {0, 0}};
    Transform result{{Y.Y / determinant, -X.Y / determinant}, {-Y.X / determinant, X.X / determinant}, {}};
    // The new Origin is still 0 here, so this applies only the inverse rotation and scale. With
    // scale 2 and Origin 6,0 it becomes -3,0, which maps 6,0 back to 0,0.
    result.Origin = -(result * Origin);
    return result;
}

Rect Transform::Around(const Rect& rect) const {
    // A rotated rectangle can have its extremes at any corner: turned by 45 degrees, a square's
    // Min and Max lie above each other.
    const Vec2 corners[] = {*this * rect.Min, *this * Vec2{rect.Max.X, rect.Min.Y}, *this * rect.Max,
                            *this * Vec2{rect.Min.X, rect.Max.Y}};
    Rect result{corners[0], corners[0]};
    for (const Vec2 corner : corners) {
        result.Min = {std::min(result.Min.X, corner.X), std::min(result.Min.Y, corner.Y)};
        result.Max = {std::max(result.Max.X, corner.X), std::max(result.Max.Y, corner.Y)};
    }
    return result;
}

}  // namespace Engine
