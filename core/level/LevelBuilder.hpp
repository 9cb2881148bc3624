#pragma once
#include "core/level/Level.hpp"

// Places objects in an empty level, for scenes that only display them.
namespace Gushmere::LevelBuilder {

Well& AddWell(Level& level, const LevelGenConfig& genConfig, Fix32 radius, GamePosition position);

}  // namespace Gushmere::LevelBuilder
