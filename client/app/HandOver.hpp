#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "client/app/Errand.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/MenuState.hpp"
#include "client/app/ReplayInfo.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/level/LevelStats.hpp"

namespace Gushmere::Client {

// How one comes into a level.
enum class LevelRoad { Begin, GoOn, Watch };

// How one comes to town. The street takes it when it opens.
struct TownArrival {
    bool HasPlayed = false;       // a level: what it brought is told first
    bool WasOnIsland = false;     // it was the bonus island: nobody else has earned anything meanwhile
    bool IsSameVisit = false;     // he only watched a recording: who has spoken is silent
    Errand<int> RecapOccasion{};  // whose recap opens again
};

// What one scene hands to the next, as one value: what opens, by which road, for which game, and where it leads back
// to. It holds as long as that is open. Who opens something hands over a new one, so that nothing of the last stays.
// What is to be done once is an errand.
struct HandOver {
    GameKind Kind;
    LevelRoad Road = LevelRoad::Begin;

    // Outside campaigns a level is made of these; without a rule record the usual rules hold.
    std::optional<Gushmere::LevelGenInput> LevelGenInput;
    std::optional<Gushmere::DeepModeLevelGenInput> DeepModeLevelGenInput;
    std::optional<Gushmere::TenantLevelInput> TenantLevelInput;
    std::optional<Gushmere::LevelConfig> LevelConfig;  // with all upgrades applied
    int EstateCost = 0;
    int ReplayVersion = -1;  // by whose rules it goes; -1: today's

    Errand<std::shared_ptr<ReplayData>> levelProgressReplay;  // to go on with: the recording so far

    // To watch: what somebody did with that land, which may be nothing at all.
    std::vector<LevelCommand> ReplayCommands;
    Client::ReplayInfo ReplayInfo;

    // Where a watched level leads back to, for the menu or town that opens then.
    Errand<Client::PreReplayMenuState> PreReplayMenuState;
    TownArrival Town;  // what it will be told

    void GoOn(std::shared_ptr<ReplayData> left, int estateCost);
    void Watch(std::vector<LevelCommand> commands, int replayVersion);
    bool HasReplay() const { return Road == LevelRoad::Watch; }
};

// What the report shows: the ledger of the level played last, or of the whole campaign.
struct ShownReport {
    std::optional<Gushmere::LevelStats> LevelStats;
    std::optional<Gushmere::DeepModeLevelStats> DeepModeLevelStats;
    bool isExcerptTotal = false;
    bool SkipLevelExcerpt = false;  // once
};

}  // namespace Gushmere::Client
