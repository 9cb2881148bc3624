#pragma once
#include "client/menus/campaigns/CampaignMenu.hpp"
#include "client/menus/challenges/ChallengeMenu.hpp"
#include "client/menus/challenges/WeeklyHighscoreMenu.hpp"
#include "client/menus/drillfest/DrillfestMenu.hpp"
#include "client/menus/hub/MultiplayerMenu.hpp"
#include "client/menus/single/SingleGameMenuConfig.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Where all games begin, and where levels and towns lead back to. Its sub-menus hang below menusRoot, before the same
// land; while one is open, the menu's own buttons are away.
class MainMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, menu), (Engine::Child<Engine::Node>, menusRoot),
                     (Engine::Child<Engine::Button>, continueCampaign),  // without a save:
                     (Engine::Child<Engine::Button>, firstCampaign),     // the same as this, as large as the one above
                     (Engine::Child<Engine::Button>, newCampaign), (Engine::Child<Engine::Button>, singleGame),
                     (Engine::Child<Engine::Button>, drillfest), (Engine::Child<Engine::Button>, online),
                     (Engine::Child<Engine::Button>, language), (Engine::Child<Engine::Button>, settings),
                     (Engine::Child<Engine::Button>, credits), (Engine::Child<Engine::Button>, account),
                     (Engine::Child<Engine::Button>, server),  // which one is asked
                     (Engine::Child<Engine::Button>, quit), (Engine::Child<CampaignMenu>, campaignMenu),
                     (Engine::Child<ChallengeMenu>, challengePanel), (Engine::Child<WeeklyHighscoreMenu>, leaderboard),
                     (Engine::Child<SingleGameMenuConfig>, singleGameMenu),
                     (Engine::Child<DrillfestMenu>, drillfestMenu), (Engine::Child<MultiplayerMenu>, multiplayerMenu))

    void Created() override;
    void Start() override;
    void Update() override;
    void Disabled() override;

    bool AllMenusClosed() const;

private:
    Engine::VoiceId music{};
    bool IsMenuOpen() const;
    void ShowWords();
    static const CampaignKind* FindLastPlayed();  // null without any save
    static std::string DescribeSaves(const CampaignKind& last);
    void ContinueCampaign();
    void OnClickSingleGame();
    void OpenSettings(std::string_view page);
    static void ChangeLanguage();

    void OpenMultiplayerMenu();
    void OpenOnline();
    void ShowOnline(bool isShown);
    void AskForNews();
    void ShowNews();

    LobbyGames games;
    ListedRules rules;
    Models::RoomInvitesResponse invites;
    std::vector<Models::ActiveCampaign> campaigns;
    std::vector<Models::SingleGameInfo> singleGames;
    double newsAsked = 0;
    int ready = 0;  // games that waited for the player when last told
};

}  // namespace Gushmere::Client
