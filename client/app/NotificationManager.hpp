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

    // Handles the notification that the player has pressed, if there is one. Called when the main menu opens and when
    // the player returns to the game.
    void CheckForPressedNotification();
    void HandleMultiplayerCampaignGameTurnAvailableNotificationPressed(int campaignID);
    void HandleSingleGamNotificationPressed(int gameID);  // opens the game's results if they are available
    // Raised to show the online menu if the main menu is already open.
    Base::Event<NotificationManager, int> OnlineMenuWanted;

private:
    void OpenOnlineMenu();
    Base::Subscription focusGained;
};

}  // namespace Gushmere::Client
