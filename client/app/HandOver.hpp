#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "client/app/GameKind.hpp"
#include "client/app/MenuState.hpp"
#include "client/app/PendingTask.hpp"
#include "client/app/ReplayInfo.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/level/LevelStats.hpp"

namespace Gushmere::Client {

// The ways to open a level.
enum class LevelRoad { Begin, GoOn, Watch };

// How the player arrives in town. The street reads it when it opens.
struct TownArrival {
    bool HasPlayed = false;            // comes from a level, whose result is reported first
    bool WasOnIsland = false;          // the level was the bonus island, during which the rivals earned nothing
    bool IsSameVisit = false;          // has only watched a recording, so nobody speaks again
    PendingTask<int> RecapOccasion{};  // the year whose recap opens again
};

// Everything that one scene passes to the next: what to open, how, for which kind of game, and where to return
// afterwards. It stays valid while that game is open. Each scene change replaces all of it, so that nothing of the
// previous game remains. Tasks to be done only once are stored as errands.
struct HandOver {
    GameKind Kind;
    LevelRoad Road = LevelRoad::Begin;

    // The input for a level outside campaigns. Without rules, the usual ones apply.
    std::optional<Gushmere::LevelGenInput> LevelGenInput;
    std::optional<Gushmere::DeepModeLevelGenInput> DeepModeLevelGenInput;
    std::optional<Gushmere::TenantLevelInput> TenantLevelInput;
    std::optional<Gushmere::LevelConfig> LevelConfig;  // with all upgrades already applied
    int EstateCost = 0;
    int ReplayVersion = -1;  // the version of the rules; -1: the current one

    PendingTask<std::shared_ptr<ReplayData>> levelProgressReplay;  // the recording to continue

    // The commands of the recording to watch; there may be none.
    std::vector<LevelCommand> ReplayCommands;
    Client::ReplayInfo ReplayInfo;

    // Where the menu or the town continues after the recording.
    PendingTask<Client::PreReplayMenuState> PreReplayMenuState;
    TownArrival Town;  // what the town will read

    void GoOn(std::shared_ptr<ReplayData> left, int estateCost);
    void Watch(std::vector<LevelCommand> commands, int replayVersion);
    bool HasReplay() const { return Road == LevelRoad::Watch; }
};

// What the report shows: the statistics of the last level, or of the whole campaign.
struct ShownReport {
    std::optional<Gushmere::LevelStats> LevelStats;
    std::optional<Gushmere::DeepModeLevelStats> DeepModeLevelStats;
    bool isExcerptTotal = false;
    bool SkipLevelExcerpt = false;  // for the next report only
};

}  // namespace Gushmere::Client
