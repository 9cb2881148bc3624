#pragma once
#include <cstddef>
#include <string_view>

// Functions that classify letters, used to choose font files and line breaks.
namespace Engine {

// Returns true for Chinese, Japanese and Korean characters and their punctuation, which are as wide as high.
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
bool IsBlank(char32_t letter);
// Returns true for Chinese words that belong to the following word: numbers, and some words of one character.
bool BelongsToNextWord(char32_t last, size_t lettersInWord);
// Returns true for Chinese words of one character that belong to the word before them.
bool BelongsToPreviousWord(char32_t word);
// Returns true for punctuation after which a reader pauses.
bool IsPause(char32_t letter);
// Returns true if a line may be broken between these two letters.
bool MayBreakBetween(char32_t before, char32_t after);
// Returns true if a line may start with this letter, even in the middle of a word that is too long for its line.
bool MayStartLine(char32_t letter);

}  // namespace Engine
