#pragma once
#include <optional>
#include <string>
#include <string_view>

// All text is UTF-8; here it becomes letters, and letters text.
namespace Base {

// None where it isn't sound.
std::optional<std::u32string> ReadUtf8(std::string_view text);
// For what is shown whatever it is: each broken part becomes U+FFFD.
std::u32string ToLetters(std::string_view text);

void AppendUtf8(std::string& text, char32_t letter);
std::string ToUtf8(std::u32string_view letters);

}  // namespace Base
