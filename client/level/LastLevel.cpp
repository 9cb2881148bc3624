/*
 * Shares ownership of a level's recording, so that it outlives the level, and later turns it back
 * into the input with which SceneSwitcher loads a replay.
 */
#include "client/level/LastLevel.hpp"

#include <chrono>

#include "client/app/SceneSwitcher.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Client {

void LastLevel::Keep(const Level& level) {
    // A level without a recording leaves the previously kept one in place.
    if (!level.Replay) return;
    recording = level.Replay;
    estateCost = level.Data().EstatePrice;
}

bool LastLevel::CanBeWatched() const { return recording && !recording->Commands.empty(); }

void LastLevel::PlayReplayLastLevel() const {
    if (!CanBeWatched()) return;
    SceneSwitcher::LevelInput land;
    // Reads only the input that belongs to the recording's mode, because value() throws if there
    // is none.
    if (recording->IsDeepMode()) {
        land = recording->DeepModeGenInput.value();
    } else {
        land = recording->GenInput.value();
    }
    const int dynamites = recording->TenantLevelInput.value_or(TenantLevelInput{}).OwnedDynamites;
    const auto now = std::chrono::system_clock::now();
    SceneSwitcher::Instance()->LoadReplay(
        {recording->ReplayVersion, recording->Commands, estateCost, ReplayInfo::CreateChallengeInfo("", now, now)},
        {land, recording->Configuration, "", "", dynamites});
}

}  // namespace Gushmere::Client
