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

// Sets up a private game for up to four players: a single level or a campaign, its settings, and the invitations.
class NewPrivateGameMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, guests), (Engine::Child<Engine::Toggle>, singleGameTab),
                     (Engine::Child<Engine::Toggle>, campaignTab), (Engine::Child<Engine::Node>, singleGameSettings),
                     (Engine::Child<CampaignSettings>, campaignSettings), (Engine::Child<Engine::List>, areas),
                     (Engine::Child<Engine::List>, resources), (Engine::Child<Engine::Node>, sliderMaxImage),
                     (Engine::Child<Engine::TextField>, seedInput), (Engine::Child<Engine::Button>, randomSeed),
                     (Engine::Child<Engine::Node>, singleGameInstructionText),  // shown if the seed is too short
                     (Engine::Child<Engine::Node>, noGuestsText), (Engine::Child<Engine::Button>, startButton),
                     (Engine::Child<Engine::Node>, settings), (Engine::Child<Engine::Node>, friendsWindow),
                     (Engine::Child<FriendsList>, inviteFriends), (Engine::Child<Engine::Button>, backToSettings))

    Base::Event<NewPrivateGameMenu, int> Started;  // raised when the invitations have been sent

    // Sets up the same game again, with new guests in place of those who declined. The remaining guests needn't accept
    // again.
    void Repeat(const LobbyNote::Invite& invite);
    bool GoBack();  // closes the list of friends; returns false if it isn't open

    void Created() override;
    void Enabled() override;

private:
    void DrawSeed();
    void Show();
    void ShowGuests();
    void SetHost(Engine::ListRow& row);
    void ShowGuest(Engine::ListRow& row, size_t i);
    void MarkStrangers(const std::vector<Models::Friend>& friends);
    void RequestFriendship(Person& guest);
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
