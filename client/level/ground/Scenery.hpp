#pragma once
#include "core/level/LevelData.hpp"
#include "core/maths/Seeds.hpp"
#include "engine/maths/Random.hpp"

namespace Gushmere::Client {

// For what is only looked at: each land has its own, and the same each time it is shown.
inline Engine::Random GetScenery(const LevelData& land) {
    const uint64_t seed = land.SourceLevelGenInput           ? land.SourceLevelGenInput->Seed
                          : land.SourceDeepModeLevelGenInput ? land.SourceDeepModeLevelGenInput->Seed
                                                             : 0;
    return Engine::Random(MixSeed(SeedPurpose::Scenery, seed));
}

}  // namespace Gushmere::Client
