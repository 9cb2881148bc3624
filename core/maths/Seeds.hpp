#pragma once
#include <cstdint>
#include <functional>
#include <vector>

namespace Gushmere {

// What a seed is used for. Running campaigns depend on these numbers: never change one, and append new ones.
enum class SeedPurpose : uint64_t {
    Land = 1,      // one seed for each estate of a campaign
    Artifact = 2,  // the artefact that is buried on a land
    Stocks = 3,    // how the town's shares are spread over the years
    Tastes = 4,    // which upgrades rivals like to buy
    SaloonDeals = 5,
    Dynamite = 6,
    DiamondPrice = 7,
    ArtifactMarket = 8,
    DeepLevel = 9,
    BonusIsland = 10,
    Dice = 11,
    Cards = 12,    // the card game; one seed per campaign and year
    Scenery = 13,  // the clouds and the ground's appearance in a level
    Rivals = 14,   // rivals' offers for the shares; a new seed for each campaign and year
};

// Makes a seed for LCPrng, below 2^31, from its purpose and its owner. LCPrng has one short cycle, so seeds that are
// consecutive, differ by a constant or are shared by two purposes give visibly similar sequences. Mixing prevents that.
uint64_t MixSeed(SeedPurpose purpose, uint64_t owner, uint64_t which = 0);

using SeedSource = std::function<uint64_t()>;

// Returns seeds for random sequences that don't overlap, such as those of one campaign's lands. `draw` is called once
// for the start and once for each seed.
std::vector<uint64_t> SpreadSeeds(size_t count, const SeedSource& draw);

}  // namespace Gushmere
