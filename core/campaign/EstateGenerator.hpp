#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "core/campaign/Campaign.hpp"
#include "core/campaign/Estate.hpp"
#include "core/maths/Seeds.hpp"

namespace Gushmere::Campaign {

// Creates all estates of a campaign from its map and its seed. The definition must outlive the generator, which doesn't
// change it.
class IEstateGenerator {
public:
    virtual ~IEstateGenerator() = default;
    // Creates the estates of the map. If `anew` is given, each part of the map gets its own random seed, so that
    // players who know some estates can't compute the others.
    virtual std::vector<Estate> GenerateEstates(uint64_t seed, const SeedSource& anew = {}) const = 0;
};

namespace EstateGeneratorBuilder {
// Creates the generator for maps whose provinces don't share corners. The resources of an estate are interpolated from
// the corners of its province.
std::unique_ptr<IEstateGenerator> CreateClassic(const Campaign& campaign);
// Creates the generator for multiplayer maps, where neighbouring provinces share their corners.
std::unique_ptr<IEstateGenerator> CreateMultiplayer(const Campaign& campaign);
}  // namespace EstateGeneratorBuilder

}  // namespace Gushmere::Campaign
