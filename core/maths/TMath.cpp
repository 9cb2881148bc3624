#include "core/maths/TMath.hpp"

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace Gushmere::TMath {

namespace {
template <class Number>
Number Least(std::span<const Number> values, Number start) {
    for (const Number value : values) start = Min(value, start);
    return start;
}
template <class Number>
Number Greatest(std::span<const Number> values, Number start) {
    for (const Number value : values) start = Max(value, start);
    return start;
}
void RequireNotEmpty(size_t count) {
    if (count == 0) throw std::invalid_argument("The mean of an empty list is undefined");
}
}  // namespace

int Min(std::span<const int> values) { return Least(values, std::numeric_limits<int>::max()); }
int Max(std::span<const int> values) { return Greatest(values, std::numeric_limits<int>::min()); }
Fix32 Min(std::span<const Fix32> values) { return Least(values, Fix32::MaxValue()); }
Fix32 Max(std::span<const Fix32> values) { return Greatest(values, Fix32::MinValue()); }
Fix64 Min(std::span<const Fix64> values) { return Least(values, Fix64::MaxValue()); }
Fix64 Max(std::span<const Fix64> values) { return Greatest(values, Fix64::MinValue()); }

float Clamp(float value, float min, float max) { return std::max(min, std::min(value, max)); }

float Floor(float value) { return std::floor(value); }
float Ceil(float value) { return std::ceil(value); }
int FloorInt(float value) { return Raw::FromReal32(std::floor(value)); }
int CeilInt(float value) { return Raw::FromReal32(std::ceil(value)); }

float Mean(std::span<const float> values) {
    RequireNotEmpty(values.size());
    double total = 0;
    for (const float value : values) total += value;
    return static_cast<float>(total / static_cast<double>(values.size()));
}
Fix32 Mean(std::span<const Fix32> values) {
    RequireNotEmpty(values.size());
    return Sum<Fix32>(values) / static_cast<int>(values.size());
}
Fix64 Mean(std::span<const Fix64> values) {
    RequireNotEmpty(values.size());
    return Sum<Fix64>(values) / static_cast<int>(values.size());
}

float DistanceSquared(float x1, float y1, float x2, float y2) { return (x1 - x2) * (x1 - x2) + (y1 - y2) * (y1 - y2); }
float Distance(float x1, float y1, float x2, float y2) { return std::sqrt(DistanceSquared(x1, y1, x2, y2)); }

Fix32 DistanceSquaredF32(Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2) {
    return (x1 - x2) * (x1 - x2) + (y1 - y2) * (y1 - y2);
}
Fix32 DistanceF32(Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2) { return Fix32::Sqrt(DistanceSquaredF32(x1, y1, x2, y2)); }

float PointSegmentNearestDistance(float x0, float y0, float x1, float y1, float x2, float y2) {
    if (x1 == x2 && y1 == y2) return Distance(x0, y0, x1, y1);
    const float dx = x2 - x1;
    const float dy = y2 - y1;
    const float t = Clamp(((x0 - x1) * dx + (y0 - y1) * dy) / (dx * dx + dy * dy), 0.0f, 1.0f);
    return Distance(x0, y0, dx * t + x1, dy * t + y1);
}

Fix32 PointSegmentNearestDistance(Fix32 x0, Fix32 y0, Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2) {
    if (x1 == x2 && y1 == y2) return DistanceF32(x0, y0, x1, y1);
    const Fix32 dx = x2 - x1;
    const Fix32 dy = y2 - y1;
    const Fix64 along = Fix32::Mul64(x0 - x1, dx) + Fix32::Mul64(y0 - y1, dy);
    const Fix64 whole = Fix32::Mul64(dx, dx) + Fix32::Mul64(dy, dy);
    const Fix32 t = Clamp(Fix32(along / whole), Fix32::Zero(), Fix32::One());
    return Distance(x0, y0, x1 + t * dx, y1 + t * dy);
}

Fix32 AngleDifference(Fix32 a1, Fix32 a2) {
    const Fix32 difference = a1 - a2;
    Fix32 turn = Fix32::Abs(difference) % Fix32::Pi2();
    if (turn > Fix32::Pi()) turn = Fix32::Pi2() - turn;
    const bool positive =
        (difference >= 0 && difference <= Fix32::Pi()) || (difference >= -Fix32::Pi2() && difference <= -Fix32::Pi());
    return positive ? turn : -turn;
}

}  // namespace Gushmere::TMath
