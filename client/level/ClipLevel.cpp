/*
 * Loads a clip's recording and replays it in steps up to its start tick, with the well history
 * attached before Prepare runs any tick.
 */
#include "client/level/ClipLevel.hpp"

#include <algorithm>

#include "core/level/Replay.hpp"

namespace Gushmere::Client {

ClipLevel::ClipLevel(const TutorialReplayData& clip) : ClipLevel(clip, RecordedLevel::Load(clip.ReplayData)) {}

ClipLevel::ClipLevel(const TutorialReplayData& clip, const RecordedLevel& recorded) : startTick(clip.StartTick) {
    Recording = Replay::FromData(recorded.Data, recorded.Price);
    Wells->Follow(Recording->Level());
    Recording->Level().CheatMoney(Fix32(10000));
}

bool ClipLevel::Prepare(int ticks) {
    Recording->DoTicksUntil(std::min(startTick, Recording->Age() + ticks) - 1);
    // A level that ends before startTick also counts as ready, or preparing might never finish.
    return Recording->Age() >= startTick || Recording->Level().Data().Done;
}

}  // namespace Gushmere::Client
