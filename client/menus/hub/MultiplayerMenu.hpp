#pragma once
#include <array>
#include <climits>
#include <string>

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

// All that is online, as tabs over a notice board. It is for who is logged in, and closes when he no longer is.
class MultiplayerMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, username), (Engine::Child<Engine::Label>, friendCode),
                     (Engine::Child<Engine::Toggle>, lobbyTab), (Engine::Child<Engine::Toggle>, friendsTab),
                     (Engine::Child<Engine::Toggle>, profileTab), (Engine::Child<Engine::Toggle>, cosmeticsTab),
                     (Engine::Child<Engine::Toggle>, helpTab),
                     (Engine::Child<Engine::Node>, lobbyNotification),  // a game needs the player
                     (Engine::Child<Engine::Label>, lobbyNotificationCount),
                     (Engine::Child<Engine::Node>, friendsNotification),  // somebody wants to be a friend
                     (Engine::Child<Engine::Label>, friendsNotificationCount),
                     (Engine::Child<FrameCosmeticData>, playerPortrait), (Engine::Child<Engine::Button>, exitButton),
                     (Engine::Child<LobbyMenu>, lobbyMenu), (Engine::Child<FriendsList>, friendsMenu),
                     (Engine::Child<PlayerProfile>, profileMenu), (Engine::Child<CosmeticsMenu>, cosmeticsMenu),
                     (Engine::Child<NewPrivateGameMenu>, customGameMenu),
                     (Engine::Child<MultiplayerHelpMenu>, helpMenu))

    Base::Event<MultiplayerMenu, int> Closed;

    bool IsAwaited = false;  // by games: who opens this sees them first, not the help for newcomers

    void Created() override;
    void Enabled() override;
    void Update() override;

private:
    void ListenToTabs();
    void ListenToPages();
    void EndIntro();
    void ReturnFromReplay();
    void ShowPage(Engine::Component& page, Engine::Component* from = nullptr);
    void ShowAFKNotice(const Models::AFKNotice& notice);
    void ShowProfile(int userID, const std::string& name);
    void ShowPlayer();
    void AskForNews();
    void AskForFriendRequests();
    void ShowFriendRequests(size_t count);
    std::array<Engine::Component*, 6> GetPages() const;
    void GoBack();  // to the page that led to this one, else out
    void Exit();

    Engine::Handle<Engine::Component> cameFrom;
    double newsAsked = 0;
    int readyWhenInvited = INT_MAX;  // games that needed the player
};

}  // namespace Gushmere::Client
