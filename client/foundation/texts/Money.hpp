#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "base/Format.hpp"

// Money, large counts and depths as players read them: "¥1,234", "-¥51", "1,500 m".
namespace Gushmere::Client {

inline constexpr std::string_view CURRENCY_SIGN = "¥";
// Remove it from what a player typed to get plain digits.
inline constexpr std::string_view CURRENCY_THOUSANDS_SEPARATOR = Base::Thousands;

// An amount of money, rounded down: 1234.9 gives ¥1,234, -50.5 gives -¥51. With decimals always two: ¥12.00.
std::string FormatMoney(double value, bool displayDecimals = false);
// A price, rounded up: 12.1 gives ¥13.
std::string FormatPrice(double value);
// The same without the sign of the currency.
std::string FormatAmount(double value);
std::string FormatAmount(int64_t value);
inline std::string FormatAmount(int value) { return FormatAmount(int64_t{value}); }
// Rounded down, digits only: -1234.
std::string FormatDigits(double value);

std::string FormatDepth(double metres);  // "1,500 m"

}  // namespace Gushmere::Client
