#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "client/app/GameKind.hpp"
#include "client/app/MenuState.hpp"
#include "client/app/ReplayInfo.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/level/LevelStats.hpp"

// What one scene hands to the next. SceneSwitcher has it all; who needs only one of these takes that.

namespace Gushmere::Client {

// The next level, and what kind of game it belongs to.
struct NextLevel {
    GameKind Kind;
    // Outside campaigns it is made of these; without a rule record the usual rules hold.
    std::optional<Gushmere::LevelGenInput> LevelGenInput;
    std::optional<Gushmere::DeepModeLevelGenInput> DeepModeLevelGenInput;
    std::optional<Gushmere::TenantLevelInput> TenantLevelInput;
    std::optional<Gushmere::LevelConfig> LevelConfig;  // with all upgrades applied
    int EstateCost = 0;
    // A level that was left, to go on with instead: its recording so far. The level takes it out.
    std::shared_ptr<ReplayData> levelProgressReplay;
};

// A recording to watch, of a level made from the inputs above.
struct WatchedReplay {
    std::vector<LevelCommand> ReplayCommands;
    int ReplayVersion = -1;
    Client::ReplayInfo ReplayInfo;
    std::optional<Client::PreReplayMenuState> PreReplayMenuState;  // where it leads back to
    int ResumeRecapOccasionAfterReplay = 0;                        // whose recap the town opens again; below 1: none
    bool HasReplay() const { return !ReplayCommands.empty(); }
};

// What the report shows: the ledger of the level played last, or of the whole campaign.
struct ShownReport {
    std::optional<Gushmere::LevelStats> LevelStats;
    std::optional<Gushmere::DeepModeLevelStats> DeepModeLevelStats;
    bool isExcerptTotal = false;
    bool SkipLevelExcerpt = false;  // once
};

}  // namespace Gushmere::Client
