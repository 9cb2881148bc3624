#pragma once

namespace Gushmere::Client {

inline constexpr int YearsOfLearning = 4;
// Returns whether the player can't return land yet, because the tutorial about it hasn't taken place.
bool IsLeaseReturnLocked();

}  // namespace Gushmere::Client
