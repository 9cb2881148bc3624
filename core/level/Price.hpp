#pragma once
#include "core/maths/Fix.hpp"

namespace Gushmere {

// Multiplies a price by a length or a fraction. The result is rounded down to 16 fraction bits like a Fix32, but it may
// exceed 32767; otherwise the price of a very long pipe would overflow and become negative.
constexpr Fix64 ScalePrice(Fix64 price, Fix32 factor) {
    return Fix64::FromRaw((price * Fix64(factor)).m_rawValue & ~int64_t{0xFFFF});
}
constexpr Fix64 ScalePrice(Fix32 price, Fix32 factor) { return ScalePrice(Fix64(price), factor); }

}  // namespace Gushmere
