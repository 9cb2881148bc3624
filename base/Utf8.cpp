#include "base/Utf8.hpp"

#include <cstdint>

namespace Base {
namespace {

constexpr char32_t Broken = 0xFFFFFFFF;

// Removes the next code point from the text and returns it. If its bytes are invalid or incomplete, returns Broken.
char32_t TakeLetter(std::string_view& text) {
    const auto first = static_cast<uint8_t>(text[0]);
    text.remove_prefix(1);
    if (first < 0x80) return first;
    const int more = first >> 5 == 6 ? 1 : first >> 4 == 14 ? 2 : first >> 3 == 30 ? 3 : 0;
    if (more == 0) return Broken;
    char32_t letter = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if (text.empty() || static_cast<uint8_t>(text[0]) >> 6 != 2) return Broken;
        letter = letter << 6 | (static_cast<uint8_t>(text[0]) & 0x3F);
        text.remove_prefix(1);
    }
    constexpr char32_t Least[] = {0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = letter >= 0xD800 && letter < 0xE000;
    return letter < Least[more] || letter > 0x10FFFF || isSurrogate ? Broken : letter;
}

}  // namespace

std::optional<std::u32string> ReadUtf8(std::string_view text) {
    std::u32string letters;
    while (!text.empty()) {
        letters += TakeLetter(text);
        if (letters.back() == Broken) return std::nullopt;
    }
    return letters;
}

std::u32string ToLetters(std::string_view text) {
    std::u32string letters;
    letters.reserve(text.size());
    while (!text.empty()) {
        const char32_t letter = TakeLetter(text);
        letters += letter == Broken ? U'\uFFFD' : letter;
    }
    return letters;
}

void AppendUtf8(std::string& text, char32_t letter) {
    const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (letter < 0x80) return add(letter);
    if (letter < 0x800) {
        add(0xC0 | letter >> 6);
    } else if (letter < 0x10000) {
        add(0xE0 | letter >> 12);
        add(0x80 | (letter >> 6 & 0x3F));
    } else {
        add(0xF0 | letter >> 18);
        add(0x80 | (letter >> 12 & 0x3F));
        add(0x80 | (letter >> 6 & 0x3F));
    }
    add(0x80 | (letter & 0x3F));
}

std::string ToUtf8(std::u32string_view letters) {
    std::string text;
    for (const char32_t letter : letters) AppendUtf8(text, letter);
    return text;
}

}  // namespace Base
