#pragma once
#include <optional>
#include <string>
#include <string_view>

// Converts between UTF-8, in which all text is kept, and code points.
namespace Base {

// Returns nothing if the text isn't valid UTF-8.
std::optional<std::u32string> ReadUtf8(std::string_view text);
// Converts any text. Each invalid part is replaced by U+FFFD.
std::u32string ToLetters(std::string_view text);

void AppendUtf8(std::string& text, char32_t letter);
std::string ToUtf8(std::u32string_view letters);

}  // namespace Base
