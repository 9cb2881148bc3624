#include "engine/text/Letters.hpp"

#include <string_view>

namespace Engine {
namespace {

constexpr std::u32string_view Closing = U"、。，．！？：；）］｝〉》」』】〕〗”’％‰℃·…—～／々ー,.!?:;)]}%";
// These Chinese characters belong to the word before them.
constexpr std::u32string_view Trailing = U"们么吗呢吧的了着子里个";
// These Chinese characters belong to the word after them, as in "one kind", "not good" and "every day".
constexpr std::u32string_view Leading = U"第一不最每几两各";
constexpr std::u32string_view Linking =
    U"我你他她它谁这那就也都才还再又只先刚把被给让用在从往向对和跟比为按到更很太真多会能要想该可别是有没";
constexpr std::u32string_view Following = U"上下中内外过";
constexpr std::u32string_view Counting = U"块根座片张份台辆位口顶件样笔条";
constexpr std::u32string_view Opening = U"（［｛〈《「『【〔〖“‘([{¥￥$€£#";

bool Has(std::u32string_view all, char32_t letter) { return all.find(letter) != std::u32string_view::npos; }

}  // namespace

bool IsChinese(char32_t letter) {
    return (letter >= 0x1100 && letter < 0x1200) || (letter >= 0x2e80 && letter < 0xa4d0) ||
           (letter >= 0xac00 && letter < 0xd7b0) || (letter >= 0xf900 && letter < 0xfb00) ||
           (letter >= 0xfe30 && letter < 0xfe50) || (letter >= 0xff00 && letter < 0xfff0) ||
           (letter >= 0x20000 && letter < 0x40000);
}

bool JoinsLetterBefore(char32_t letter) {
    return (letter >= 0x300 && letter < 0x370) || (letter >= 0xfe00 && letter < 0xfe10) || letter == 0x200d;
}

bool IsSharedPunctuation(char32_t letter) { return Has(U"“”‘’…—·", letter); }

bool IsQuote(char32_t letter) { return Has(U"“”‘’", letter); }

bool IsOpeningQuote(char32_t letter) { return Has(U"“‘", letter); }

float GetQuoteWidth(std::u32string_view letters, size_t at) {
    const size_t outside =
        // For the first letter, at - 1 wraps around to a huge index, which counts as out of range as well.
        IsOpeningQuote(letters[at]) ? at - 1 : at + 1;
    const char32_t beside = outside < letters.size() ? letters[outside] : U' ';
    const bool isSign = (beside >= 0x3000 && beside < 0x3040) || beside >= 0xff00;
    return IsChinese(beside) && !isSign ? 1 : 0.5f;
}

bool IsBlank(char32_t letter) { return letter == ' ' || letter == '\t' || letter == 0x3000 || letter == 0x200b; }

bool BelongsToNextWord(char32_t last, size_t lettersInWord) {
    return (lettersInWord == 1 && Has(Linking, last)) || Has(Counting, last);
}

bool BelongsToPreviousWord(char32_t word) { return Has(Following, word); }

bool IsPause(char32_t letter) { return Has(U"。，；：！？、…—,;:!?.", letter); }

bool MayStartLine(char32_t letter) { return !Has(Closing, letter) && !JoinsLetterBefore(letter); }

bool MayBreakBetween(char32_t before, char32_t after) {
    if (IsBlank(after) || !MayStartLine(after)) return false;
    if (IsBlank(before)) return true;
    if (Has(Opening, before)) return false;
    const bool isDigit = before >= '0' && before <= '9';
    if (Has(Leading, before)) return false;
    if (IsChinese(after) && (isDigit || Has(Trailing, after))) return false;
    if (IsChinese(before) || IsChinese(after)) return true;
    if (IsSharedPunctuation(before)) return before == U'—';
    return before == '-' && (after < '0' || after > '9');
}

}  // namespace Engine
