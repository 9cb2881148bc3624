#pragma once
#include <memory>
#include <stdexcept>
#include <string>

#include "core/level/LevelConfig.hpp"

namespace Gushmere {

class Level;

// Thrown for rules by which nothing can be played or shown.
struct UnplayableRules : std::invalid_argument {
    explicit UnplayableRules(const std::string& faults)
        : std::invalid_argument("These rules can't be played by: " + faults), Faults(faults) {}
    std::string Faults;  // describes the errors for the rules' author
};

// Checks values that affect views, memory and the duration of a frame. Every level calls this before it is created,
// whether its rules come from a server, a file, a recording or a developer.
void RequirePlayable(const LevelConfig& rules);

// Makes a small level by rules that come from elsewhere. Throws UnplayableRules if they make none, so that they are
// refused when they are read and not when the player has bought land.
std::unique_ptr<Level> TryRules(const LevelConfig& rules);

}  // namespace Gushmere
