#pragma once

namespace Gushmere::Client {

inline constexpr int YearsOfLearning = 4;
// Returns whether returning land is still locked, because the tutorial about it hasn't taken place. Until then, the
// game doesn't suggest it.
bool IsLeaseReturnLocked();

}  // namespace Gushmere::Client
