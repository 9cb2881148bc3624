#pragma once
#include "client/menus/campaigns/CampaignMenu.hpp"
#include "client/menus/challenges/ChallengeMenu.hpp"
#include "client/menus/challenges/WeeklyHighscoreMenu.hpp"
#include "client/menus/drillfest/DrillfestMenu.hpp"
#include "client/menus/hub/MultiplayerMenu.hpp"
#include "client/menus/single/SingleGameMenuConfig.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The main menu, from which all games start and to which levels and towns return. Its sub-menus are children of
// menusRoot. While one is open, the menu's own buttons are hidden.
class MainMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, menu), (Engine::Child<Engine::Node>, menusRoot),
                     (Engine::Child<Engine::Node>, middle),  // the title and the large buttons
                     // Continues the last campaign; hidden if there is no save.
                     (Engine::Child<Engine::Button>, continueCampaign),
                     // firstCampaign starts the first campaign. New players see this button in place of
                     // continueCampaign.
                     (Engine::Child<Engine::Button>, firstCampaign), (Engine::Child<Engine::Button>, newCampaign),
                     (Engine::Child<Engine::Button>, singleGame), (Engine::Child<Engine::Button>, drillfest),
                     (Engine::Child<Engine::Button>, online), (Engine::Child<Engine::Button>, settings),
                     (Engine::Child<Engine::Button>, credits), (Engine::Child<Engine::Button>, account),
                     (Engine::Child<Engine::Button>, rate),
                     (Engine::Child<Engine::Button>, server),  // shows the name of the current server
                     (Engine::Child<Engine::Button>, quit), (Engine::Child<Engine::Button>, mouseSettings),
                     (Engine::Child<CampaignMenu>, campaignMenu), (Engine::Child<ChallengeMenu>, challengePanel),
                     (Engine::Child<WeeklyHighscoreMenu>, leaderboard),
                     (Engine::Child<SingleGameMenuConfig>, singleGameMenu),
                     (Engine::Child<DrillfestMenu>, drillfestMenu), (Engine::Child<MultiplayerMenu>, multiplayerMenu))

    void Created() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;

    bool AllMenusClosed() const;

private:
    void FitMiddle();
    bool IsMenuOpen() const { return FindOpenMenu() != nullptr; }
    const Engine::Node* FindOpenMenu() const;  // returns the open sub-menu, or null
    void ShowWords();
    static std::string DescribeSaves(const CampaignKind& last);
    void ContinueCampaign();
    void OnClickSingleGame();
    void OpenSettings(std::string_view page);
    void OpenExitDialog();

    void OpenMultiplayerMenu();
    void OpenOnline();
    void ShowOnline(bool isShown);
    void RequestNews();
    void ShowNews(int waiting);  // shows how many games are waiting for the player

    double newsRequestedAt = 0;
    int ready = 0;  // the number of games that were waiting for the player at the last update
};

}  // namespace Gushmere::Client
