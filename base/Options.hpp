#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Base {

// Removes an option with its value, such as "--seed 7", from a command line, and returns the value. If the option is
// repeated, the last value counts. Throws if an option has no value.
std::optional<std::string> TakeOption(std::vector<std::string>& words, std::string_view option);

}  // namespace Base
