#pragma once
#include "client/saves/SavefileHelper.hpp"

// Makes the game skip what it explains before a player's first online game.
inline void SkipOnlineIntroduction() {
    Gushmere::Client::SavefileHelper& saves = *Gushmere::Client::SavefileHelper::Instance();
    saves.Progress().SeenMultiplayerIntro = true;
    saves.TakeWarning("mp");
}
