#pragma once
#include <string>
#include <string_view>

namespace Gushmere::Multiplayer {

// In characters. One that stands for a whole word or syllable counts for two where a name is too short.
inline constexpr size_t ShortestUserName = 3, LongestUserName = 12;

// The key of the text that says what is wrong with a name, or empty. Clients ask before they send one, servers again.
std::string FindNameFault(std::string_view name);

}  // namespace Gushmere::Multiplayer
