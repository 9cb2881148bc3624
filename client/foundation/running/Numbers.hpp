#pragma once
#include <cmath>
#include <concepts>

namespace Gushmere::Client {

// Truncates a number to some digits: 1.29 with one digit becomes 1.2.
inline double Truncate(double value, int digits) {
    const double factor = std::pow(10, digits);
    return std::trunc(value * factor) / factor;
}

inline bool Approximately(float a, float b, float diff) { return std::abs(b - a) < diff; }

// Wraps an index around: with size 5, -1 becomes 4 and 7 becomes 2.
inline int Wrap(int index, int size) { return (index % size + size) % size; }

// Returns the equivalent angle between -180 and 180 degrees.
inline float WrapAngle(float angle) {
    angle = std::fmod(angle, 360.f);
    return angle > 180 ? angle - 360 : angle;
}
inline float ClampAngle(float angle, float min, float max) {
    if (angle < -360) angle += 360;
    if (angle > 360) angle -= 360;
    return std::fmin(std::fmax(angle, min), max);
}

// Moves a value out of the gap around zero: a negative one into [maxNeg, minNeg], others into [minPos, maxPos].
template <std::totally_ordered T>
T ClampExcludeRange(T value, T maxNeg, T minNeg, T zero, T minPos, T maxPos) {
    const T& least = value < zero ? maxNeg : minPos;
    const T& most = value < zero ? minNeg : maxPos;
    return value < least ? least : most < value ? most : value;
}

}  // namespace Gushmere::Client
