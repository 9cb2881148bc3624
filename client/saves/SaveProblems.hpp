#pragma once
#include "client/saves/SaveFile.hpp"

namespace Gushmere::Client {

// The name under which the log mentions the saves of online campaigns.
inline constexpr const char* OnlineSave = "MultiplayerCampaignSave";

// Tells the player about a problem with a save. For online campaigns the message only mentions local data, because the
// server stores the campaign itself.
void ShowSaveTrouble(SaveTrouble trouble, bool isOnline = false);

// Returns whether the file must not be overwritten, because it contains data that can't be read at the moment.
inline bool MustBeKept(SaveTrouble trouble) {
    return trouble == SaveTrouble::Newer || trouble == SaveTrouble::Unreadable;
}

}  // namespace Gushmere::Client
