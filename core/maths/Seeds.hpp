#pragma once
#include <cstdint>
#include <functional>
#include <vector>

namespace Gushmere {

// What a seed is used for. Running campaigns depend on these numbers: never change one, and append new ones.
enum class SeedPurpose : uint64_t {
    Land = 1,      // seeds for generating the levels of a campaign's estates
    Artifact = 2,  // seed for choosing the artefact that is buried on an estate
    Stocks = 3,    // seed for choosing how many of the town's shares are sold in each year
    Tastes = 4,    // seed for choosing which upgrades rivals like to buy
    SaloonDeals = 5,
    Dynamite = 6,
    DiamondPrice = 7,
    ArtifactMarket = 8,
    DeepLevel = 9,
    BonusIsland = 10,
    Dice = 11,
    Cards = 12,    // seed for the card game; one per campaign and year
    Scenery = 13,  // seed for the clouds and the ground's appearance in a level
    Rivals = 14,   // seed for the rivals' bids for shares; one per campaign and year
};

// Mixes the bits of a number so that each bit affects every bit of the result.
uint64_t Scramble(uint64_t number);

// Makes a seed for LCPrng, below 2^31, from its purpose and its owner. LCPrng has one short cycle, so seeds that are
// consecutive, differ by a constant or are shared by two purposes give visibly similar sequences. Mixing prevents that.
uint64_t MixSeed(SeedPurpose purpose, uint64_t owner, uint64_t which = 0);

using SeedSource = std::function<uint64_t()>;

// Returns seeds whose random sequences don't overlap, for example one for each estate of a campaign. Calls `draw` once
// for the start and once for each seed.
std::vector<uint64_t> SpreadSeeds(size_t count, const SeedSource& draw);

}  // namespace Gushmere
