#pragma once
#include <memory>

#include "core/level/Level.hpp"

namespace Gushmere {

// Replays a recording by performing each tick's commands just before the tick. Throws at the first invalid command.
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
    int Age() const { return age; }  // the tick whose commands will be executed next
    bool Finished() const { return currentCommand == replayData->Commands.size(); }

    void DoTickCommands();
    void DoReplayTick();
    void DoTicksUntil(int lastTick);
    void DoTicksUntilLevelDone();
    void RequireEnd() const;           // throws if no remaining command can end the level
    void RequireTick(int tick) const;  // throws if no level can last until this tick
    // Replays up to the recording's last tick and returns the level for the player to continue. New commands are added
    // to the same recording.
    std::unique_ptr<Gushmere::Level> ResumePlaying();
    // Restores a level that was left unfinished. Like ResumePlaying, but also performs the commands after the last
    // tick, without simulating another tick.
    std::unique_ptr<Gushmere::Level> ResumeInterrupted();

private:
    explicit Replay(std::shared_ptr<ReplayData> data) : replayData(std::move(data)) {}

    std::unique_ptr<Gushmere::Level> level;
    int age = 0;
    std::shared_ptr<ReplayData> replayData;
    size_t currentCommand = 0;
};

}  // namespace Gushmere
