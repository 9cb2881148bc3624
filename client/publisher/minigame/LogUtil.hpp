#pragma once
#include <string>
#include <string_view>

#include "base/Log.hpp"

namespace Gushmere::Client::MiniGame {

// Log functions for the mini-game login. Each line begins with a tag.
class LogUtil {
public:
    static void LogDebug(std::string_view tag, const std::string& message) { Base::Log(tag).Info("{}", message); }
    // For other editions.
    static void LogWarning(std::string_view tag, const std::string& message) { Base::Log(tag).Warn("{}", message); }
    static void LogError(std::string_view tag, const std::string& message) { Base::Log(tag).Error("{}", message); }
};

}  // namespace Gushmere::Client::MiniGame
