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
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, guests), (Engine::Child<Engine::Toggle>, singleGameTab),
                     (Engine::Child<Engine::Toggle>, campaignTab), (Engine::Child<Engine::Node>, singleGameSettings),
                     (Engine::Child<CampaignSettings>, campaignSettings), (Engine::Child<Engine::List>, areas),
                     (Engine::Child<Engine::List>, resources), (Engine::Child<Engine::TextField>, seedInput),
                     (Engine::Child<Engine::Button>, randomSeed),
                     (Engine::Child<Engine::Node>, singleGameInstructionText),  // seed short
                     (Engine::Child<Engine::Node>, noGuestsText), (Engine::Child<Engine::Button>, startButton),
                     (Engine::Child<Engine::Node>, settings), (Engine::Child<Engine::Node>, friendsWindow),
                     (Engine::Child<FriendsList>, inviteFriends), (Engine::Child<Engine::Button>, backToSettings))

    Base::Event<NewPrivateGameMenu, int> Started;  // its invitations are sent

    // The same game, with other guests in the place of those who have declined. The rest stay, and needn't answer
    // again.
    void Repeat(const LobbyNote::Invite& invite);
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
    int replacedLobby = 0;
    bool isSending = false;
};

}  // namespace Gushmere::Client
