#pragma once
#include <string>
#include <string_view>

#include "base/Log.hpp"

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

}  // namespace Gushmere::Client
