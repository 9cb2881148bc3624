#include "client/foundation/running/Logging.hpp"

#include <cstdio>

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

void EngineLogTarget::operator()(Base::LogLevel level, std::string_view line) const {
    const bool isKnown = level >= Base::LogLevel::Trace && level <= Base::LogLevel::Fatal;
    std::FILE* out = isKnown && level >= Base::LogLevel::Warn ? stderr : stdout;
    std::fprintf(out, "%s%.*s\n", isKnown ? "" : "(unknown level) ", static_cast<int>(line.size()), line.data());
    std::fflush(out);
}

// Logs when its node is created, shown, started, hidden and destroyed. For other editions.
class EventLogger : public Engine::Component {
public:
    enum class Type { Log, Warning, Error };
    friend Engine::EnumNames NamesOf(Type) { return {"log", "warning", "error"}; }
    GUSHMERE_MEMBERS((Type, logType, Type::Log))

    void Log(const std::string& text) const {
        const auto level = logType == Type::Error     ? Base::LogLevel::Error
                           : logType == Type::Warning ? Base::LogLevel::Warn
                                                      : Base::LogLevel::Info;
        const std::string path = GetNode().GetPath();
        Base::Log("EventLogger").WriteLine(level, "{}: {}", fmt::make_format_args(path, text));
    }

    void Created() override { Log("Created()"); }
    void Enabled() override { Log("Enabled()"); }
    void Start() override { Log("Start()"); }
    void Disabled() override { Log("Disabled()"); }
    void Destroyed() override { Log("Destroyed()"); }
};
ENGINE_COMPONENT(EventLogger);

}  // namespace Gushmere::Client
