#pragma once
#include <string>
#include <string_view>

namespace Gushmere::Multiplayer {

// Lengths in characters. For the minimum, a character that stands for a whole word or syllable counts as two.
inline constexpr size_t ShortestUserName = 3, LongestUserName = 12;

// Returns the key of the text that describes what is wrong with a name, or an empty text if the name is valid. Both the
// client and the server call this function.
std::string FindNameFault(std::string_view name);

}  // namespace Gushmere::Multiplayer
