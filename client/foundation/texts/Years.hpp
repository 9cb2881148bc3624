#pragma once
#include <string>

namespace Gushmere::Client {

// Returns the calendar year of a campaign's occasion. Occasion 1 is the year 1901.
constexpr int GetYear(int occasion) { return 1900 + occasion; }
inline std::string FormatYear(int occasion) { return std::to_string(GetYear(occasion)); }

}  // namespace Gushmere::Client
