#pragma once
#include <cstdint>
#include <functional>
#include <vector>

namespace Gushmere {

// What a seed is made for. Campaigns under way draw by these numbers: they stay, and new ones come last.
enum class SeedPurpose : uint64_t {
    Land = 1,      // of a campaign and an estate
    Artifact = 2,  // buried in a land
    Stocks = 3,    // how the town's shares are spread over the years
    Tastes = 4,    // what rivals like to buy
    SaloonDeals = 5,
    Dynamite = 6,
    DiamondPrice = 7,
    ArtifactMarket = 8,
    DeepLevel = 9,
    BonusIsland = 10,
    Dice = 11,
    Cards = 12,    // of a campaign and a year
    Scenery = 13,  // clouds and earth over and in a land
    Rivals = 14,   // what they would pay for the shares of a campaign and a year
};

// A seed for LCPrng, below 2^31. That one has a single small cycle: seeds that follow each other, that differ by a
// constant or that serve two things give streams that fall into step, and players notice. So what is handed to it is
// mixed from what it belongs to and what it is for.
uint64_t MixSeed(SeedPurpose purpose, uint64_t owner, uint64_t which = 0);

using SeedSource = std::function<uint64_t()>;

// Seeds for things that mustn't be alike in any part, such as the lands of one campaign: all lie on the cycle, with so
// many steps between them that none comes to where another began. `draw` says where, one number first and one each.
std::vector<uint64_t> SpreadSeeds(size_t count, const SeedSource& draw);

}  // namespace Gushmere
