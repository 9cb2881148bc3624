#pragma once
#include "client/screens/recaps/LevelRecap.hpp"

namespace Gushmere::Client {

// Opens the recording of a player's level. Upgrades that the campaign doesn't know are left out.
void OpenReplay(const Multiplayer::Models::EstateReplay& replay, const LevelRecapRow& row);

}  // namespace Gushmere::Client
