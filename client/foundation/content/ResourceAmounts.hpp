#pragma once
#include <algorithm>
#include <cmath>

#include "client/foundation/content/AreaDefinition.hpp"

namespace Gushmere::Client {

constexpr int MostResourceLevel = 4;

// Returns which text describes an amount within a range: 0 for "resource_amount_0", up to 4.
inline int GetResourceLevel(int amount, const MinMaxIntValue& range) {
    const int span = range.maxValue - range.minValue;
    if (span == 0) return MostResourceLevel;
    const float share = static_cast<float>(amount - range.minValue) / static_cast<float>(span);
    return static_cast<int>(std::lround(std::clamp(share, 0.f, 1.f) * MostResourceLevel));
}

}  // namespace Gushmere::Client
