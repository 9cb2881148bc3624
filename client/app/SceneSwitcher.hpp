#pragma once
#include <optional>
#include <string>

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
    std::optional<LevelProgressData> ResumedLevel;  // goes on with it instead of making a new one

    // What the report shows: the ledger of the level played last.
    std::optional<Gushmere::LevelStats> LevelStats;
    std::optional<Gushmere::DeepModeLevelStats> DeepModeLevelStats;

    // Opens the single game that was left; false if there is none.
    bool ContinueSingleGame();
    // Closes the open scenes and opens a level for what stands above.
    Engine::Scene& LoadLevel();
    // Its last month is over: opens the report on it.
    void FinishLevel(const Level& level);
    // The report was read: on to the next land.
    void CloseExcerpt();

private:
    Engine::Scene& Open(const char* layout);
};

}  // namespace Gushmere::Client
