#pragma once
#include <cstddef>
#include <string_view>

// Functions that classify letters, used to choose font files and line breaks.
namespace Engine {

// Returns true for Chinese, Japanese and Korean characters and their punctuation, which are as wide as they are high.
bool IsChinese(char32_t letter);
// Returns true for combining characters such as accents, which belong to the letter before them.
bool JoinsLetterBefore(char32_t letter);
// Returns true for quotes, dashes and dots that Chinese and western texts share, but draw in different widths.
bool IsSharedPunctuation(char32_t letter);
bool IsQuote(char32_t letter);  // true for curly quotes
bool IsOpeningQuote(char32_t letter);
// Returns the width in ems of a quote in Chinese text: one em, but half an em at either end of the text or beside other
// punctuation, which has its own space.
float GetQuoteWidth(std::u32string_view letters, size_t at);
// Returns the width in ems of the empty half of full-width punctuation, which isn't counted at the end of a line.
float GetEmptyWidth(char32_t last);
bool IsBlank(char32_t letter);
// Returns true if the last Chinese word of `before` belongs to the word after it, as measure words and conjunctions do.
bool BelongsToNextWord(std::u32string_view before, size_t lettersInWord);
// Returns true if a Chinese word of one character belongs to the word that ends with `before`.
bool BelongsToPreviousWord(char32_t before, char32_t word);
// Returns true for punctuation after which a reader pauses.
bool IsPause(char32_t letter);
// Returns true if the letters before and after `at` are parts of one date, such as "4月|20日", or of a repeated Chinese
// word, such as "一匹|一匹".
bool IsInsideDateOrRepetition(std::u32string_view letters, size_t at);
// Returns true if the letter at `at` is the hyphen before a negative number, as in "-¥50", and not the one in "1-2".
bool IsMinus(std::u32string_view letters, size_t at);
// Returns true if the word at `at` belongs to the number before it, as in "800 |m" and "31 |Dec".
bool BelongsToNumberBefore(std::u32string_view letters, size_t at);
// Returns true if a line may be broken between these two letters.
bool MayBreakBetween(char32_t before, char32_t after);
// Returns true if a line may start with this letter, even in the middle of a word that is too long for its line.
bool MayStartLine(char32_t letter);

}  // namespace Engine
