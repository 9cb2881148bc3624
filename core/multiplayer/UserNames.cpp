#include "core/multiplayer/UserNames.hpp"

#include <algorithm>

#include "base/Utf8.hpp"
#include "core/multiplayer/CharacterRanges.hpp"

namespace Gushmere::Multiplayer {
namespace {

bool IsControl(char32_t letter) { return letter < 0x20 || (letter >= 0x7F && letter < 0xA0); }
bool IsBlank(char32_t letter) { return letter == ' ' || letter == 0xA0 || letter == 0x3000 || letter == 0xAD; }
bool IsHangul(char32_t letter) { return letter >= 0xAC00 && letter < 0xD7A4; }
// Returns whether a character is Chinese, Japanese or Korean.
bool IsEastAsian(char32_t letter) { return (letter >= 0x3040 && letter < 0xA000) || IsHangul(letter); }
// Returns whether a character is a mark on the letter before it, which may be Cyrillic, Chinese or Japanese.
bool IsMark(char32_t letter) {
    return (letter >= 0x483 && letter < 0x48A) || (letter >= 0x302A && letter < 0x3030) || letter == 0x3099 ||
           letter == 0x309A;
}
bool IsDigit(char32_t letter) { return letter >= '0' && letter <= '9'; }

}  // namespace

std::string FindNameFault(std::string_view name) {
    const auto letters = Base::ReadUtf8(name);
    if (!letters) return "username_invalid_characters";
    const auto wide = static_cast<size_t>(std::ranges::count_if(*letters, IsEastAsian));
    if (letters->size() + wide < ShortestUserName || letters->size() > LongestUserName) return "username_wrong_length";
    const auto isKnown = [](char32_t letter) {
        return letter < 0x10000 && !IsControl(letter) &&
               (IsHangul(letter) || CharacterRanges::IsWhiteLitedCharacter(static_cast<char16_t>(letter)));
    };
    // A name that begins or ends with a space would look the same as the name without the space.
    if (!std::ranges::all_of(*letters, isKnown) || IsBlank(letters->front()) || IsBlank(letters->back())) {
        return "username_invalid_characters";
    }
    // On a Latin letter, a mark would hide a banned word or another player's name.
    constexpr char32_t FirstBeyondLatin = 0x400;
    const auto isDisguise = [](char32_t before, char32_t letter) {
        return before < FirstBeyondLatin && IsMark(letter);
    };
    if (std::ranges::adjacent_find(*letters, isDisguise) != letters->end()) return "username_invalid_characters";
    return std::ranges::all_of(*letters, IsDigit) ? "register_username_only_numbers" : "";
}

}  // namespace Gushmere::Multiplayer
