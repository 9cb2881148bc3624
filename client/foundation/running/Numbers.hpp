#pragma once
#include <cmath>
#include <concepts>
#include <stdexcept>
#include <string>
#include <typeinfo>

#include "engine/maths/Random.hpp"

// Small calculations. For other editions.
namespace Gushmere::Client {

// Truncates a number to some digits: 1.29 with one digit becomes 1.2.
inline double Truncate(double value, int digits) {
    const double factor = std::pow(10, digits);
    return std::trunc(value * factor) / factor;
}

inline bool Approximately(float a, float b, float diff) { return std::abs(b - a) < diff; }

// Wraps an index around: with size 5, -1 becomes 4 and 7 becomes 2.
inline int Wrap(int index, int size) { return (index % size + size) % size; }

// Returns the enumeration's next value, and the first one after the last. The enumeration needs a function NamesOf.
template <class T>
T Next(T value) {
    if constexpr (std::is_enum_v<T>) {
        return static_cast<T>(Wrap(static_cast<int>(value) + 1, static_cast<int>(NamesOf(value).size())));
    } else {
        throw std::invalid_argument(std::string("Argument ") + typeid(T).name() + " is not an Enum");
    }
}

// Returns a random number from `least` to below `end`, but never `excluded`, which must be in that range.
inline int RandomExcluding(Engine::Random& random, int least, int end, int excluded) {
    const int number = random.Range(least, end - 1);
    return number < excluded ? number : number + 1;
}

// Returns the equivalent angle between -360 and 180 degrees. Angles below -180 must stay as they are.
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
