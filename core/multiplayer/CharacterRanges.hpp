#pragma once
#include <string_view>

namespace Gushmere::Multiplayer {

// The characters that user names may contain: Latin, Cyrillic, Chinese and Japanese. Client and server check the same
// ranges. These include "<", ">" and some control characters, so show names with markup switched off.
namespace CharacterRanges {

struct CharacterRange {
    int min;  // both ends are included
    int max;
};

bool IsWhiteLitedCharacter(char16_t c);
bool IsWhiteLitedString(std::u16string_view str);

}  // namespace CharacterRanges

}  // namespace Gushmere::Multiplayer
