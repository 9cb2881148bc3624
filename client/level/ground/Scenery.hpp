#pragma once
#include "core/level/LevelData.hpp"
#include "core/maths/Seeds.hpp"
#include "engine/maths/Random.hpp"

namespace Gushmere::Client {

// Returns a random generator for decorations. It depends on the land, so a land always looks the same.
inline Engine::Random MakeSceneryRandom(const LevelData& land) {
    const uint64_t seed = land.SourceLevelGenInput           ? land.SourceLevelGenInput->Seed
                          : land.SourceDeepModeLevelGenInput ? land.SourceDeepModeLevelGenInput->Seed
                                                             : 0;
    return Engine::Random(MixSeed(SeedPurpose::Scenery, seed));
}

}  // namespace Gushmere::Client
