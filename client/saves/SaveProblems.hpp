#pragma once
#include "client/saves/SaveFile.hpp"

namespace Gushmere::Client {

inline constexpr const char* OnlineSave = "MultiplayerCampaignSave";  // in the log

// Tells the player about a problem with a save. For online campaigns only notes can be lost.
void TellTrouble(SaveTrouble trouble, bool isOnline = false);

// Returns whether the file must not be overwritten, because it contains data that can't be read at the moment.
inline bool MustBeKept(SaveTrouble trouble) {
    return trouble == SaveTrouble::Newer || trouble == SaveTrouble::Unreadable;
}

}  // namespace Gushmere::Client
