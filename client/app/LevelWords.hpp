#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/level/LevelGenInput.hpp"

namespace Gushmere::Client {

// The level that --seed and --province ask for, taken out of the words. What isn't said follows from the seed.
LevelGenInput ReadLevelWords(std::vector<std::string>& words, uint64_t usualSeed);

}  // namespace Gushmere::Client
