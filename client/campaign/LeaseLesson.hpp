#pragma once

namespace Gushmere::Client {

inline constexpr int YearsOfLearning = 4;
// Returns whether the player can't return land yet, because the lesson about it is still to come. Until then nobody
// suggests it.
bool IsLeaseReturnLocked();

}  // namespace Gushmere::Client
