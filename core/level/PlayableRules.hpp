#pragma once
#include <memory>
#include <stdexcept>
#include <string>

#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenInput.hpp"

namespace Gushmere {

class Level;

// Thrown if no level can be played or displayed with the given rules.
struct UnplayableRules : std::invalid_argument {
    explicit UnplayableRules(const std::string& faults)
        : std::invalid_argument("These rules can't be played by: " + faults), Faults(faults) {}
    std::string Faults;  // describes the errors for the rules' author
};

// Throw UnplayableRules for values that would take too much memory or hold up the game. They are called whenever a
// level is created, with its final rules, whether these come from a server, a file, a recording or a developer.
void RequirePlayable(const LevelConfig& rules);
void RequirePlayable(const LevelGenInput& land);
void RequirePlayable(const LevelConfig& rules, const DeepModeLevelGenInput& land);

// Creates a small level to test rules from an external source. Throws UnplayableRules if that fails, so that faulty
// rules are rejected when they are loaded, not after the player has bought land.
std::unique_ptr<Level> TryRules(const LevelConfig& rules);

}  // namespace Gushmere
