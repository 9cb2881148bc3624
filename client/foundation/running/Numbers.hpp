#pragma once
#include <cmath>
#include <concepts>

namespace Gushmere::Client {

// Cut towards zero: 1.29 to one digit is 1.2.
inline double Truncate(double value, int digits) {
    const double factor = std::pow(10, digits);
    return std::trunc(value * factor) / factor;
}

inline bool Approximately(float a, float b, float diff) { return std::abs(b - a) < diff; }

// Round and round: -1 of 5 is 4, 7 is 2.
inline int Wrap(int index, int size) { return (index % size + size) % size; }

// From -180 (excluded for what comes from above) to 180 degrees.
inline float WrapAngle(float angle) {
    angle = std::fmod(angle, 360.f);
    return angle > 180 ? angle - 360 : angle;
}
inline float ClampAngle(float angle, float min, float max) {
    if (angle < -360) angle += 360;
    if (angle > 360) angle -= 360;
    return std::fmin(std::fmax(angle, min), max);
}

// Keeps a value out of the gap around zero: below it lies in [maxNeg, minNeg], otherwise in [minPos, maxPos].
template <std::totally_ordered T>
T ClampExcludeRange(T value, T maxNeg, T minNeg, T zero, T minPos, T maxPos) {
    const T& least = value < zero ? maxNeg : minPos;
    const T& most = value < zero ? minNeg : maxPos;
    return value < least ? least : most < value ? most : value;
}

}  // namespace Gushmere::Client
