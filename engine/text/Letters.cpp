#include "engine/text/Letters.hpp"

#include <algorithm>
#include <string_view>

namespace Engine {
namespace {

constexpr std::u32string_view Closing = U"、。，．！？：；）］｝〉》」』】〕〗”’％‰℃·…—～／々ー,.!?:;)]}%";
// Chinese characters that belong to the word before them. A line shouldn't begin with one of them.
constexpr std::u32string_view Trailing = U"们么吗呢吧的了着子里个";
// These Chinese characters belong to the word after them, as in "one kind", "not good" and "every day".
constexpr std::u32string_view Leading = U"第一不最每几两各";
constexpr std::u32string_view Linking =
    U"我你他她它谁这那就也都才还再又只先刚把被给让用在从往向对和跟或与比为按到更很太真多会能要想该可别是有没好小";
constexpr std::u32string_view Following = U"上下中内外过";
constexpr std::u32string_view Counting = U"块根座片张份台辆位口顶件样笔条匹只种段层把";
// These Chinese words, such as those for "already" and "because", belong to the word after them.
constexpr std::u32string_view LinkingWords[]{U"还有", U"没有", U"还没", U"只有", U"所有", U"可能", U"可以", U"不能",
                                             U"才能", U"就能", U"都有", U"不会", U"就会", U"都会", U"还会", U"已经",
                                             U"正在", U"一直", U"不再", U"又要", U"就要", U"还要", U"都要", U"因为",
                                             U"如果", U"要是", U"不是", U"就是", U"也是", U"都是", U"或者", U"还是",
                                             U"大约", U"至少", U"最多", U"多少", U"怎么", U"这么", U"那么", U"有些"};
// These characters are as wide as others, but their right half is empty.
constexpr std::u32string_view EmptyOnRight = U"、。，．！？：；）］｝〉》」』】〕〗";
// These English words belong to a number before them: units, and the months of dates.
constexpr std::u32string_view AfterNumbers[]{U"m",   U"km",  U"Jan", U"Feb", U"Mar", U"Apr", U"May",
                                             U"Jun", U"Jul", U"Aug", U"Sep", U"Oct", U"Nov", U"Dec"};
constexpr std::u32string_view Opening = U"（［｛〈《「『【〔〖“‘([{¥￥$€£#−";

bool Has(std::u32string_view all, char32_t letter) { return all.find(letter) != std::u32string_view::npos; }
bool IsDigit(char32_t letter) { return letter >= '0' && letter <= '9'; }
bool IsLatin(char32_t letter) { return (letter | 0x20) >= 'a' && (letter | 0x20) <= 'z'; }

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

float GetEmptyWidth(char32_t last) { return Has(EmptyOnRight, last) ? 0.5f : 0; }

bool IsBlank(char32_t letter) { return letter == ' ' || letter == '\t' || letter == 0x3000 || letter == 0x200b; }

bool BelongsToNextWord(std::u32string_view before, size_t lettersInWord) {
    const char32_t last = before.back();
    return (lettersInWord == 1 && Has(Linking, last)) || Has(Counting, last) ||
           std::ranges::any_of(LinkingWords, [&](std::u32string_view word) { return before.ends_with(word); });
}

bool BelongsToPreviousWord(char32_t before, char32_t word) { return Has(Following, word) || Has(U"的个", before); }

bool IsPause(char32_t letter) { return Has(U"　。，；：！？、…—,;:!?.", letter); }

bool MayStartLine(char32_t letter) { return !Has(Closing, letter) && !JoinsLetterBefore(letter); }

bool IsInsideDateOrRepetition(std::u32string_view letters, size_t at) {
    if (at < 2) return false;
    if (IsDigit(letters[at - 2]) && Has(U"年月", letters[at - 1]) && IsDigit(letters[at])) return true;
    return IsChinese(letters[at]) && letters.substr(at - 2, 2) == letters.substr(at, 2);
}

bool IsMinus(std::u32string_view letters, size_t at) {
    if (letters[at] != '-' || at + 1 == letters.size()) return false;
    if (at > 0 && (IsLatin(letters[at - 1]) || IsDigit(letters[at - 1]))) return false;
    return IsDigit(letters[at + 1]) || letters[at + 1] == U'¥';
}

bool BelongsToNumberBefore(std::u32string_view letters, size_t at) {
    if (at < 2 || letters[at - 1] != ' ' || !IsDigit(letters[at - 2])) return false;
    size_t end = at;
    while (end < letters.size() && IsLatin(letters[end])) ++end;
    return std::ranges::find(AfterNumbers, letters.substr(at, end - at)) != std::end(AfterNumbers);
}

bool MayBreakBetween(char32_t before, char32_t after) {
    if (IsBlank(after) || !MayStartLine(after)) return false;
    if (IsBlank(before)) return true;
    if (Has(Opening, before)) return false;
    if (Has(Leading, before)) return false;
    if (IsChinese(after) && (IsDigit(before) || Has(Trailing, after))) return false;
    if (IsChinese(before) || IsChinese(after)) return true;
    if (IsSharedPunctuation(before)) return before == U'—';
    return before == '-' && !IsDigit(after);
}

}  // namespace Engine
