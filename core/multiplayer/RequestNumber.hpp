#pragma once

// The header of requests that change something. It contains a unique number and a count of attempts. With these, the
// server recognises a repeated request, performs it only once and returns the same answer.
namespace Gushmere::Multiplayer {

inline constexpr const char* RequestNumber = "Request-Number";

}  // namespace Gushmere::Multiplayer
