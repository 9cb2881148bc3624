#pragma once
#include <array>
#include <climits>
#include <string>
#include <vector>

#include "client/menus/hub/LobbyMenu.hpp"
#include "client/menus/hub/MultiplayerHelpMenu.hpp"
#include "client/menus/hub/NewPrivateGameMenu.hpp"
#include "client/menus/people/CosmeticsMenu.hpp"
#include "client/menus/people/FriendsList.hpp"
#include "client/menus/people/PlayerProfile.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// The online menu, with tabs above a notice board. It requires a login and closes after a logout.
class MultiplayerMenu : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, username), (Engine::Child<Engine::Label>, friendCode),
                     (Engine::Child<Engine::Toggle>, lobbyTab), (Engine::Child<Engine::Toggle>, friendsTab),
                     (Engine::Child<Engine::Toggle>, profileTab), (Engine::Child<Engine::Toggle>, cosmeticsTab),
                     (Engine::Child<Engine::Toggle>, helpTab),
                     // lobbyNotification: visible while a game is waiting for the player
                     (Engine::Child<Engine::Node>, lobbyNotification),
                     (Engine::Child<Engine::Label>, lobbyNotificationCount),
                     (Engine::Child<Engine::Node>, friendsNotification),  // visible while there are friend requests
                     (Engine::Child<Engine::Label>, friendsNotificationCount),
                     (Engine::Child<FrameCosmeticData>, playerPortrait), (Engine::Child<Engine::Button>, logOutButton),
                     (Engine::Child<Engine::Button>, exitButton), (Nodes, objectsToDisableForTutorial),
                     (Engine::Child<LobbyMenu>, lobbyMenu), (Engine::Child<FriendsList>, friendsMenu),
                     (Engine::Child<PlayerProfile>, profileMenu), (Engine::Child<CosmeticsMenu>, cosmeticsMenu),
                     (Engine::Child<NewPrivateGameMenu>, customGameMenu),
                     (Engine::Child<MultiplayerHelpMenu>, helpMenu))

    Base::Event<MultiplayerMenu, int> Closed;

    void Created() override;
    void Enabled() override;
    void Update() override;

private:
    void ListenToTabs();
    void ListenToPages();
    void ShowIntro(bool isShown);
    void LogOut();
    void ReturnFromReplay();
    void ShowPage(Engine::Component& page, Engine::Component* from = nullptr);
    void ShowAFKNotice(const Models::AFKNotice& notice);
    void ShowProfile(int userID, const std::string& name);
    void ShowPlayer();
    void RequestNews();
    void LoadFriendRequests();
    void ShowFriendRequests(size_t count);
    std::array<Engine::Component*, 6> GetPages() const;
    void GoBack();  // returns to the previous page, or closes the menu
    void Exit();

    Engine::Handle<Engine::Component> cameFrom;
    double newsRequestedAt = 0;
    int readyWhenInvited = INT_MAX;  // how many games were waiting for the player when the invitations were sent
};

}  // namespace Gushmere::Client
