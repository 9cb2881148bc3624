#pragma once

namespace Gushmere::Client {

inline constexpr int YearsOfLearning = 4;
// A beginner can't give his land back before he has been taught so: nobody advises it either.
bool KeepsLease();

}  // namespace Gushmere::Client
