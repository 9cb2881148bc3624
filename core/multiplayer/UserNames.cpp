#include "core/multiplayer/UserNames.hpp"

#include <algorithm>

#include "core/multiplayer/CharacterRanges.hpp"

namespace Gushmere::Multiplayer {
namespace {

bool IsControl(char32_t letter) { return letter < 0x20 || (letter >= 0x7F && letter < 0xA0); }
bool IsBlank(char32_t letter) { return letter == ' ' || letter == 0xA0 || letter == 0x3000 || letter == 0xAD; }
bool IsHangul(char32_t letter) { return letter >= 0xAC00 && letter < 0xD7A4; }
// Chinese and Japanese, as CharacterRanges has them, and Korean.
bool IsWide(char32_t letter) { return (letter >= 0x3040 && letter < 0xA000) || IsHangul(letter); }
bool IsDigit(char32_t letter) { return letter >= '0' && letter <= '9'; }

}  // namespace

std::optional<std::u32string> ReadUtf8(std::string_view text) {
    std::u32string letters;
    while (!text.empty()) {
        const auto first = static_cast<uint8_t>(text[0]);
        const size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
        if (length == 0 || length > text.size()) return std::nullopt;
        char32_t letter = length == 1 ? first : first & (0xFF >> (length + 1));
        for (size_t i = 1; i < length; ++i) {
            const auto next = static_cast<uint8_t>(text[i]);
            if (next >> 6 != 2) return std::nullopt;
            letter = letter << 6 | (next & 0x3F);
        }
        constexpr char32_t Least[] = {0, 0, 0x80, 0x800, 0x10000};
        if (letter < Least[length] || letter > 0x10FFFF || (letter >= 0xD800 && letter < 0xE000)) return std::nullopt;
        letters += letter;
        text.remove_prefix(length);
    }
    return letters;
}

std::string FindNameFault(std::string_view name) {
    const auto letters = ReadUtf8(name);
    if (!letters) return "username_invalid_characters";
    const auto wide = static_cast<size_t>(std::ranges::count_if(*letters, IsWide));
    if (letters->size() + wide < ShortestUserName || letters->size() > LongestUserName) return "username_wrong_length";
    const auto isKnown = [](char32_t letter) {
        return letter < 0x10000 && !IsControl(letter) &&
               (IsHangul(letter) || CharacterRanges::IsWhiteLitedCharacter(static_cast<char16_t>(letter)));
    };
    // Nobody could tell " Ada" from "Ada".
    if (!std::ranges::all_of(*letters, isKnown) || IsBlank(letters->front()) || IsBlank(letters->back())) {
        return "username_invalid_characters";
    }
    return std::ranges::all_of(*letters, IsDigit) ? "register_username_only_numbers" : "";
}

}  // namespace Gushmere::Multiplayer
