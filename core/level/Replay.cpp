#include "core/level/Replay.hpp"

#include "core/level/CommandTable.hpp"

namespace Gushmere {
namespace {
// The maximum number of ticks in a replay, to stop the replay of a damaged recording. Deep levels can be played for
// several days. Other levels end with their calendar, but a lesson can stop the calendar, and its player may leave the
// game running for a weekend.
constexpr int MostDeepTicks = 10'000'000, MostTicks = 6'000'000;
}  // namespace

std::unique_ptr<Replay> Replay::FromData(std::shared_ptr<ReplayData> data, int estateCost, bool skipFog) {
    const int version = data->ReplayVersion;
    std::unique_ptr<Gushmere::Level> level;
    if (data->IsDeepMode()) {
        level = Level::Create(data->Configuration, data->DeepModeGenConfig.value(), *data->DeepModeGenInput,
                              data->TenantLevelInput, false, true, skipFog, version);
    } else {
        level = Level::Create(data->Configuration, data->GenConfig.value(), data->GenInput.value(),
                              data->TenantLevelInput, false, true, skipFog, version);
    }
    level->Data().EstatePrice = estateCost;
    level->IsReplay = true;
    level->Replay = data;

    std::unique_ptr<Replay> replay(new Replay(std::move(data)));
    replay->level = std::move(level);
    return replay;
}

namespace {
std::shared_ptr<ReplayData> MakeReplayData(int replayVersion, const LevelConfig& config,
                                           std::vector<LevelCommand> commands,
                                           std::optional<TenantLevelInput> tenantLevelInput) {
    auto data = std::make_shared<ReplayData>();
    data->ReplayVersion = replayVersion;
    data->Configuration = config;
    data->Commands = std::move(commands);
    data->TenantLevelInput = tenantLevelInput;
    return data;
}
}  // namespace

std::unique_ptr<Replay> Replay::FromCommands(int replayVersion, const LevelConfig& config,
                                             const LevelGenConfig& genConfig, const LevelGenInput& input,
                                             std::vector<LevelCommand> commands,
                                             std::optional<TenantLevelInput> tenantLevelInput, int estateCost,
                                             bool skipFog) {
    auto data = MakeReplayData(replayVersion, config, std::move(commands), tenantLevelInput);
    data->GenConfig = genConfig;
    data->GenInput = input;
    return FromData(std::move(data), estateCost, skipFog);
}

std::unique_ptr<Replay> Replay::FromCommands(int replayVersion, const LevelConfig& config,
                                             const DeepModeLevelGenConfig& genConfig,
                                             const DeepModeLevelGenInput& input, std::vector<LevelCommand> commands,
                                             std::optional<TenantLevelInput> tenantLevelInput, int estateCost,
                                             bool skipFog) {
    auto data = MakeReplayData(replayVersion, config, std::move(commands), tenantLevelInput);
    data->DeepModeGenConfig = genConfig;
    data->DeepModeGenInput = input;
    return FromData(std::move(data), estateCost, skipFog);
}

void Replay::DoTickCommands() {
    if (age != level->Data().CurrentTick) return;
    // An event handler may add a command to the list, so the list is read again in each step.
    while (!Finished() && replayData->Commands[currentCommand].Age == age) {
        const LevelCommand command = replayData->Commands[currentCommand++];
        IssueCommand(*level, command);
    }
    ++age;
}

void Replay::RequireEnd() const {
    // If the next command's tick has already passed, neither this command nor any later one can be performed any more.
    const int next = Finished() ? -1 : replayData->Commands[currentCommand].Age;
    const bool commandsLeft = next >= age && next < MostDeepTicks;
    if (!commandsLeft && !level->EndsAutomatically()) {
        throw InvalidReplayActionException("The recording never ends its level.");
    }
}

void Replay::RequireTick(int tick) const {
    if (tick >= (level->IsDeepMode() ? MostDeepTicks : MostTicks)) {
        throw InvalidReplayActionException("The recording is longer than a level can last.");
    }
}

void Replay::DoReplayTick() {
    RequireTick(level->Data().CurrentTick);
    DoTickCommands();
    level->DoTick();
}

void Replay::DoTicksUntil(int lastTick) {
    while (!level->Data().Done && age <= lastTick) DoReplayTick();
}

void Replay::DoTicksUntilLevelDone() {
    while (!level->Data().Done) {
        RequireEnd();
        DoReplayTick();
    }
}

std::unique_ptr<Level> Replay::ResumePlaying() {
    DoTicksUntil(replayData->LastTick);
    level->WagonAssignments.clear();  // the recording already contains the last tick's assignments
    level->ReplayRecordingEnabled = true;
    level->IsReplay = false;
    return std::move(level);
}

std::unique_ptr<Level> Replay::ResumeInterrupted() {
    RequireTick(replayData->LastTick);
    DoTicksUntil(replayData->LastTick - 1);
    DoTickCommands();
    return ResumePlaying();
}

}  // namespace Gushmere
