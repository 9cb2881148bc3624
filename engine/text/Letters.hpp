#pragma once
#include <cstddef>
#include <string_view>

// What letters are, for choosing faces and for ending lines.
namespace Engine {

// Characters that stand in a square each: Chinese, Japanese and Korean ones, and their punctuation.
bool IsChinese(char32_t letter);
// Accents and the like, which belong to the letter before them.
bool JoinsLetterBefore(char32_t letter);
// Quotes, dashes and dots that Chinese and western texts share, in different widths.
bool SitsInBothScripts(char32_t letter);
bool IsQuote(char32_t letter);  // a curly one
bool IsOpeningQuote(char32_t letter);
// Of one among Chinese characters, in their squares: a whole one, but half of one at an end or beside another sign,
// which brings room of its own.
float GetQuoteWidth(std::u32string_view letters, size_t at);
bool IsBlank(char32_t letter);
// Chinese words of one letter, and counting ones of any length, that only make sense with the word behind them.
bool LeansOnNext(char32_t last, size_t lettersInWord);
// Words of one letter that only make sense with the one before them: "on", "in".
bool LeansOnLast(char32_t word);
// Signs after which a reader draws breath.
bool IsPause(char32_t letter);
// Whether a new line may start between these two.
bool MayBreakBetween(char32_t before, char32_t after);
// Whether a line may start with this, even in a word too long for its line.
bool MayStartLine(char32_t letter);

}  // namespace Engine
