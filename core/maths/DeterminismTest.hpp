#pragma once
#include "core/maths/Fix.hpp"

// Computes checksums that show whether two machines simulate levels identically.
namespace Gushmere::DeterminismTest {

inline constexpr float NiceFloat = 11851.528f;
inline constexpr double NiceDouble = 11851.528282775056;

inline Fix64 NiceFix64() {
    const auto raw = [](int64_t value) { return Fix64::FromRaw(value); };
    const Fix64 quotient = raw(5306679558144) / Fix64::Sin(raw(6332499968) / raw(23616049152));
    return quotient * raw(16225431552) / Fix64::Atan2(raw(49323405312), raw(4166110464));
}

}  // namespace Gushmere::DeterminismTest
