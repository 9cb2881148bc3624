#pragma once
#include "client/saves/SaveFile.hpp"

namespace Gushmere::Client {

inline constexpr const char* OnlineSave = "MultiplayerCampaignSave";  // in the log

// For all who read a save: the player hears what became of it. Of an online campaign only notes can be lost.
void TellTrouble(SaveTrouble trouble, bool isOnline = false);

// The file holds more than can be read now: nothing is written over it.
inline bool IsToStay(SaveTrouble trouble) {
    return trouble == SaveTrouble::Newer || trouble == SaveTrouble::Unreadable;
}

}  // namespace Gushmere::Client
