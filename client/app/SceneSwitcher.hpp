#pragma once
#include <optional>
#include <string>
#include <vector>

#include "client/app/ReplayInfo.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/level/LevelStats.hpp"

namespace Engine {
class Scene;
}

namespace Gushmere {
class Level;
}

namespace Gushmere::Client {

// What one scene hands to the next.
class SceneSwitcher : public Singleton<SceneSwitcher> {
public:
    std::optional<Gushmere::LevelGenInput> LevelGenInput;
    std::optional<Gushmere::DeepModeLevelGenInput> DeepModeLevelGenInput;
    std::optional<Gushmere::TenantLevelInput> TenantLevelInput;
    std::optional<Gushmere::LevelConfig> LevelConfig;
    int EstateCost = 0;
    // What is played: each kind has its own slot for a level that was left. None is set for a plain single game.
    bool IsChallenge = false, IsDrillfestChallenge = false, IsMultiplayer = false;
    int ChallengeID = -1;
    SingleGameSaveType GetSaveType() const;
    std::optional<LevelProgressData> ResumedLevel;  // goes on with it instead of making a new one

    // A recording to watch, of a level made from the inputs above.
    std::vector<LevelCommand> ReplayCommands;
    int ReplayVersion = -1;
    Client::ReplayInfo ReplayInfo;
    bool HasReplay() const { return !ReplayCommands.empty(); }

    // What the report shows: the ledger of the level played last.
    std::optional<Gushmere::LevelStats> LevelStats;
    std::optional<Gushmere::DeepModeLevelStats> DeepModeLevelStats;

    // Back to a plain single game with the usual rules. The inputs stay.
    void Reset();
    // Opens the level of this kind that was left; false if there is none.
    bool ContinueSingleGame(SingleGameSaveType type = SingleGameSaveType::SingleGame);
    // Closes the open scenes and opens a level for what stands above.
    Engine::Scene& LoadLevel();
    // Its last month is over: opens the report on it.
    void FinishLevel(const Level& level);
    // The report was read: on to the next land, or from a replay back to the level that was left.
    void CloseExcerpt();

private:
    Engine::Scene& Open(const char* layout);
};

}  // namespace Gushmere::Client
