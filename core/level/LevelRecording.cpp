/*
 * Begins a level's replay with its configuration and source inputs, then appends commands stamped
 * with the current tick. Wagon assignments collect in WagonAssignments until StoreReplay or a
 * direct call writes them out.
 */
#include <utility>

#include "core/level/Level.hpp"

namespace Gushmere {

void Level::StartRecording() {
    Replay = std::make_shared<ReplayData>();
    Replay->ReplayVersion = ReplayVersion;
    Replay->Configuration = config;
    Replay->GenInput = data->SourceLevelGenInput;
    Replay->GenConfig = data->SourceLevelGenConfig;
    Replay->DeepModeGenInput = data->SourceDeepModeLevelGenInput;
    Replay->DeepModeGenConfig = data->SourceDeepModeLevelGenConfig;
    Replay->TenantLevelInput = data->TenantLevelInput;
}

void Level::StoreReplay(CommandIDs commandID, int objectIndex, std::vector<Fix32> arguments) {
    if (!ReplayRecordingEnabled) return;
    // Records the pending wagon commands first, so that the replay performs all commands in the original order.
    StoreWagonAssignmentCommands();
    Replay->AddCommand({data->CurrentTick, commandID, objectIndex, std::move(arguments)});
}

// Adds to the replay directly, because StoreReplay calls this method and would recurse.
void Level::StoreWagonAssignmentCommands() {
    if (ReplayRecordingEnabled) {
        for (const WagonAssignment& assignment : WagonAssignments) {
            Replay->AddCommand({data->CurrentTick,
                                CommandIDs::BATCHASSIGNWAGONS,
                                -1,
                                {Fix32(static_cast<int>(assignment.CommandID)), Fix32(assignment.Count)}});
        }
    }
    // Clears the list even if recording is off. Otherwise, old assignments would be recorded at a
    // later tick once recording is on.
    WagonAssignments.clear();
}

}  // namespace Gushmere
