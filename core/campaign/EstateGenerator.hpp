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
    // If `anew` is given, each part of the map draws from its own seed, so that players who know some estates can't
    // compute the others.
    virtual std::vector<Estate> GenerateEstates(uint64_t seed, const SeedSource& anew = {}) const = 0;
};

namespace EstateGeneratorBuilder {
std::unique_ptr<IEstateGenerator> CreateClassic(const Campaign& campaign);  // each province has its own corners
std::unique_ptr<IEstateGenerator> CreateMultiplayer(
    const Campaign& campaign);  // all provinces share one set of corners, and there are starting estates
}  // namespace EstateGeneratorBuilder

}  // namespace Gushmere::Campaign
