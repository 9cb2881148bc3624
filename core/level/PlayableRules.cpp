#include "core/level/PlayableRules.hpp"

#include "core/level/Level.hpp"

namespace Gushmere {
namespace {

struct Bound {
    const char* Name;
    Fix32 LevelConfig::*Field;
    Fix32 Least, Most;
};
constexpr Fix32 Unlimited = Fix32::MinValue();
constexpr Bound Bounds[] = {{"TickDelay", &LevelConfig::TickDelay, Fix32::Ratio(1, 1024), Fix32(60)},
                            {"LevelHalfWidth", &LevelConfig::LevelHalfWidth, Fix32(100), Fix32(4000)},
                            {"LevelHeight", &LevelConfig::LevelHeight, Fix32(50), Fix32(32000)},
                            {"GroundCellSize", &LevelConfig::GroundCellSize, Fix32(4), Fix32(200)},
                            {"InstantStartingDowsers", &LevelConfig::InstantStartingDowsers, Unlimited, Fix32(100)},
                            {"DowserMinSearchTimes", &LevelConfig::DowserMinSearchTimes, Unlimited, Fix32(100)},
                            {"DowserMaxSearchTimes", &LevelConfig::DowserMaxSearchTimes, Unlimited, Fix32(100)},
                            {"DowserNoWellSearchTimes", &LevelConfig::DowserNoWellSearchTimes, Unlimited, Fix32(100)},
                            {"FogRemoverNumHoles", &LevelConfig::FogRemoverNumHoles, Unlimited, Fix32(200)},
                            {"FogRemoverRepelSteps", &LevelConfig::FogRemoverRepelSteps, Unlimited, Fix32(100)}};
constexpr int64_t MostCells = 1 << 17;  // limited because every cell must be rendered
constexpr int MostYearTicks = 100'000;  // about fifteen times the usual year

}  // namespace

void RequirePlayable(const LevelConfig& rules) {
    std::string faults;
    for (const auto& [name, field, least, most] : Bounds) {
        const Fix32 value = rules.*field;
        if (value >= least && value <= most) continue;
        if (!faults.empty()) faults += ", ";
        faults +=
            std::string(name) + " = " + value.ToString() + " (" + least.ToString() + " to " + most.ToString() + ")";
    }
    if (!faults.empty()) throw UnplayableRules(faults);
    if (rules.LevelDuration.m_rawValue / rules.TickDelay.m_rawValue > MostYearTicks) {
        throw UnplayableRules("TickDelay is too small for LevelDuration");
    }
    const int64_t size = rules.GroundCellSize.m_rawValue;
    const int64_t columns = 2 * int64_t{rules.LevelHalfWidth.m_rawValue} / size;
    if (columns * (rules.LevelHeight.m_rawValue / size) > MostCells) {
        throw UnplayableRules("GroundCellSize is too small for LevelHalfWidth and LevelHeight");
    }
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
