#pragma once
#include <string_view>

namespace Gushmere::Multiplayer {

// What a user's name may be written with: Latin, Cyrillic, Chinese and Japanese. The server tests the same ranges.
// They include "<" and ">" and some control characters: show names with markup switched off.
namespace CharacterRanges {

struct CharacterRange {
    int min;  // both ends included
    int max;
};

bool IsWhiteLitedCharacter(char16_t c);
bool IsWhiteLitedString(std::u16string_view str);

}  // namespace CharacterRanges

}  // namespace Gushmere::Multiplayer
