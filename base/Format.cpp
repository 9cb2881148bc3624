#include "base/Format.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace Base {
namespace {

// Formats a number with std::to_chars, which ignores the locale. The exact value is rounded, halves to the even digit.
std::string Digits(double magnitude, int decimals) {
    std::array<char, 400> buffer;
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), magnitude, std::chars_format::fixed,
                                   std::clamp(decimals, 0, 20));
    return {buffer.data(), end.ptr};
}

void Group(std::string& digits, size_t whole, std::string_view group) {
    for (size_t at = whole; at > 3; at -= 3) digits.insert(at - 3, group);
}

}  // namespace

double Round(double value, int decimals) {
    const double scale = std::pow(10., decimals), scaled = value * scale;
    const double down = std::floor(scaled), rest = scaled - down;
    const bool up = rest > 0.5 || (rest == 0.5 && std::fmod(down, 2) != 0);
    return std::isfinite(scaled) ? (up ? down + 1 : down) / scale : value;
}

std::string FormatNumber(double value, const NumberForm& form) {
    if (!std::isfinite(value)) return "-";
    std::string digits = Digits(std::abs(value), form.Decimals);
    size_t whole = std::min(digits.find('.'), digits.size());
    if (form.DropsZeros && whole < digits.size()) {
        digits.erase(digits.find_last_not_of('0') + 1);
        if (digits.back() == '.') digits.pop_back();
    }
    const bool negative = value < 0 && digits.find_first_not_of("0.") != std::string::npos;
    if (whole < digits.size()) digits.replace(whole, 1, form.Point);
    Group(digits, whole, form.Group);
    return negative ? "-" + digits : digits;
}

std::string FormatNumber(int64_t value, std::string_view group) {
    const uint64_t magnitude = value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
    std::string digits = std::to_string(magnitude);
    Group(digits, digits.size(), group);
    return value < 0 ? "-" + digits : digits;
}

std::string FormatSpan(int64_t seconds) {
    seconds = std::max<int64_t>(seconds, 0);
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

}  // namespace Base
