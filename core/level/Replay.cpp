#include "core/level/Replay.hpp"

#include "core/level/CommandTable.hpp"

namespace Gushmere {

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
    if (version != -1) level->ReplayVersion = version;

    std::unique_ptr<Replay> replay(new Replay(std::move(data)));
    replay->level = std::move(level);
    return replay;
}

void Replay::DoTickCommands() {
    if (age != level->Data().CurrentTick) return;
    // The list may grow below us when an event handler gives a command: look at it anew each time.
    while (!Finished() && replayData->Commands[currentCommand].Age == age) {
        const LevelCommand command = replayData->Commands[currentCommand++];
        IssueCommand(*level, command);
    }
    ++age;
}

void Replay::DoReplayTick() {
    DoTickCommands();
    level->DoTick();
}

void Replay::DoTicksUntil(int lastTick) {
    while (!level->Data().Done && age <= lastTick) DoReplayTick();
}

void Replay::DoTicksUntilLevelDone() {
    while (!level->Data().Done) DoReplayTick();
}

std::unique_ptr<Level> Replay::ResumePlaying() {
    DoTicksUntil(replayData->LastTick);
    level->ReplayRecordingEnabled = true;
    level->IsReplay = false;
    return std::move(level);
}

}  // namespace Gushmere
