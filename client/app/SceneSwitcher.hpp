#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/app/MenuState.hpp"
#include "client/app/ReplayInfo.hpp"
#include "client/foundation/overrides/ConfigOverrides.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/level/LevelStats.hpp"
#include "core/multiplayer/SingleGameInfo.hpp"

namespace Engine {
class Scene;
}

namespace Gushmere {
class Level;
}

namespace Gushmere::Client {

// Every change of scene goes through here, with what one scene hands to the next.
class SceneSwitcher : public Singleton<SceneSwitcher> {
public:
    // Scenes are named after their layouts.
    static constexpr const char *LevelSceneName = "level", *TownSceneName = "town", *MenuSceneName = "main_menu",
                                *ExcerptSceneName = "report/excerpt";

    // --- The next level. Outside campaigns it is made of these; without a rule record the usual rules hold.
    std::optional<Gushmere::LevelGenInput> LevelGenInput;
    std::optional<Gushmere::DeepModeLevelGenInput> DeepModeLevelGenInput;
    std::optional<Gushmere::TenantLevelInput> TenantLevelInput;
    std::optional<Gushmere::LevelConfig> LevelConfig;  // with all upgrades applied
    int EstateCost = 0;
    // A level that was left, to go on with instead: its recording so far. The level takes it out.
    std::shared_ptr<ReplayData> levelProgressReplay;

    // --- What is played. None is set for a plain level.
    bool IsChallenge = false, IsDrillfestChallenge = false, IsSingleGame = false;
    bool IsCampaign = false, IsMultiplayer = false, DeepMode = false;
    int ChallengeID = -1;
    Multiplayer::Models::QueueType QueueType{};  // of an online single game
    bool IsMpSingleGame() const { return IsMultiplayer && !IsCampaign; }
    SingleGameSaveType GetSaveType() const;  // each kind has its own slot for a level that was left

    // --- A recording to watch, of a level made from the inputs above
    std::vector<LevelCommand> ReplayCommands;
    int ReplayVersion = -1;
    Client::ReplayInfo ReplayInfo;
    std::optional<Client::PreReplayMenuState> PreReplayMenuState;  // where it leads back to
    int ResumeRecapOccasionAfterReplay = 0;                        // whose recap the town opens again; below 1: none
    bool HasReplay() const { return !ReplayCommands.empty(); }

    // --- What the report shows: the ledger of the level played last, or of the whole campaign
    std::optional<Gushmere::LevelStats> LevelStats;
    std::optional<Gushmere::DeepModeLevelStats> DeepModeLevelStats;
    bool isExcerptTotal = false;
    bool SkipLevelExcerpt = false;  // once

    // --- What town and menu are told
    bool levelPlayed = false;  // the town begins the next occasion and clears this
    bool showTownMsgs = true;
    Client::MenuState MenuState = Client::MenuState::START;
    int SingleGameRecapToDisplay = -1;  // the match whose recap the lobby opens

    ConfigOverrides configOverrides;  // of developers, for the whole run

    // Back to a plain level with the usual rules. Inputs, return targets and what the report shows stay.
    void Reset();

    // --- Changes of scene
    // The usual way. Does nothing while that scene is open.
    void LoadSceneWithLoadingScreen(std::string_view name);
    // At once, and nothing else stays open.
    Engine::Scene& LoadScene(std::string_view name);
    void LoadMenu(Client::MenuState menuState);
    void BackToTown();
    // A level for what stands above, at once: for the start, tools and tests.
    Engine::Scene& LoadLevel();
    // The same for one of this kind that was left; false if there is none.
    bool ContinueSingleGame(SingleGameSaveType type = SingleGameSaveType::SingleGame);

    // --- After a level
    void FinishLevel(const Level& level);  // its last month is over: opens the report, or goes where that leads
    void LoadExcerpt(bool isTotal);
    void CloseExcerpt();
    void HandleReplayReturn();
    void ReplayReplay();  // the same once more
};

}  // namespace Gushmere::Client
