#pragma once
#include <algorithm>
#include <cctype>
#include <string_view>

namespace Base {

// Returns whether two texts are the same, apart from upper and lower case in ASCII letters.
inline bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b,
                              [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

}  // namespace Base
