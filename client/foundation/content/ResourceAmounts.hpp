#pragma once
#include <algorithm>
#include <cmath>

#include "client/foundation/content/AreaDefinition.hpp"

namespace Gushmere::Client {

constexpr int MostResourceLevel = 4;

// Returns how large an amount is within its range, from 0 to 4. The matching texts are "resource_amount_0" to
// "resource_amount_4".
inline int GetResourceLevel(int amount, const MinMaxIntValue& range) {
    const int span = range.maxValue - range.minValue;
    if (span == 0) return MostResourceLevel;
    const float share = static_cast<float>(amount - range.minValue) / static_cast<float>(span);
    return static_cast<int>(std::lround(std::clamp(share, 0.f, 1.f) * MostResourceLevel));
}

}  // namespace Gushmere::Client
