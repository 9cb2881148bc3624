#pragma once
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "client/app/HandOver.hpp"
#include "client/foundation/content/ConfigOverrides.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/campaign/Campaign.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/audio/Audio.hpp"

namespace Engine {
class Scene;
}

namespace Gushmere::Client {

struct DrillfestCampaignValues;
struct LevelProgressData;

// Changes between scenes and holds the data that one scene passes to the next.
class SceneSwitcher : public Singleton<SceneSwitcher>, public SceneNames, public ShownReport {
public:
    Client::HandOver HandOver;  // the data of the current scene, or of the one that is being opened
    bool HasReplay() const { return HandOver.HasReplay(); }

    // --- Data for the menu
    Client::MenuState MenuState = Client::MenuState::START;
    int SingleGameRecapToDisplay = -1;  // the id of the match whose results the menu opens; -1 for none
    bool OpensDrillfest = false;        // whether the player comes from a Drillfest challenge, whose list then opens

    // Whether levels show this name over a recording, for films of several players.
    bool ReplayReel = false;
    std::string ReplayReelUserName;

    ConfigOverrides configOverrides;  // a developer's changes to the rules; not stored

    // Clears the data that was passed to the current scene, and sets the kind of the next game. Only resets HandOver;
    // all other members keep their values.
    void Reset(const GameKind& kind = {});

    // --- Changes of scene. The menu and the start screen end the current game.
    // Opens a scene behind the loading screen. This is the usual way to change scenes. Does nothing if that scene is
    // already open.
    void LoadSceneWithLoadingScreen(std::string_view name);
    // Opens a scene at once and closes all others.
    Engine::Scene& LoadScene(std::string_view name);
    void LoadStartupScreen(bool showStartupSequence);  // with or without the opening titles
    bool ShowStartupSequence = true;
    void LoadMenu(Client::MenuState menuState);
    void BackToMenu() { LoadMenu(HandOver.Kind.GetMenu()); }  // opens the page from which the current game was chosen
    void PlayMenuMusic();       // plays the same tune in the start screen and in the menu, until a game begins
    std::string PreviousScene;  // the name of the scene that was open before the current one
    bool CanLoadScene = true;   // while this is false, the loading screen doesn't load the next scene

    // --- Levels. All functions except the first two use the loading screen.
    // Opens the level in HandOver at once, for the command line, tools and tests.
    Engine::Scene& LoadLevel();
    // Continues an unfinished level of this kind. Returns false if there is none.
    bool ContinueSingleGame(const GameKind& kind = {GameType::SingleGame});

    using LevelInput = std::variant<Gushmere::LevelGenInput, Gushmere::DeepModeLevelGenInput>;
    using Upgrades = std::span<const Campaign::CampaignUpgrade>;
    // Applies upgrades to the rules of a level. The names are separated by commas. Throws if the campaign doesn't
    // exist.
    static void ApplyUpgrades(Gushmere::LevelConfig& rules, Upgrades upgrades);
    static void ApplyUpgradesToLevelConfig(Gushmere::LevelConfig& rules, std::string_view upgradeNames,
                                           const std::string& campaignName);

    // Opens a level. The functions without arguments show the loading screen until the level's data has arrived.
    void LoadLevel(const LevelInput& input, const Gushmere::LevelConfig& rules, Gushmere::TenantLevelInput tenant);
    void LoadSingleGame();
    void LoadSingleGame(const LevelInput& input, Gushmere::LevelConfig rules, Upgrades upgrades,
                        Gushmere::TenantLevelInput tenant);
    void LoadDrillfestLevel();
    void LoadDrillfestLevel(const Gushmere::LevelGenInput& input, Gushmere::LevelConfig rules, Upgrades upgrades);

    // A level from a server. UpgradeNames refers to upgrades of the campaign CampaignName.
    struct ServerLevel {
        LevelInput Input;
        Gushmere::LevelConfig Rules;
        std::string UpgradeNames = "", CampaignName = "";
        int Dynamites = 0;
        int ReplayVersion = -1;  // the version of the rules; -1: the current one
    };
    static ServerLevel ReadLevel(const Multiplayer::Models::GetChallengeLevelInput& level);
    void LoadChallenge(const ServerLevel& level, int challengeID);
    void ContinueChallenge(const LevelProgressData& progress, const ServerLevel& level, int challengeID);
    void LoadMultiplayerSingleGame(const ServerLevel& level, const OnlineMatch& match);
    void ContinueMultiplayerSingleGame(const LevelProgressData& progress, const ServerLevel& level,
                                       const OnlineMatch& match);

    // --- Recordings
    // Stores a level's commands for the next call of ReplayReplay. For other editions.
    void StoreReplay(const Gushmere::LevelGenInput& input, const Gushmere::LevelConfig& rules,
                     std::vector<LevelCommand> commands, int estateCost);
    struct Recording {
        int ReplayVersion = -1;
        std::vector<LevelCommand> Commands;
        int EstateCost = 0;
        Client::ReplayInfo Info;
        // The menu page to open after the recording.
        std::optional<PreReplayMenuState> Page{};
        std::optional<int> RecapOccasion{};  // the year whose recap opens in town after the recording
    };
    void LoadReplay(Recording recording, const ServerLevel& level);
    void LoadChallengeReplay(const Multiplayer::Models::GetChallengeReplay& replay, const Client::ReplayInfo& info,
                             const std::optional<PreReplayMenuState>& page = {});

    // --- Campaigns
    void BeginCampaign(const Campaign::CampaignPtr& definition, const std::string& tenant, const std::string& saveName,
                       const DrillfestCampaignValues* drillfest = nullptr);
    // Opens the campaign where the player left it: in a level or in town.
    void ContinueCampaign(const std::string& saveName);
    void LoadCampaign();         // opens the town of the current single-player campaign
    void LoadTownMultiplayer();  // opens an online campaign's town; throws if none is open
    void BackToTown();           // opens the town of the current campaign, local or online
    // Leaves the guided first land, whose result doesn't count.
    void LeaveFirstLesson();
    void LoadCampaignEstate();
    void LoadCampaignDeepMode();
    void LoadCampaignEstateMultiplayer(const ServerLevel& land, int estateCost);
    void ContinueCampaignMultiplayer();  // opens the online campaign that the loading screen is waiting for

    // --- After a level
    // Opens the report, or the next scene if there is no report. Called when the last month is over.
    void FinishLevel(const Level& level);
    void LoadExcerpt(bool isTotal);
    void CloseExcerpt();
    void HandleReplayReturn();
    void ReplayReplay() { LoadSceneWithLoadingScreen(LevelSceneName); }  // shows the last recording again

private:
    void CloseScenes(std::string_view next);
    void Open(Client::HandOver level);
    void EnterTown(GameType type);

    Engine::VoiceId menuMusic = 0;
};

}  // namespace Gushmere::Client
