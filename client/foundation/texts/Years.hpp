#pragma once
#include <string>

namespace Gushmere::Client {

// Converts a campaign's year, counted from 1, to the calendar year. Campaigns begin in 1901.
constexpr int GetYear(int occasion) { return 1900 + occasion; }
inline std::string FormatYear(int occasion) { return std::to_string(GetYear(occasion)); }

}  // namespace Gushmere::Client
