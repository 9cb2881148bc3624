#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/level/LevelGenInput.hpp"

namespace Gushmere::Client {

// For a level or campaign that nobody chose. The core draws its first well from the seed itself: numbers close together
// make lands that are alike.
uint64_t DrawSeed();

// The provinces with a year of their own; deep mode has "deepmode".
std::vector<std::string> GetProvinces();

// A level such as this land offers; any land if none is named. What it holds follows from the seed.
LevelGenInput MakeLevelInput(uint64_t seed, const std::optional<std::string>& province = {});

// The same for deep mode.
DeepModeLevelGenInput MakeDeepModeInput(uint64_t seed);

// The level that --seed and --province ask for, taken out of the words. Hands it to SceneSwitcher and answers whether
// any was asked for. The province "deepmode" goes down and down.
bool ReadLevelWords(std::vector<std::string>& words, uint64_t usualSeed = DrawSeed());

}  // namespace Gushmere::Client
