#pragma once

namespace Gushmere::Client {

inline constexpr int YearsOfLearning = 4;
// Returns whether returning land is still locked, because the tutorial about it hasn't taken place. Until then nobody
// suggests it.
bool IsLeaseReturnLocked();

}  // namespace Gushmere::Client
