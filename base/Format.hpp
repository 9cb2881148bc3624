#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Formats numbers and time spans for players. The system's locale has no influence.
namespace Base {

// Rounds to this number of decimals. Halves go to the even neighbour: 12.5 gives 12, 13.5 gives 14.
double Round(double value, int decimals = 0);

inline constexpr std::string_view Thousands = "'";  // separates groups of three digits, in all languages

struct NumberForm {
    int Decimals = 0;
    bool DropsZeros = false;  // writes 1.50 as 1.5, and 2.00 as 2
    std::string_view Group = Thousands;
    std::string_view Point = ".";
};
// Formats 1234567.891 as "1'234'568". Rounds the exact binary value.
std::string FormatNumber(double value, const NumberForm& form = {});
// Formats integers of any size without rounding.
std::string FormatNumber(int64_t value, std::string_view group = Thousands);
inline std::string FormatNumber(int value, std::string_view group = Thousands) {
    return FormatNumber(static_cast<int64_t>(value), group);
}

// Formats a time span as "09:05:07". Hours can exceed 99; a negative span counts as zero.
std::string FormatSpan(int64_t seconds);

}  // namespace Base
