#pragma once
#include "client/screens/recaps/LevelRecap.hpp"

namespace Gushmere::Client {

// Shows the level that a player has told a year of. What he owned and this campaign doesn't know is left out.
void OpenReplay(const Multiplayer::Models::EstateReplay& replay, const LevelRecapRow& row);

}  // namespace Gushmere::Client
