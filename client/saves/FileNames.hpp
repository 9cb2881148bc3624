#pragma once
#include <algorithm>
#include <string_view>

namespace Gushmere::Client {

// Returns whether a name from a server is safe as a file name: it only consists of letters, digits, "_" and "-".
inline bool IsValidFileName(std::string_view name, size_t longest) {
    return !name.empty() && name.size() <= longest && std::ranges::all_of(name, [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
               (letter >= '0' && letter <= '9') || letter == '_' || letter == '-';
    });
}

}  // namespace Gushmere::Client
