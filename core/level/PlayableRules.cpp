#include "core/level/PlayableRules.hpp"

#include <fmt/format.h>

#include <algorithm>

#include "core/level/Level.hpp"

namespace Gushmere {
namespace {

// Collects the values outside their bounds, with their names. Except for the number of months, the usual values are at
// most half as high as the upper bounds, even after all inventions and deals.
struct Bounds {
    std::string Faults;

    void Check(const char* name, double value, double least, double most) {
        if (value >= least && value <= most) return;
        Faults += fmt::format("{}{} = {} ({} to {})", Faults.empty() ? "" : ", ", name, value, least, most);
    }
    void Check(const char* name, Fix32 value, double least, double most) { Check(name, value.Double(), least, most); }
    void Require() const {
        if (!Faults.empty()) throw UnplayableRules(Faults);
    }
};

constexpr double Lowest = -32768;  // the lower bound of values that can be negative

}  // namespace

void RequirePlayable(const LevelConfig& rules) {
    Bounds bounds;
    bounds.Check("TickDelay", rules.TickDelay, 1. / 1024, 60);
    bounds.Check("LevelHalfWidth", rules.LevelHalfWidth, 200, 800);
    bounds.Check("LevelHeight", rules.LevelHeight, 150, 24000);
    bounds.Check("GroundCellSize", rules.GroundCellSize, 4, 200);
    bounds.Check("months in Calendar", rules.Calendar.Count(), 0, 12);
    bounds.Check("InstantStartingDowsers", rules.InstantStartingDowsers, Lowest, 100);
    bounds.Check("DowserMinSearchTimes", rules.DowserMinSearchTimes, Lowest, 100);
    bounds.Check("DowserMaxSearchTimes", rules.DowserMaxSearchTimes, Lowest, 100);
    bounds.Check("DowserNoWellSearchTimes", rules.DowserNoWellSearchTimes, Lowest, 100);
    bounds.Check("FogRemoverNumHoles", rules.FogRemoverNumHoles, Lowest, 200);
    bounds.Check("FogRemoverRepelSteps", rules.FogRemoverRepelSteps, Lowest, 100);
    // Moles choose random places until one is far enough away.
    bounds.Check("MoleHorizontalDistance", rules.MoleHorizontalDistance, 0, 1000);
    bounds.Check("MoleVerticalDistance", rules.MoleVerticalDistance, 0, 1000);
    bounds.Check("MoleMinDistance", rules.MoleMinDistance, Lowest,
                 std::min(rules.MoleHorizontalDistance, rules.LevelHalfWidth).Double() / 2);
    bounds.Require();

    const double cell = rules.GroundCellSize.Double();
    bounds.Check("ticks in LevelDuration", rules.LevelDuration.Double() / rules.TickDelay.Double(), Lowest, 100'000);
    bounds.Check("cells in the ground", 2 * rules.LevelHalfWidth.Double() / cell * rules.LevelHeight.Double() / cell, 0,
                 80'000);
    bounds.Require();
}

void RequirePlayable(const LevelGenInput& land) {
    constexpr int MostLiquid = 1'000'000, MostThings = 200;
    Bounds bounds;
    bounds.Check("OilSupply", land.OilSupply, 0, MostLiquid);
    bounds.Check("GasSupply", land.GasSupply, 0, MostLiquid);
    bounds.Check("WaterSupply", land.WaterSupply, 0, MostLiquid);
    bounds.Check("RockAmount", land.RockAmount, 0, MostThings);
    bounds.Check("HardRockAmount", land.HardRockAmount, 0, MostThings);
    bounds.Check("LavaAmount", land.LavaAmount, 0, MostThings);
    bounds.Require();
}

void RequirePlayable(const LevelConfig& rules, const DeepModeLevelGenInput& land) {
    constexpr int MostLayers = 100;
    Bounds bounds;
    bounds.Check("DeepModeCheckpointDist", rules.DeepModeCheckpointDist, rules.LevelHeight.Double() / MostLayers,
                 rules.LevelHeight.Double());
    bounds.Check("RockSupplyPerCheckpoint", land.RockSupplyPerCheckpoint, 0, 20);
    bounds.Check("WaterSupplyPerCheckpoint", land.WaterSupplyPerCheckpoint, 0, 10'000);
    bounds.Require();
}

std::unique_ptr<Level> TryRules(const LevelConfig& rules) try {
    constexpr bool IsRecorded = false, HasStats = true, SkipsFog = false;
    const auto create = [&](const auto& shapes, const auto& land) {
        return Level::Create(rules, shapes, land, std::nullopt, IsRecorded, HasStats, SkipsFog,
                             Level::LATEST_REPLAY_VERSION);
    };
    auto level = rules.IsDeepMode ? create(DeepModeLevelGenConfig::Classic(), DeepModeLevelGenInput{})
                                  : create(LevelGenConfig::Classic(), LevelGenInput::SampleInput(1));
    level->DoTick();  // also detects faulty rules that are only read while the level runs
    return level;
} catch (const UnplayableRules&) {
    throw;
} catch (const std::exception& error) {
    throw UnplayableRules(error.what());
}

}  // namespace Gushmere
