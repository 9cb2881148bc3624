#include "core/multiplayer/SingleGameMessages.hpp"

#include "core/level/LandOf.hpp"

namespace Gushmere::Multiplayer::Models {

LevelGenInput SingleGameLevelInfo::ToLevelGenInput() const { return LandOf(*this); }

LevelGenInput GetChallengeLevelInput::ToLevelGenInput() const { return LandOf(*this); }

DeepModeLevelGenInput GetChallengeLevelInput::ToDeepModeLevelGenInput() const {
    return {Seed, StartingMoney, RockSupplyPerCheckpoint, WaterSupplyPerCheckpoint, Province};
}

}  // namespace Gushmere::Multiplayer::Models
