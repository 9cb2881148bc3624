/*
 * Adds a well to a level, adds to its supply the amount of oil that its storage holds, and then
 * generates its shape.
 */
#include "core/level/LevelBuilder.hpp"

#include "core/level/LevelGen.hpp"

namespace Gushmere::LevelBuilder {

Well& AddWell(Level& level, const LevelGenConfig& genConfig, Fix32 radius, GamePosition position) {
    Well& well = level.Data().Wells.Add(level.Config(), position, radius);
    well.Supply += Container::OilSupply(well.Storage.Oil);
    // A new generator with a constant argument for each well keeps the shape independent of other
    // random draws.
    LCPrng random = LCPrng::GushmereClassic(0);
    LevelGen::GenerateWellShape(well, genConfig, random);
    return well;
}

}  // namespace Gushmere::LevelBuilder
