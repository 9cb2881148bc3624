#pragma once
#include <string_view>

namespace Gushmere::Client {

// Switches among the player's preferences, kept as 1 and 0; another number counts as off.
bool SetBool(std::string_view name, bool value);
bool GetBool(std::string_view name, bool defaultValue);

}  // namespace Gushmere::Client
