#pragma once
#include "core/maths/Fix.hpp"

namespace Gushmere {

// A price times a length, a part of a pipe or a share. Each step is rounded down to 16 fraction bits, as 16.16 numbers
// are, but a price may grow past their 32767: a very long pipe must not earn money.
constexpr Fix64 ScalePrice(Fix64 price, Fix32 factor) {
    return Fix64::FromRaw((price * Fix64(factor)).m_rawValue & ~int64_t{0xFFFF});
}
constexpr Fix64 ScalePrice(Fix32 price, Fix32 factor) { return ScalePrice(Fix64(price), factor); }

}  // namespace Gushmere
