#pragma once

// The header of requests that change something. It holds a unique number, followed by a count of attempts, by which the
// server recognises a repeated request, performs it only once and returns the same answer.
namespace Gushmere::Multiplayer {

inline constexpr const char* RequestNumber = "Request-Number";

}  // namespace Gushmere::Multiplayer
