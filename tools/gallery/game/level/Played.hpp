#pragma once
#include <functional>
#include <string>

#include "client/level/LevelScript.hpp"
#include "tools/gallery/Stage.hpp"

namespace Gallery {

inline constexpr int Spring = 2000;  // a tick with rigs and wagons at work

// A level that a sound player has played so far. The province "deepmode" goes down and down.
Engine::Scene& PlayLevel(Stage& stage, const std::string& province = "fertile", int untilTick = Spring,
                         const std::function<void(Gushmere::LevelConfig&)>& change = {});

// Rules under which all that buildings can have is offered.
void WithOffers(Gushmere::LevelConfig& rules);

}  // namespace Gallery
