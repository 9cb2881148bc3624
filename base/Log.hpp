#pragma once
#include <spdlog/spdlog.h>

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Base {

// One logger a class, asked for once: `static const auto log = Base::GetLog("Level");`
// Until ConfigureLogging is called, warnings and worse go to standard error.
std::shared_ptr<spdlog::logger> GetLog(std::string_view name);

// Sends every log line, formed as "[Class] Level: message", to one target. Used by tests, too, to count lines.
using LogTarget = std::function<void(spdlog::level::level_enum, std::string_view line)>;
void ConfigureLogging(LogTarget target, spdlog::level::level_enum least = spdlog::level::info);

}  // namespace Base
