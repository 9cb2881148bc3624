#pragma once
#include <string>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// A notification about an online game that the player pressed outside the game leads him there. Phones hand over which
// one it was, on a desktop the start's words do: --campaign-to-load ID, --single-game-to-load ID.
class NotificationManager : public Singleton<NotificationManager> {
public:
    NotificationManager();

    std::string CampaignToLoad, SingleGameToLoad;

    // Each counts once. The main menu looks when it opens, and the game when the player comes back to it.
    void CheckForPressedNotification();
    void HandleMultiplayerCampaignGameTurnAvailableNotificationPressed(int campaignID);
    void HandleSingleGamNotificationPressed(int gameID);     // shows the result if it is in
    Base::Event<NotificationManager, int> OnlineMenuWanted;  // while the main menu is open

private:
    void OpenOnlineMenu();
    Base::Subscription focusGained;
};

}  // namespace Gushmere::Client
