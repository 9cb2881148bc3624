#pragma once

#include <string>
#include <string_view>

#include "base/Log.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Writes the game's log: warnings and errors to standard error, everything else to standard output.
//   Base::ConfigureLogging(EngineLogTarget("engine"));
class EngineLogTarget {
public:
    explicit EngineLogTarget(std::string name) : name(std::move(name)) {}
    void operator()(Base::LogLevel level, std::string_view line) const;
    const std::string& GetName() const { return name; }

private:
    std::string name;
};

// Logs when its node is created, shown, started, hidden and destroyed. For other editions.
class EventLogger : public Engine::Component {
public:
    enum class Type { Log, Warning, Error };
    friend Engine::EnumNames NamesOf(Type) { return {"log", "warning", "error"}; }
    GUSHMERE_MEMBERS((Type, logType, Type::Log))

    void Log(const std::string& text) const;
    void Created() override { Log("Created()"); }
    void Enabled() override { Log("Enabled()"); }
    void Start() override { Log("Start()"); }
    void Disabled() override { Log("Disabled()"); }
    void Destroyed() override { Log("Destroyed()"); }
};

}  // namespace Gushmere::Client
