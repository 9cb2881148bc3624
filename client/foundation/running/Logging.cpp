#include "client/foundation/running/Logging.hpp"

#include <cstdio>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(EventLogger);

void EngineLogTarget::operator()(Base::LogLevel level, std::string_view line) const {
    const bool isKnown = level >= Base::LogLevel::Trace && level <= Base::LogLevel::Fatal;
    std::FILE* out = isKnown && level >= Base::LogLevel::Warn ? stderr : stdout;
    std::fprintf(out, "%s%.*s\n", isKnown ? "" : "(unknown level) ", static_cast<int>(line.size()), line.data());
    std::fflush(out);
}

void EventLogger::Log(const std::string& text) const {
    const auto level = logType == Type::Error     ? Base::LogLevel::Error
                       : logType == Type::Warning ? Base::LogLevel::Warn
                                                  : Base::LogLevel::Info;
    const std::string path = GetNode().GetPath();
    Base::Log("EventLogger").WriteLine(level, "{}: {}", fmt::make_format_args(path, text));
}

}  // namespace Gushmere::Client
