#include "server/Names.hpp"

#include <wctype.h>

#include <algorithm>
#include <clocale>

#include "core/multiplayer/CharacterRanges.hpp"
#include "server/store/Database.hpp"

namespace Gushmere::Server {
namespace {

constexpr size_t ShortestName = 3, LongestName = 12;

char32_t ToLower(char32_t letter) {
    static const locale_t anyLanguage = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return anyLanguage ? static_cast<char32_t>(towlower_l(static_cast<wint_t>(letter), anyLanguage)) : letter;
}

bool IsControl(char32_t letter) { return letter < 0x20 || (letter >= 0x7F && letter < 0xA0); }
bool IsBlank(char32_t letter) { return letter == ' ' || letter == 0xA0 || letter == 0x3000 || letter == 0xAD; }
bool IsDigit(char32_t letter) { return letter >= '0' && letter <= '9'; }

void AppendUtf8(std::string& text, char32_t letter) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (letter < 0x80) return add(letter);
    if (letter < 0x800) {
        add(0xC0 | letter >> 6);
    } else {
        if (letter < 0x10000) {
            add(0xE0 | letter >> 12);
        } else {
            add(0xF0 | letter >> 18);
            add(0x80 | (letter >> 12 & 0x3F));
        }
        add(0x80 | (letter >> 6 & 0x3F));
    }
    add(0x80 | (letter & 0x3F));
}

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

std::string NameKey(std::string_view name) {
    const auto letters = ReadUtf8(name);
    if (!letters) throw UnstorableText();
    std::string key;
    for (const char32_t letter : *letters) AppendUtf8(key, ToLower(letter));
    return key;
}

std::string FindNameFault(std::string_view name) {
    const auto letters = ReadUtf8(name);
    if (!letters) return "username_invalid_characters";
    if (letters->size() < ShortestName || letters->size() > LongestName) return "username_wrong_length";
    const auto isKnown = [](char32_t letter) {
        return letter < 0x10000 && !IsControl(letter) &&
               Multiplayer::CharacterRanges::IsWhiteLitedCharacter(static_cast<char16_t>(letter));
    };
    // Nobody could tell " Ada" from "Ada".
    if (!std::ranges::all_of(*letters, isKnown) || IsBlank(letters->front()) || IsBlank(letters->back())) {
        return "username_invalid_characters";
    }
    return std::ranges::all_of(*letters, IsDigit) ? "register_username_only_numbers" : "";
}

}  // namespace Gushmere::Server
