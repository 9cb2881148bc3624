#include "client/foundation/running/Logging.hpp"

#include <cstdio>

#include "base/Log.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(EventLogger);

void EngineLogTarget::operator()(spdlog::level::level_enum level, std::string_view line) const {
    const bool isKnown = level >= spdlog::level::trace && level <= spdlog::level::critical;
    std::FILE* out = isKnown && level >= spdlog::level::warn ? stderr : stdout;
    std::fprintf(out, "%s%.*s\n", isKnown ? "" : "(unknown level) ", static_cast<int>(line.size()), line.data());
    std::fflush(out);
}

void EventLogger::Log(const std::string& text) const {
    const auto level = logType == Type::Error     ? spdlog::level::err
                       : logType == Type::Warning ? spdlog::level::warn
                                                  : spdlog::level::info;
    Base::GetLog("EventLogger")->log(level, "{}: {}", GetNode().GetPath(), text);
}

}  // namespace Gushmere::Client
