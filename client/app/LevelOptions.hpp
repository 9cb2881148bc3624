#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/level/LevelGenInput.hpp"

namespace Gushmere::Client {

// Returns a random seed for a new level or campaign. The core computes the first well directly from the seed, so
// consecutive seeds would result in similar lands.
uint64_t DrawSeed();

// Returns all provinces except "deepmode".
std::vector<std::string> GetProvinces();

// Creates the input for a level in the given province, or in a random one. The seed determines the amounts of oil and
// other resources.
LevelGenInput MakeLevelInput(uint64_t seed, const std::optional<std::string>& province = {});

DeepModeLevelGenInput MakeDeepModeInput(uint64_t seed);

// Reads the options --seed and --province, removes them from `words` and passes the level to SceneSwitcher. Returns
// false if neither option was given. The province "deepmode" selects a deep level.
bool ReadLevelOptions(std::vector<std::string>& words, uint64_t usualSeed = DrawSeed());

// Opens the level that ReadLevelOptions has selected. Continues it if the player has left it unfinished, unless
// `startsNew` is set. Another unfinished level is archived.
void PlayLevel(bool startsNew);

}  // namespace Gushmere::Client
