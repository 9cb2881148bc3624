#pragma once
#include <memory>
#include <stdexcept>
#include <string>

#include "core/level/LevelConfig.hpp"

namespace Gushmere {

class Level;

// Thrown if no level can be played or displayed with the given rules.
struct UnplayableRules : std::invalid_argument {
    explicit UnplayableRules(const std::string& faults)
        : std::invalid_argument("These rules can't be played by: " + faults), Faults(faults) {}
    std::string Faults;  // describes the errors for the rules' author
};

// Checks values that affect views, memory and the duration of a frame. Every level calls this before it is created,
// whether its rules come from a server, a file, a recording or a developer.
void RequirePlayable(const LevelConfig& rules);

// Creates a small level to test rules from an external source. Throws UnplayableRules if that fails, so that faulty
// rules are rejected when they are loaded, not after the player has bought land.
std::unique_ptr<Level> TryRules(const LevelConfig& rules);

}  // namespace Gushmere
