#include "core/multiplayer/CharacterRanges.hpp"

#include <algorithm>
#include <array>

namespace Gushmere::Multiplayer::CharacterRanges {
namespace {

constexpr std::array WhiteListedCharacterRanges{
    CharacterRange{0x20, 0x7F},      // Basic Latin
    CharacterRange{0x80, 0xFF},      // Latin-1 Supplement
    CharacterRange{0x100, 0x17F},    // Latin Extended-A
    CharacterRange{0x400, 0x52F},    // Cyrillic and its supplement
    CharacterRange{0x3000, 0x303F},  // CJK symbols and punctuation
    CharacterRange{0x3040, 0x309F},  // Hiragana
    CharacterRange{0x30A0, 0x30FF},  // Katakana
    CharacterRange{0x4E00, 0x9FFF},  // CJK ideographs
};

}  // namespace

bool IsWhiteLitedCharacter(char16_t c) {
    return std::ranges::any_of(WhiteListedCharacterRanges,
                               [c](const CharacterRange& range) { return range.min <= c && c <= range.max; });
}

bool IsWhiteLitedString(std::u16string_view str) { return std::ranges::all_of(str, IsWhiteLitedCharacter); }

}  // namespace Gushmere::Multiplayer::CharacterRanges
