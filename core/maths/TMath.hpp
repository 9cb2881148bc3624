#pragma once
#include <span>

#include "core/maths/GamePosition.hpp"

// Small numeric helpers. Similar functions elsewhere may round differently, so never replace one by the other in the
// game's rules: the results of recorded levels would change. Functions that the game doesn't call are there for tools.
namespace Gushmere::TMath {

constexpr float Lerp(float a, float b, float t) { return (b - a) * t + a; }
constexpr Fix32 Lerp(Fix32 a, Fix32 b, Fix32 t) { return a + t * (b - a); }
constexpr Fix64 Lerp(Fix64 a, Fix64 b, Fix64 t) { return a + t * (b - a); }
constexpr GamePosition Lerp(GamePosition a, GamePosition b, Fix32 t) { return GamePosition::Lerp(a, b, t); }

constexpr float Fraction(float x, float a, float b) { return (x - a) / (b - a); }
constexpr Fix32 Fraction(Fix32 x, Fix32 a, Fix32 b) { return (x - a) / (b - a); }
constexpr Fix64 Fraction(Fix64 x, Fix64 a, Fix64 b) { return (x - a) / (b - a); }

constexpr int Min(int a, int b) { return a < b ? a : b; }
constexpr int Max(int a, int b) { return a > b ? a : b; }
constexpr Fix32 Min(Fix32 a, Fix32 b) { return a < b ? a : b; }
constexpr Fix32 Max(Fix32 a, Fix32 b) { return a > b ? a : b; }
constexpr Fix64 Min(Fix64 a, Fix64 b) { return a < b ? a : b; }
constexpr Fix64 Max(Fix64 a, Fix64 b) { return a > b ? a : b; }
int Min(std::span<const int> values);
int Max(std::span<const int> values);
Fix32 Min(std::span<const Fix32> values);
Fix32 Max(std::span<const Fix32> values);
Fix64 Min(std::span<const Fix64> values);
Fix64 Max(std::span<const Fix64> values);

// Returns min if it is greater than max.
constexpr int Clamp(int value, int min, int max) { return Max(min, Min(value, max)); }
float Clamp(float value, float min, float max);
constexpr Fix32 Clamp(Fix32 value, Fix32 min, Fix32 max) { return Max(min, Min(value, max)); }
constexpr Fix64 Clamp(Fix64 value, Fix64 min, Fix64 max) { return Max(min, Min(value, max)); }

float Floor(float value);
float Ceil(float value);
int FloorInt(float value);
int CeilInt(float value);
constexpr int FloorInt(Fix32 value) { return Fix32::FloorToInt(value); }

// Throws for an empty list.
float Mean(std::span<const float> values);
Fix32 Mean(std::span<const Fix32> values);
Fix64 Mean(std::span<const Fix64> values);

float DistanceSquared(float x1, float y1, float x2, float y2);
float Distance(float x1, float y1, float x2, float y2);
Fix32 DistanceSquaredF32(Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2);  // wraps around for distances above about 181
Fix32 DistanceF32(Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2);
constexpr Fix64 DistanceSquared(Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2) {
    return GamePosition::DistanceSquared({x1, y1}, {x2, y2});
}
inline Fix32 Distance(Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2) { return GamePosition::Distance({x1, y1}, {x2, y2}); }
float PointSegmentNearestDistance(float x0, float y0, float x1, float y1, float x2, float y2);
Fix32 PointSegmentNearestDistance(Fix32 x0, Fix32 y0, Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2);

constexpr Fix32 Deg2Rad(Fix32 degrees) { return degrees * Fix32::Pi() / 180; }
constexpr Fix32 Rad2Deg(Fix32 radians) { return radians * 180 / Fix32::Pi(); }
Fix32 AngleDifference(Fix32 a1, Fix32 a2);  // a1 - a2, normalised to [-Pi, Pi]

}  // namespace Gushmere::TMath
