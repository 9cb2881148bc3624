#pragma once
#include <functional>
#include <string>

#include "client/level/LevelScript.hpp"
#include "tools/gallery/Stage.hpp"

namespace Gallery {

inline constexpr int SpringTick = 2000;  // a tick at which rigs and wagons are at work

// Opens a level in which a scripted player has played up to a tick. In the province "deepmode" the player only drills
// downward.
Engine::Scene& PlayLevel(Stage& stage, const std::string& province = "fertile", int untilTick = SpringTick,
                         const std::function<void(Gushmere::LevelConfig&)>& change = {});

// Changes the rules so that all upgrades for buildings are offered.
void EnableOffers(Gushmere::LevelConfig& rules);

}  // namespace Gallery
