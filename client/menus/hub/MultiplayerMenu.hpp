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
#define MULTIPLAYER_MENU_FIELDS(F)                                                              \
    F(Engine::Child<Engine::Label>, username, {})                                               \
    F(Engine::Child<Engine::Label>, friendCode, {})                                             \
    F(Engine::Child<Engine::Toggle>, lobbyTab, {})                                              \
    F(Engine::Child<Engine::Toggle>, friendsTab, {})                                            \
    F(Engine::Child<Engine::Toggle>, profileTab, {})                                            \
    F(Engine::Child<Engine::Toggle>, cosmeticsTab, {})                                          \
    F(Engine::Child<Engine::Toggle>, helpTab, {})                                               \
    F(Engine::Child<Engine::Node>, lobbyNotification, {}) /* a game needs the player */         \
    F(Engine::Child<Engine::Label>, lobbyNotificationCount, {})                                 \
    F(Engine::Child<Engine::Node>, friendsNotification, {}) /* somebody wants to be a friend */ \
    F(Engine::Child<Engine::Label>, friendsNotificationCount, {})                               \
    F(Engine::Child<FrameCosmeticData>, playerPortrait, {})                                     \
    F(Engine::Child<Engine::Button>, exitButton, {})                                            \
    F(Engine::Child<LobbyMenu>, lobbyMenu, {})                                                  \
    F(Engine::Child<FriendsList>, friendsMenu, {})                                              \
    F(Engine::Child<PlayerProfile>, profileMenu, {})                                            \
    F(Engine::Child<CosmeticsMenu>, cosmeticsMenu, {})                                          \
    F(Engine::Child<NewPrivateGameMenu>, customGameMenu, {})                                    \
    F(Engine::Child<MultiplayerHelpMenu>, helpMenu, {})
    GUSHMERE_FIELDS(MULTIPLAYER_MENU_FIELDS)
#undef MULTIPLAYER_MENU_FIELDS

    Base::Event<MultiplayerMenu, int> Closed;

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
    float sinceNews = 0;
    int readyWhenInvited = INT_MAX;  // games that needed the player
};

}  // namespace Gushmere::Client
