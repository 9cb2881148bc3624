#pragma once
#include <string>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// Opens an online game when the player presses the system's notification about it. Phones pass on the game's id
// directly, desktop systems by command-line options: --campaign-to-load ID, --single-game-to-load ID.
class NotificationManager : public Singleton<NotificationManager> {
public:
    NotificationManager();

    std::string CampaignToLoad, SingleGameToLoad;

    // Handles a notification that was pressed, but only once. Called when the main menu opens and when the player
    // returns to the game.
    void CheckForPressedNotification();
    void HandleMultiplayerCampaignGameTurnAvailableNotificationPressed(int campaignID);
    void HandleSingleGamNotificationPressed(int gameID);  // opens the game's results if they are available
    // Raised if the online menu should open while the main menu is open.
    Base::Event<NotificationManager, int> OnlineMenuWanted;

private:
    void OpenOnlineMenu();
    Base::Subscription focusGained;
};

}  // namespace Gushmere::Client
