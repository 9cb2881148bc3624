#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "base/Format.hpp"

// Formats money, large counts and depths for display: "¥1'234", "-¥51", "1500 m".
namespace Gushmere::Client {

inline constexpr std::string_view CURRENCY_SIGN = "¥";
// The thousands separator. Remove it from the player's input to get plain digits.
inline constexpr std::string_view CURRENCY_THOUSANDS_SEPARATOR = Base::Thousands;

// Formats an amount of money and rounds it down: 1234.9 becomes ¥1'234, and -50.5 becomes -¥51. With decimals there are
// always two: ¥12.00.
std::string FormatMoney(double value, bool displayDecimals = false);
// Formats a price and rounds it up: 12.1 becomes ¥13.
std::string FormatPrice(double value);
// Formats a price like FormatPrice, but without the currency sign.
std::string FormatAmount(double value);
std::string FormatAmount(int64_t value);
inline std::string FormatAmount(int value) { return FormatAmount(int64_t{value}); }
// Rounds an amount down and returns it without separators or currency, such as -1234.
std::string FormatDigits(double value);

std::string FormatDepth(double metres);  // formats a depth, for example "1500 m"

}  // namespace Gushmere::Client
