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

// Every change of scene goes through here, with what one scene hands to the next.
class SceneSwitcher : public Singleton<SceneSwitcher>, public SceneNames, public ShownReport {
public:
    Client::HandOver HandOver;  // of what is open, or about to be
    bool HasReplay() const { return HandOver.HasReplay(); }

    // --- What the menu is told
    Client::MenuState MenuState = Client::MenuState::START;
    int SingleGameRecapToDisplay = -1;  // the match whose recap the lobby opens

    ConfigOverrides configOverrides;  // of developers, for the whole run

    // Nothing is handed over but what kind of game comes next. What the report shows stays.
    void Reset(const GameKind& kind = {});

    // --- Changes of scene
    // The usual way: behind the loading screen. Does nothing while that scene is open.
    void LoadSceneWithLoadingScreen(std::string_view name);
    // At once, and nothing else stays open.
    Engine::Scene& LoadScene(std::string_view name);
    void LoadMenu(Client::MenuState menuState);
    void BackToMenu();          // where what is played was chosen
    std::string PreviousScene;  // that the last change closed

    // --- Levels. All but the first two go through the loading screen.
    // The level that is handed over, at once: for the start, tools and tests.
    Engine::Scene& LoadLevel();
    // The same for one of this kind that was left; false if there is none.
    bool ContinueSingleGame(SingleGameSaveType type = {});

    using LevelInput = std::variant<Gushmere::LevelGenInput, Gushmere::DeepModeLevelGenInput>;
    using Upgrades = std::span<const Campaign::CampaignUpgrade>;
    // An upgrade changes the rules of a level; names come with commas between them. Throws for a campaign that there
    // isn't.
    static void ApplyUpgrades(Gushmere::LevelConfig& rules, Upgrades upgrades);
    static void ApplyUpgradesToLevelConfig(Gushmere::LevelConfig& rules, std::string_view upgradeNames,
                                           const std::string& campaignName);

    // Those without arguments are for a level that a promise of the loading screen hands over.
    void LoadLevel(const LevelInput& input, const Gushmere::LevelConfig& rules, Gushmere::TenantLevelInput tenant);
    void LoadSingleGame();
    void LoadSingleGame(const LevelInput& input, Gushmere::LevelConfig rules, Upgrades upgrades,
                        Gushmere::TenantLevelInput tenant);
    void LoadDrillfestLevel();
    void LoadDrillfestLevel(const Gushmere::LevelGenInput& input, Gushmere::LevelConfig rules, Upgrades upgrades);

    // The named upgrades are those of one of its campaigns.
    struct ServerLevel {
        LevelInput Input;
        Gushmere::LevelConfig Rules;
        std::string UpgradeNames = "", CampaignName = "";
        int Dynamites = 0;
        int ReplayVersion = -1;  // by whose rules it was drawn; -1: today's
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
        // Where it leads back to
        std::optional<PreReplayMenuState> Page{};
        std::optional<int> RecapOccasion{};  // in town
    };
    void LoadReplay(Recording recording, const ServerLevel& level);
    void LoadChallengeReplay(const Multiplayer::Models::GetChallengeReplay& replay, const Client::ReplayInfo& info,
                             const std::optional<PreReplayMenuState>& page = {});

    // --- Campaigns
    void BeginCampaign(const Campaign::CampaignPtr& definition, const std::string& tenant, const std::string& saveName,
                       const DrillfestCampaignValues* drillfest = nullptr);
    void ContinueCampaign(const std::string& saveName);  // where it was left: in a level or the town
    void LoadCampaign();                                 // the current one's town
    void LoadTownMultiplayer();                          // throws if no online campaign is open
    void BackToTown();                                   // of the campaign that is open, here or online
    // The guided first land is over: it brings nothing but experience.
    void LeaveFirstLesson();
    void LoadCampaignEstate();
    void LoadCampaignDeepMode();
    void LoadCampaignEstateMultiplayer(const ServerLevel& land, int estateCost);
    void ContinueCampaignMultiplayer();  // what a promise of the loading screen hands over

    // --- After a level
    void FinishLevel(const Level& level);  // its last month is over: opens the report, or goes where that leads
    void LoadExcerpt(bool isTotal);
    void CloseExcerpt();
    void HandleReplayReturn();
    void ReplayReplay();  // the same once more

private:
    void LoadCampaignScene(std::string_view name);
    void CloseScenes();
    void Open(Client::HandOver level);
    void EnterTown(GameType type);
};

}  // namespace Gushmere::Client
