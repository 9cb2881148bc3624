#pragma once
#include <string>

namespace Gushmere::Client {

// Of a campaign, whose first occasion is 1901.
constexpr int GetYear(int occasion) { return 1900 + occasion; }
inline std::string FormatYear(int occasion) { return std::to_string(GetYear(occasion)); }

}  // namespace Gushmere::Client
