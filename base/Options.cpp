#include "base/Options.hpp"

#include <algorithm>
#include <stdexcept>

namespace Base {

std::optional<std::string> TakeOption(std::vector<std::string>& words, std::string_view option) {
    std::optional<std::string> value;
    for (auto found = words.begin(); (found = std::find(found, words.end(), option)) != words.end();) {
        if (found + 1 == words.end()) throw std::runtime_error(std::string(option) + " needs a value");
        value = found[1];
        found = words.erase(found, found + 2);
    }
    return value;
}

}  // namespace Base
