#pragma once
#include <vector>

#include "client/menus/hub/CampaignSettings.hpp"
#include "client/menus/hub/LobbyGames.hpp"
#include "client/menus/hub/PrivateLevel.hpp"
#include "client/menus/people/FriendsList.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// One level, or a whole campaign, for the player and up to three friends: who, and on what land.
class NewPrivateGameMenu : public Engine::Component {
public:
#define NEW_PRIVATE_GAME_FIELDS(F)                                                 \
    F(Engine::Child<Engine::List>, guests, {})                                     \
    F(Engine::Child<Engine::Toggle>, singleGameTab, {})                            \
    F(Engine::Child<Engine::Toggle>, campaignTab, {})                              \
    F(Engine::Child<Engine::Node>, singleGameSettings, {})                         \
    F(Engine::Child<CampaignSettings>, campaignSettings, {})                       \
    F(Engine::Child<Engine::List>, areas, {})                                      \
    F(Engine::Child<Engine::List>, resources, {})                                  \
    F(Engine::Child<Engine::TextField>, seedInput, {})                             \
    F(Engine::Child<Engine::Button>, randomSeed, {})                               \
    F(Engine::Child<Engine::Node>, singleGameInstructionText, {}) /* seed short */ \
    F(Engine::Child<Engine::Node>, noGuestsText, {})                               \
    F(Engine::Child<Engine::Button>, startButton, {})                              \
    F(Engine::Child<Engine::Node>, settings, {})                                   \
    F(Engine::Child<Engine::Node>, friendsWindow, {})                              \
    F(Engine::Child<FriendsList>, inviteFriends, {})                               \
    F(Engine::Child<Engine::Button>, backToSettings, {})
    GUSHMERE_FIELDS(NEW_PRIVATE_GAME_FIELDS)
#undef NEW_PRIVATE_GAME_FIELDS

    Base::Event<NewPrivateGameMenu, int> Started;  // its invitations are sent

    void Repeat(const LobbyNote::Invite& invite);  // the same game, for other guests
    bool GoBack();  // from choosing a friend; false where there is nothing to go back from

    void Created() override;
    void Enabled() override;

private:
    void DrawSeed();
    void Show();
    void ShowGuests();
    void ShowGuest(Engine::ListRow& row, size_t i);
    void Befriend(Person& guest);
    void ShowResources();
    void Invite();
    void ShowSettings(bool isShown);
    bool IsReady() const;
    void StartLobby();
    Engine::Promise<> Send();

    PrivateLevel level;
    std::vector<Person> invited;
    bool isSending = false;
};

}  // namespace Gushmere::Client
