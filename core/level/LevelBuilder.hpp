#pragma once
#include "core/level/Level.hpp"

// Places things by hand in a level that wasn't generated, as scenes that only show one do.
namespace Gushmere::LevelBuilder {

Well& AddWell(Level& level, const LevelGenConfig& genConfig, Fix32 radius, GamePosition position);

}  // namespace Gushmere::LevelBuilder
