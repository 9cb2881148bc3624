/*
 * Replays the first recording that matches the optional filters until its level is done, then
 * prints a summary. The level's final data supplies the counts of what was built. After that the
 * report splits: a level with Stats gets a breakdown of money, any other gets its depth and
 * reward.
 */
#include <iomanip>
#include <iostream>

#include "core/level/Replay.hpp"
#include "core/records/Json.hpp"
#include "tools/gushmere-tools/Tool.hpp"

namespace Gushmere::Tools {
namespace {

// Pads the name to 24 characters and the rounded value to 10, so that the amounts line up in a
// column.
void Line(const char* name, Fix64 value) {
    std::cout << "  " << std::left << std::setw(24) << name << std::right << std::setw(10) << Fix64::RoundToInt(value)
              << '\n';
}

// Costs are negated so that they appear as losses beside the income. LevelBonuses::Fields receives
// Line as its callback, which gives its rows the same layout.
void ReportMoney(const LevelStats& stats) {
    Line("Oil", Sum<Fix64>(stats.EarnedFromOilCompany));
    Line("Petrol", Sum<Fix64>(stats.EarnedFromPetrolCompany));
    Line("Deals", Sum<Fix64>(stats.DealWithCompany));
    LevelBonuses::Fields(stats, Line);
    Line("Spent", -stats.TotalSpendings);
    Line("Interest", -stats.Interest);
    Line("Spillage fine", -stats.SpillageFine);
}

}  // namespace

int Play(Words words) {
    const Arguments arguments(words, {"--player", "--occasion"});
    if (arguments.Count() != 1) throw UsageError("A recording is needed");
    const auto player = arguments.Number("--player");
    const auto occasion = arguments.Number("--occasion");
    const auto recordings = FromJson<std::vector<TestData>>(ReadFile(arguments[0]));
    for (const TestData& entry : recordings) {
        // A filter that wasn't given lets every recording pass.
        if ((player && entry.PlayerID != *player) || (occasion && entry.Occasion != *occasion)) continue;
        const auto replay = Replay::FromData(std::make_shared<ReplayData>(entry.ReplayData), 2000);
        replay->DoTicksUntilLevelDone();
        Level& level = replay->Level();
        const LevelData& data = level.Data();
        std::cout << "A level of " << level.TotalMonths() << " months, played in " << data.CurrentTick << " ticks with "
                  << entry.ReplayData.Commands.size() << " commands.\n"
                  << data.Rigs.Count() << " rigs, " << data.Pipes.Count() << " pipes, " << data.Silos.Count()
                  << " silos, " << data.Refineries.Count() << " refineries, " << data.Wagons.Count() << " wagons.\n";
        // Without Stats, the level is taken to be a deep one and DeepModeStats is read instead.
        if (level.Stats) {
            ReportMoney(*level.Stats);
            std::cout << "Profit: " << level.Stats->CalcMoneyEarned() << '\n';
        } else {
            std::cout << "Depth reached: " << Fix32::FloorToInt(level.DeepModeStats->DepthReached) << '\n'
                      << "Reward: " << level.DeepModeStats->CalcDeepModeReward(Fix32::Zero(), level) << '\n';
        }
        // Only the first match is played, so the error below is reached only if nothing matched.
        return 0;
    }
    throw std::runtime_error("No such recording in " + arguments[0]);
}

}  // namespace Gushmere::Tools
