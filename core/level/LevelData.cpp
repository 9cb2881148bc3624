/*
 * Sets up a level's starting state from its config; the ground can be rebuilt afterwards from a
 * config.
 */
#include "core/level/LevelData.hpp"

#include "core/level/PlayableRules.hpp"

namespace Gushmere {
namespace {

// Passes config through so that the check runs inside the initializer of LastMonth. That member is
// declared before the others that read config, so the check precedes the division and the Ground
// construction.
const LevelConfig& Checked(const LevelConfig& config) {
    RequirePlayable(config);
    return config;
}

}  // namespace

LevelData::LevelData(const LevelConfig& config, const LCPrng& random,
                     std::optional<Gushmere::TenantLevelInput> tenantInput)
    : LastMonth(Checked(config).LastMonth),
      TenantLevelInput(tenantInput),
      OwnedDiamonds(config.StartingDiamonds),
      RemainingDynamite(tenantInput ? tenantInput->OwnedDynamites : 0),
      MaxDepthCheckpoints(Fix32::FloorToInt(config.LevelHeight / config.DeepModeCheckpointDist)),
      OwnedRigs(config.StartingRigCount),
      Ground(config),
      Random(random) {}

void LevelData::CreateGround(const LevelConfig& config) { Ground = Gushmere::Ground(config); }

}  // namespace Gushmere
