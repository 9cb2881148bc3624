#include "core/multiplayer/Endpoints.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace Gushmere::Multiplayer {

std::string EscapeForUrl(std::string_view text) {
    std::string escaped;
    for (const char letter : text) {
        const bool isPlain = (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
                             (letter >= 'a' && letter <= 'z') ||
                             std::string_view("-_.~").find(letter) != std::string_view::npos;
        escaped += isPlain ? std::string(1, letter) : fmt::format("%{:02X}", static_cast<uint8_t>(letter));
    }
    return escaped;
}

std::string UnescapeFromUrl(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        uint8_t code = 0;
        const char* digits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
            plain += static_cast<char>(code);
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

std::string EndpointAddress(std::string_view path, const Parameters& parameters) {
    Parameters left = parameters;
    std::string address;
    path = path.substr(0, path.find('?'));
    while (!path.empty()) {
        const size_t open = path.find('{');
        address += path.substr(0, open);
        if (open == std::string_view::npos) break;
        const size_t close = path.find('}', open);
        const std::string_view name = path.substr(open + 1, close - open - 1);
        const auto given = std::ranges::find(left, name, &Parameters::value_type::first);
        if (given == left.end()) throw std::invalid_argument("the address lacks the parameter " + std::string(name));
        address += EscapeForUrl(given->second);
        left.erase(given);
        path.remove_prefix(close + 1);
    }
    char mark = '?';
    for (const auto& [name, value] : left) {
        address += std::exchange(mark, '&') + EscapeForUrl(name) + "=" + EscapeForUrl(value);
    }
    return address;
}

}  // namespace Gushmere::Multiplayer
