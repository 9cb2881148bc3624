#include "client/devtools/FieldTexts.hpp"
#include "base/ParseNumber.hpp"

#include <fmt/core.h>

#include <algorithm>
#include <cctype>
#include <cmath>

namespace Gushmere::Client {

static std::string_view TrimBlanks(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(blanks);
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

template <class Number>
static bool ReadWholeText(std::string_view text, Number& value) {
    const auto read = Base::ParseNumber<Number>(TrimBlanks(text));
    if (read) value = *read;
    return read.has_value();
}

template <class Fix>
static bool ReadFixText(std::string_view text, double most, Fix& value) {
    double read = 0;
    if (!ReadWholeText(text, read) || !(std::abs(read) < most)) return false;
    value = Fix(read);
    return true;
}

// Returns the shortest decimal number that is stored as the same value, such as 0.02 for 0.01998901.
template <class Fix>
static std::string ToShortText(Fix value) {
    for (int digits = 0; digits < 10; ++digits) {
        const std::string text = fmt::format("{:.{}f}", value.Double(), digits);
        double read = 0;
        if (ReadWholeText(text, read) && Fix(read) == value) return text;
    }
    return value.ToString();
}

std::string ToFieldText(Fix32 value) { return ToShortText(value); }
std::string ToFieldText(Fix64 value) { return ToShortText(value); }
std::string ToFieldText(int32_t value) { return std::to_string(value); }
std::string ToFieldText(uint64_t value) { return std::to_string(value); }
std::string ToFieldText(bool value) { return value ? "True" : "False"; }

bool ReadFieldText(std::string_view text, Fix32& value) { return ReadFixText(text, 32768, value); }
bool ReadFieldText(std::string_view text, Fix64& value) { return ReadFixText(text, 2147483648.0, value); }
bool ReadFieldText(std::string_view text, int32_t& value) { return ReadWholeText(text, value); }
bool ReadFieldText(std::string_view text, uint64_t& value) { return ReadWholeText(text, value); }

bool IsFound(std::string_view name, std::string_view search) {
    if (TrimBlanks(search).empty()) return true;
    const auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    return !std::ranges::search(name, search, isSame).empty();
}

}  // namespace Gushmere::Client
