#pragma once

// A request that changes something carries a number of its own, which ends with a count: so a server knows it again,
// lets it happen once and answers as before. Servers that do so say it with each answer.
namespace Gushmere::Multiplayer {

inline constexpr const char *RequestNumber = "Request-Number",
                            *KnowsRequestNumbers = "Knows-Request-Numbers";  // headers

}  // namespace Gushmere::Multiplayer
