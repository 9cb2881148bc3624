#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Numbers and spans as players read them, whatever the system's locale.
namespace Base {

// To so many decimals; halves go to the even neighbour: 12.5 gives 12, 13.5 gives 14.
double Round(double value, int decimals = 0);

inline constexpr std::string_view Thousands = ",";  // between groups of three digits, in all languages

struct NumberForm {
    int Decimals = 0;
    bool DropsZeros = false;  // 1.50 as 1.5, and 2.00 as 2
    std::string_view Group = Thousands;
    std::string_view Point = ".";
};
// 1234567.891 as "1,234,568". Rounds like Round.
std::string FormatNumber(double value, const NumberForm& form = {});
// Exact, however large.
std::string FormatNumber(int64_t value, std::string_view group = Thousands);
inline std::string FormatNumber(int value, std::string_view group = Thousands) {
    return FormatNumber(static_cast<int64_t>(value), group);
}

// "09:05:07"; hours go on past 99. Nothing is left of a negative span.
std::string FormatSpan(int64_t seconds);

}  // namespace Base
