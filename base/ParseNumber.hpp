#pragma once
#include <charconv>
#include <optional>
#include <string_view>
#include <system_error>

namespace Base {

// Returns the number that the whole text consists of, or nothing. The system's locale has no influence.
template <class T>
std::optional<T> ParseNumber(std::string_view text) {
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}  // namespace Base
