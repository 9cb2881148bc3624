#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "client/app/GameKind.hpp"
#include "client/app/LeftLevel.hpp"
#include "client/app/MenuState.hpp"
#include "client/app/PendingTask.hpp"
#include "client/app/ReplayInfo.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/level/LevelStats.hpp"

namespace Gushmere::Client {

// The ways to open a level: start a new one, continue an unfinished one, or watch a recording.
enum class LevelStartMode { Begin, ContinueLevel, Watch };

// Describes how the player arrives in town, for example from a level or after watching a recording.
struct TownArrival {
    bool HasPlayed = false;            // the player comes from a level, whose result is reported first
    bool WasOnIsland = false;          // true if the level was the bonus island, where rivals earn nothing
    bool IsSameVisit = false;          // true after watching a recording; speeches aren't repeated then
    PendingTask<int> RecapOccasion{};  // the year whose recap opens when the player arrives
};

// Everything that one scene passes to the next: what to open, how, for which kind of game, and where to return
// afterwards. The data stays valid until the next scene change, which replaces all of it, so that nothing of the
// previous game remains. Tasks that must be done only once are stored as a PendingTask.
struct HandOver {
    GameKind Kind;
    LevelStartMode StartMode = LevelStartMode::Begin;

    // The input for a level outside campaigns. If LevelConfig isn't set, the default rules apply.
    std::optional<Gushmere::LevelGenInput> LevelGenInput;
    std::optional<Gushmere::DeepModeLevelGenInput> DeepModeLevelGenInput;
    std::optional<Gushmere::TenantLevelInput> TenantLevelInput;
    std::optional<Gushmere::LevelConfig> LevelConfig;  // the level's rules, with all upgrades already applied
    int EstateCost = 0;
    int ReplayVersion = -1;  // the version of the rules; -1: the current one

    PendingTask<std::shared_ptr<ReplayData>> levelProgressReplay;  // the recording of the unfinished level to continue

    // The commands of the recording to watch. A recording may have none.
    std::vector<LevelCommand> ReplayCommands;
    Client::ReplayInfo ReplayInfo;

    // The page that the menu or the town opens when the recording is closed.
    PendingTask<Client::PreReplayMenuState> PreReplayMenuState;
    TownArrival Town;  // how the player arrives in town

    void ContinueLevel(std::shared_ptr<ReplayData> left, int estateCost);
    // Replays a part of the unfinished level, if there is one. Returns true when there is nothing left to prepare.
    bool PrepareLevel();
    std::shared_ptr<LeftLevel> TakeLeftLevel();  // throws if there is no unfinished level
    void Watch(std::vector<LevelCommand> commands, int replayVersion);
    bool HasReplay() const { return StartMode == LevelStartMode::Watch; }
    bool SkipLevelExcerpt = false;  // whether to skip this level's report

private:
    std::shared_ptr<LeftLevel> leftLevel;  // the level from `levelProgressReplay`, while it is being prepared
};

// What the report shows: the statistics of the last level, or of the whole campaign.
struct ShownReport {
    std::optional<Gushmere::LevelStats> LevelStats;
    std::optional<Gushmere::DeepModeLevelStats> DeepModeLevelStats;
    bool isExcerptTotal = false;
};

}  // namespace Gushmere::Client
