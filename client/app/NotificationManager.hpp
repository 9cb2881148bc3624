#pragma once
#include <string>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// Opens the online game to which a notification belongs that the player pressed outside the game. Phones pass on its id
// directly, desktop systems by command-line options: --campaign-to-load ID, --single-game-to-load ID.
class NotificationManager : public Singleton<NotificationManager> {
public:
    NotificationManager();

    std::string CampaignToLoad, SingleGameToLoad;

    // Handles each notification once. The main menu calls it when it opens, and the game when the player returns to it.
    void CheckForPressedNotification();
    void HandleMultiplayerCampaignGameTurnAvailableNotificationPressed(int campaignID);
    void HandleSingleGamNotificationPressed(int gameID);     // shows the result if there is one
    Base::Event<NotificationManager, int> OnlineMenuWanted;  // raised while the main menu is open

private:
    void OpenOnlineMenu();
    Base::Subscription focusGained;
};

}  // namespace Gushmere::Client
