#pragma once

// The header of a request that changes something: a number of its own, which ends with a count. By it the server knows
// the request again, lets it happen once and answers as before.
namespace Gushmere::Multiplayer {

inline constexpr const char* RequestNumber = "Request-Number";

}  // namespace Gushmere::Multiplayer
