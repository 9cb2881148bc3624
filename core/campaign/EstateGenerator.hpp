#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "core/campaign/Campaign.hpp"
#include "core/campaign/Estate.hpp"
#include "core/maths/Seeds.hpp"

namespace Gushmere::Campaign {

// Makes all estates of a campaign from its map and its seed. The definition must outlive the generator and stays as
// it is: every campaign made from it starts from the same map.
class IEstateGenerator {
public:
    virtual ~IEstateGenerator() = default;
    // With `anew`, each part of the map draws from a seed of its own: who knows some land can't work out the rest.
    virtual std::vector<Estate> GenerateEstates(uint64_t seed, const SeedSource& anew = {}) const = 0;
};

namespace EstateGeneratorBuilder {
std::unique_ptr<IEstateGenerator> CreateClassic(const Campaign& campaign);  // each province has corners of its own
std::unique_ptr<IEstateGenerator> CreateMultiplayer(
    const Campaign& campaign);  // all share one set, plus starting estates
}  // namespace EstateGeneratorBuilder

}  // namespace Gushmere::Campaign
