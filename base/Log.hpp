#pragma once
#include <fmt/core.h>

#include <functional>
#include <string_view>

namespace Base {

enum class LogLevel { Trace, Debug, Info, Warn, Error, Fatal, Off };

// Logs messages of one class as "[Class] Level: message": `Base::Log("Level").Warn("{} is wet", name);`
// Until ConfigureLogging is called, warnings and errors go to standard error.
class Log {
public:
    constexpr explicit Log(std::string_view name) : name(name) {}

    template <class... Parts>
    void Trace(fmt::format_string<Parts...> text, Parts&&... parts) const {
        WriteLine(LogLevel::Trace, text, fmt::make_format_args(parts...));
    }
    template <class... Parts>
    void Debug(fmt::format_string<Parts...> text, Parts&&... parts) const {
        WriteLine(LogLevel::Debug, text, fmt::make_format_args(parts...));
    }
    template <class... Parts>
    void Info(fmt::format_string<Parts...> text, Parts&&... parts) const {
        WriteLine(LogLevel::Info, text, fmt::make_format_args(parts...));
    }
    template <class... Parts>
    void Warn(fmt::format_string<Parts...> text, Parts&&... parts) const {
        WriteLine(LogLevel::Warn, text, fmt::make_format_args(parts...));
    }
    template <class... Parts>
    void Error(fmt::format_string<Parts...> text, Parts&&... parts) const {
        WriteLine(LogLevel::Error, text, fmt::make_format_args(parts...));
    }
    void WriteLine(LogLevel level, fmt::string_view text, fmt::format_args parts) const;

private:
    std::string_view name;
};

// Sends all log lines of at least this level to `target`, which replaces the previous target.
using LogTarget = std::function<void(LogLevel, std::string_view line)>;
void ConfigureLogging(LogTarget target, LogLevel least = LogLevel::Info);

}  // namespace Base
