#include "base/Log.hpp"

#include <algorithm>
#include <array>
#include <atomic>
#include <cstdio>
#include <mutex>
#include <string>

#include "base/LogScope.hpp"

namespace Base {
namespace {

constexpr std::array<std::string_view, 6> LevelNames{"Trace", "Debug", "Info", "Warn", "Error", "Fatal"};

struct Logging {
    std::recursive_mutex Mutex;  // recursive because a log target may itself write to the log
    LogTarget Target;
    std::atomic<LogLevel> Least = LogLevel::Warn;
};

Logging& All() {
    static Logging logging;
    return logging;
}

// Replaces control characters except line breaks: texts from servers could otherwise control the terminal.
void RemoveControlCodes(std::string& line) {
    for (size_t i = 0; i < line.size(); ++i) {
        const auto letter = static_cast<unsigned char>(line[i]);
        const auto next = i + 1 < line.size() ? static_cast<unsigned char>(line[i + 1]) : '\0';
        const bool isWide = letter == 0xC2 && next >= 0x80 && next < 0xA0;  // U+0080 to U+009F in UTF-8
        if ((letter < ' ' && letter != '\n') || letter == 0x7F) line[i] = '?';
        if (isWide) line[i] = line[i + 1] = '?';
    }
}

}  // namespace

void Log::WriteLine(LogLevel level, fmt::string_view text, fmt::format_args parts) const {
    Logging& all = All();
    if (level < all.Least) return;
    // Some messages already begin with the class's tag, which isn't repeated then.
    const std::string message = fmt::vformat(text, parts), tag = fmt::format("[{}] ", name);
    std::string line = fmt::format("{}{}: {}", message.starts_with(tag) ? "" : tag,
                                   LevelNames.at(static_cast<std::size_t>(level)), message);
    RemoveControlCodes(line);
    const std::lock_guard lock(all.Mutex);
    if (all.Target) {
        all.Target(level, line);
    } else {
        std::fprintf(stderr, "%s\n", line.c_str());
    }
}

OnlyWarnings::OnlyWarnings() : before(All().Least) { All().Least = std::max(before, LogLevel::Warn); }
OnlyWarnings::~OnlyWarnings() { All().Least = before; }

void ConfigureLogging(LogTarget target, LogLevel least) {
    Logging& all = All();
    const std::lock_guard lock(all.Mutex);
    all.Target = std::move(target);
    all.Least = least;
}

}  // namespace Base
