#include "engine/text/Letters.hpp"

#include <array>
#include <string_view>

namespace Engine {
namespace {

constexpr std::u32string_view Closing = U"、。，．！？：；）］｝〉》」』】〕〗”’％‰℃·…—～／々ー,.!?:;)]}%";
// They end Chinese words, or lean on the word before.
constexpr std::u32string_view Trailing = U"们么吗呢吧的了着子里个";
// They lean on the word after: "one kind", "not good", "every day".
constexpr std::u32string_view Leading = U"第一不最每几两";
constexpr std::u32string_view Opening = U"（［｛〈《「『【〔〖“‘([{¥￥$€£#";

bool Has(std::u32string_view all, char32_t letter) { return all.find(letter) != std::u32string_view::npos; }

}  // namespace

std::u32string ToLetters(std::string_view text) {
    constexpr std::array<char32_t, 4> Least{0, 0x80, 0x800, 0x10000};
    std::u32string letters;
    letters.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i++]);
        const int more = first < 0x80 ? 0 : first >> 5 == 6 ? 1 : first >> 4 == 14 ? 2 : first >> 3 == 30 ? 3 : -1;
        char32_t letter = more <= 0 ? first : first & (0x3f >> more);
        bool fine = more >= 0;
        for (int k = 0; fine && k < more; ++k) {
            fine = i < text.size() && (static_cast<unsigned char>(text[i]) & 0xc0) == 0x80;
            if (fine) letter = letter << 6 | (static_cast<unsigned char>(text[i++]) & 0x3f);
        }
        fine = fine && letter >= Least[static_cast<size_t>(more)] && letter < 0x110000 && letter >> 11 != 0x1b;
        letters.push_back(fine ? letter : U'\uFFFD');
    }
    return letters;
}

bool IsChinese(char32_t letter) {
    return (letter >= 0x1100 && letter < 0x1200) || (letter >= 0x2e80 && letter < 0xa4d0) ||
           (letter >= 0xac00 && letter < 0xd7b0) || (letter >= 0xf900 && letter < 0xfb00) ||
           (letter >= 0xfe30 && letter < 0xfe50) || (letter >= 0xff00 && letter < 0xfff0) ||
           (letter >= 0x20000 && letter < 0x40000);
}

bool JoinsLetterBefore(char32_t letter) {
    return (letter >= 0x300 && letter < 0x370) || (letter >= 0xfe00 && letter < 0xfe10) || letter == 0x200d;
}

bool SitsInBothScripts(char32_t letter) { return Has(U"“”‘’…—·", letter); }

bool IsBlank(char32_t letter) { return letter == ' ' || letter == '\t' || letter == 0x3000 || letter == 0x200b; }

bool MayStartLine(char32_t letter) { return !Has(Closing, letter) && !JoinsLetterBefore(letter); }

bool MayBreakBetween(char32_t before, char32_t after) {
    if (IsBlank(after) || !MayStartLine(after)) return false;
    if (IsBlank(before)) return true;
    if (Has(Opening, before)) return false;
    const bool isDigit = before >= '0' && before <= '9';
    if (IsChinese(after) && (isDigit || Has(Leading, before) || Has(Trailing, after))) return false;
    if (IsChinese(before) || IsChinese(after)) return true;
    if (SitsInBothScripts(before)) return before == U'—';
    return before == '-' && (after < '0' || after > '9');
}

}  // namespace Engine
