#pragma once
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "client/app/HandOver.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/ConfigOverrides.hpp"
#include "core/campaign/Campaign.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"

namespace Engine {
class Scene;
}

namespace Gushmere {
class Level;
}

namespace Gushmere::Client {

struct DrillfestCampaignValues;
struct LevelProgressData;

// Changes between scenes and holds the data that one scene passes to the next.
class SceneSwitcher : public Singleton<SceneSwitcher>, public SceneNames, public ShownReport {
public:
    Client::HandOver HandOver;  // for the open scene, or for the one that is being opened
    bool HasReplay() const { return HandOver.HasReplay(); }

    // --- Data for the menu
    Client::MenuState MenuState = Client::MenuState::START;
    int SingleGameRecapToDisplay = -1;  // the match whose results the menu opens

    ConfigOverrides configOverrides;  // set by developers; valid until the game ends

    // Clears all passed data and sets the kind of the next game. Data for the report stays.
    void Reset(const GameKind& kind = {});

    // --- Changes of scene
    // Opens a scene behind the loading screen, which is the usual way. Does nothing if that scene is already open.
    void LoadSceneWithLoadingScreen(std::string_view name);
    // Opens a scene at once and closes all others.
    Engine::Scene& LoadScene(std::string_view name);
    void LoadMenu(Client::MenuState menuState);
    void BackToMenu();          // opens the page from which the current game was chosen
    std::string PreviousScene;  // the scene that the last change closed

    // --- Levels. All functions except the first two use the loading screen.
    // Opens the level in HandOver at once, for the command line, tools and tests.
    Engine::Scene& LoadLevel();
    // Continues an unfinished level of this kind. Returns false if there is none.
    bool ContinueSingleGame(SingleGameSaveType type = {});

    using LevelInput = std::variant<Gushmere::LevelGenInput, Gushmere::DeepModeLevelGenInput>;
    using Upgrades = std::span<const Campaign::CampaignUpgrade>;
    // Applies upgrades to the rules of a level. The names are separated by commas. Throws if the campaign doesn't
    // exist.
    static void ApplyUpgrades(Gushmere::LevelConfig& rules, Upgrades upgrades);
    static void ApplyUpgradesToLevelConfig(Gushmere::LevelConfig& rules, std::string_view upgradeNames,
                                           const std::string& campaignName);

    // The functions without arguments open a level that a promise of the loading screen provides.
    void LoadLevel(const LevelInput& input, const Gushmere::LevelConfig& rules, Gushmere::TenantLevelInput tenant);
    void LoadSingleGame();
    void LoadSingleGame(const LevelInput& input, Gushmere::LevelConfig rules, Upgrades upgrades,
                        Gushmere::TenantLevelInput tenant);
    void LoadDrillfestLevel();
    void LoadDrillfestLevel(const Gushmere::LevelGenInput& input, Gushmere::LevelConfig rules, Upgrades upgrades);

    // A level from a server. Its upgrades are those of the given campaign.
    struct ServerLevel {
        LevelInput Input;
        Gushmere::LevelConfig Rules;
        std::string UpgradeNames = "", CampaignName = "";
        int Dynamites = 0;
        int ReplayVersion = -1;  // the version of the rules; -1: the current one
    };
    void LoadChallenge(const ServerLevel& level, int challengeID);
    void ContinueChallenge(const LevelProgressData& progress, const ServerLevel& level, int challengeID);
    void LoadMultiplayerSingleGame(const ServerLevel& level, const OnlineMatch& match);
    void ContinueMultiplayerSingleGame(const LevelProgressData& progress, const ServerLevel& level,
                                       const OnlineMatch& match);

    // --- Recordings
    struct Recording {
        int ReplayVersion = -1;
        std::vector<LevelCommand> Commands;
        int EstateCost = 0;
        Client::ReplayInfo Info;
        // The menu page to return to.
        std::optional<PreReplayMenuState> Page{};
        std::optional<int> RecapOccasion{};  // the recap to return to in town
    };
    void LoadReplay(Recording recording, const ServerLevel& level);
    void LoadChallengeReplay(const Multiplayer::Models::GetChallengeReplay& replay, const Client::ReplayInfo& info,
                             const std::optional<PreReplayMenuState>& page = {});

    // --- Campaigns
    void BeginCampaign(const Campaign::CampaignPtr& definition, const std::string& tenant, const std::string& saveName,
                       const DrillfestCampaignValues* drillfest = nullptr);
    void ContinueCampaign(const std::string& saveName);  // opens the level or the town in which it was left
    void LoadCampaign();                                 // opens the current campaign's town
    void LoadTownMultiplayer();                          // throws if no online campaign is open
    void BackToTown();                                   // for the open campaign, local or online
    // Ends the guided first land, whose result doesn't count.
    void LeaveFirstLesson();
    void LoadCampaignEstate();
    void LoadCampaignDeepMode();
    void LoadCampaignEstateMultiplayer(const ServerLevel& land, int estateCost);
    void ContinueCampaignMultiplayer();  // opens what a promise of the loading screen provides

    // --- After a level
    // Called when the last month is over; opens the report, or the next scene if there is none.
    void FinishLevel(const Level& level);
    void LoadExcerpt(bool isTotal);
    void CloseExcerpt();
    void HandleReplayReturn();
    void ReplayReplay();  // shows the last recording again

private:
    void LoadCampaignScene(std::string_view name);
    void CloseScenes();
    void Open(Client::HandOver level);
    void EnterTown(GameType type);
};

}  // namespace Gushmere::Client
