#pragma once
#include <memory>

#include "core/level/Level.hpp"

namespace Gushmere {

// Plays a recording: issues the commands of each tick just before it. Throws at the first one that doesn't hold.
class Replay {
public:
    static std::unique_ptr<Replay> FromData(std::shared_ptr<ReplayData> data, int estateCost, bool skipFog = false);
    static std::unique_ptr<Replay> FromCommands(int replayVersion, const LevelConfig& config,
                                                const LevelGenConfig& genConfig, const LevelGenInput& input,
                                                std::vector<LevelCommand> commands,
                                                std::optional<TenantLevelInput> tenantLevelInput, int estateCost,
                                                bool skipFog);
    static std::unique_ptr<Replay> FromCommands(int replayVersion, const LevelConfig& config,
                                                const DeepModeLevelGenConfig& genConfig,
                                                const DeepModeLevelGenInput& input, std::vector<LevelCommand> commands,
                                                std::optional<TenantLevelInput> tenantLevelInput, int estateCost,
                                                bool skipFog);

    Gushmere::Level& Level() { return *level; }
    const Gushmere::Level& Level() const { return *level; }
    int Age() const { return age; }  // the tick whose commands come next
    bool Finished() const { return currentCommand == replayData->Commands.size(); }

    void DoTickCommands();
    void DoReplayTick();
    void DoTicksUntil(int lastTick);
    void DoTicksUntilLevelDone();
    void RequireEnd() const;  // throws where nothing is left that could end the level
    // Plays to the recording's last tick and hands the level to the player, who goes on in the same recording.
    std::unique_ptr<Gushmere::Level> ResumePlaying();
    // The same for a level that was left: what was pressed after its last tick is done, and no tick more is played.
    std::unique_ptr<Gushmere::Level> ResumeAsLeft();

private:
    explicit Replay(std::shared_ptr<ReplayData> data) : replayData(std::move(data)) {}

    std::unique_ptr<Gushmere::Level> level;
    int age = 0;
    std::shared_ptr<ReplayData> replayData;
    size_t currentCommand = 0;
};

}  // namespace Gushmere
