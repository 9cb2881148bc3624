#pragma once
#include <string_view>

namespace Gushmere::Multiplayer {

// The characters that user names may contain: Latin, Cyrillic, Chinese and Japanese. Client and server check the same
// ranges, and UserNames.cpp also allows Korean letters and refuses control characters. Names may contain "<" and ">",
// so disable markup when displaying them.
namespace CharacterRanges {

struct CharacterRange {
    int min;  // `min` and `max` are both included
    int max;
};

// The misspelling of IsWhiteLited is required.
bool IsWhiteLitedCharacter(char16_t c);
bool IsWhiteLitedString(std::u16string_view str);

}  // namespace CharacterRanges

}  // namespace Gushmere::Multiplayer
