/*
 * Keeps the accounts of a level and closes them at its end. During play, amounts go into the
 * expenses, the daily series and the spillage fine. Finalize then sets the bonuses and derives the
 * totals, and CalcMoneyEarned combines sales, bonuses and costs into the profit, for which it
 * needs the total from CalcSpendings. AddStats merges the accounts of another level into these.
 * Deep levels have separate statistics per checkpoint, whose Finalize must run before
 * CalcDeepModeReward.
 */
#include "core/level/LevelStats.hpp"

#include <algorithm>
#include <string_view>
#include <type_traits>

#include "core/level/Level.hpp"
#include "core/maths/Collections.hpp"

namespace Gushmere {
namespace {

constexpr size_t Buyers = 2;

// A negative count becomes 0, because the conversion to size_t would turn it into a huge size. An
// empty SiloPrice list leads to -1 here.
LevelStats::Series Zeros(int count) { return LevelStats::Series(static_cast<size_t>(std::max(0, count))); }

void Add(Fix64& total, Fix64 toAdd) { total += toAdd; }
void Add(LevelStats::Series& total, const LevelStats::Series& toAdd) { total = AddValues(std::move(total), toAdd); }

// Adds each value of `toAdd` to the value with the same name in `total`. Fields that exist in only one of them are
// ignored.
template <class List>
void AddList(List& total, const List& toAdd) {
    List::Fields(total, [&](const char* name, auto& sum) {
        List::Fields(toAdd, [&](const char* otherName, const auto& more) {
            // The body is compiled for every pair of fields, so pairs of different types must be
            // dropped at compile time: there is no Add for a series and a single amount.
            if constexpr (std::is_convertible_v<decltype(&sum), decltype(&more)>) {
                if (std::string_view(name) == otherName) Add(sum, more);
            }
        });
    });
}

// Returns the amount in refineries that is too small to be refined and therefore couldn't have been sold.
Fix64 SumUnrefinableOil(const LevelData& data) {
    return Sum<Fix64>(data.Refineries, [](const Refinery& refinery) {
        return refinery.HasRequiredOilSupply() ? Fix64::Zero() : refinery.OilSupply;
    });
}

bool AllOilSold(const Level& level, const LevelStats& stats) {
    const LevelData& data = level.Data();
    const Fix32 margin = level.Config().OilSupplyMargin;
    if (level.AppliesRule(RuleChange::JointsHoldStock)) {
        Container unsold = UnsoldSupply(data, level.ReplayVersion);
        if (!level.AppliesRule(RuleChange::RefineriesHoldStock)) return unsold.Oil < margin;
        // With 12 oil, of which 10 can't be refined, and 1 petrol, 3 is compared with the margin.
        return unsold.Oil - SumUnrefinableOil(data) + unsold.Petrol < margin;
    }
    // The rules require the current tick as the index of this daily series, not the current day.
    const int lastDay = static_cast<int>(stats.DayOilSupply.size()) - 1;
    // The index stops at the last entry: with 90 days, tick 5000 reads entry 89. For an empty
    // series it is 0, and at() throws.
    const int day = std::max(0, std::min(data.CurrentTick, lastDay));
    return stats.DayOilSupply.at(static_cast<size_t>(day)) <= margin;
}

}  // namespace

// Elbows and refineries only count if the replay version includes the respective rule change. A
// change to the holders here also changes who gets the bonus in AllOilSold.
Container UnsoldSupply(const LevelData& data, int replayVersion) {
    Container held;
    const auto add = [&held](const auto& holders) {
        for (const auto& holder : holders) held += holder.Supply;
    };
    add(data.Wagons);
    add(data.Rigs);
    add(data.Silos);
    add(data.SuperSilos);
    if (Includes(replayVersion, RuleChange::JointsHoldStock)) add(data.Elbows);
    if (Includes(replayVersion, RuleChange::RefineriesHoldStock)) {
        for (const Refinery& refinery : data.Refineries) held += refinery.Products();
    }
    return held;
}

// `config` must outlive the statistics, because AddSpillage reads the rules through the stored
// pointer. `totalDays` must not be negative.
LevelStats::LevelStats(const LevelConfig& config, int totalDays)
    : LastDayStatsTracked(-1),
      EarnedFromOilCompany(Buyers),
      EarnedFromPetrolCompany(Buyers),
      OilSoldToCompany(Buyers),
      PetrolSoldToCompany(Buyers),
      DealWithCompany(Buyers),
      config(&config) {
    SpentOnSpeedUpgrade = Zeros(config.RigSpeedPrice.Count());
    // There is one entry fewer than prices, since the first price isn't for an upgrade: three
    // prices allow two upgrades.
    SpentOnSiloUpgrade = Zeros(config.SiloPrice.Count() - 1);
    SpentOnPipe = Zeros(config.PipeUnitPrice.Count());
    SpentOnWagonUpgrade = Zeros(config.WagonUpgradePrice.Count());
    const auto days = static_cast<size_t>(totalDays);
    for (CompanySeries32* series : {&DayOilCompanyPrices, &DayPetrolCompanyPrices, &DayCompanyPriceBoost}) {
        series->assign(Buyers, std::vector<Fix32>(days));
    }
    DayCompanyGas.assign(Buyers, Series(days));
    for (Series* series :
         {&DaySpillage, &DayOilSupply, &DayPetrolSupply, &DayMoney, &DayEarnings, &DaySpendings, &DayProfit}) {
        series->resize(days);
    }
}

Fix64 LevelStats::OilSold() const { return Sum<Fix64>(OilSoldToCompany); }
Fix64 LevelStats::PetrolSold() const { return Sum<Fix64>(PetrolSoldToCompany); }

int64_t LevelStats::CountUnsoldBarrels() const {
    constexpr int64_t Few = 30;
    // As a size_t, -1 is larger than any series, so `held` returns 0 for it.
    const auto day = static_cast<size_t>(LastDayStatsTracked);  // -1 if these are the summed statistics of a campaign
    const auto held = [day](const Series& days) { return day < days.size() ? days[day].Double() : 0; };
    // The sum is truncated before the comparison: 20.4 oil and 10.4 petrol make 30 and return 0,
    // while 20.6 and 10.6 make 31 and return 31.
    const auto barrels = static_cast<int64_t>(held(DayOilSupply) + held(DayPetrolSupply));
    return barrels > Few ? barrels : 0;
}

void LevelStats::AddSpillage(Fix64 spillageAmount, size_t day) {
    if (!config) return;  // statistics read from a save have no rules
    DaySpillage.at(day) += spillageAmount;
    // A negative factor counts as 0, so it can't turn the fine into a credit.
    const Fix64 factor = Fix64::Max(Fix64::Zero(), Fix64(config->SpillageFineFactor));
    // A fine of 0 marks the first spill, which adds the initial fine. That part depends on
    // LastMonth: 6 gives half of it, and 12 or more the full amount.
    if (SpillageFine == 0) {
        const Fix64 months = Fix64(std::clamp(config->LastMonth, 0, 12)) / Fix64(12);
        SpillageFine = Fix32::Mul64(config->SpillageFineFactor, config->SpillageFineInitial) * months * factor;
    }
    SpillageFine += factor * Fix64(config->SpillageFinePerUnit) * spillageAmount;
}

void LevelStats::CalcSpendings() {
    TotalSpendings = Fix64::Zero();
    LevelExpenses::Fields(*this, [this](const char*, const auto& spent) {
        // `spent` is a const reference, so decltype yields const Fix64& for a single amount.
        // Everything else in the list is a series with one entry per tier and has to be summed.
        if constexpr (std::is_same_v<decltype(spent), const Fix64&>)
            TotalSpendings += spent;
        else
            TotalSpendings += Sum<Fix64>(spent);
    });
}

Fix64 LevelBonuses::SumOfBonuses() const {
    Fix64 total;
    Fields(*this, [&](const char*, Fix64 bonus) { total += bonus; });
    return total;
}

// This reads the stored TotalSpendings, so CalcSpendings or Finalize must run first. Losses are
// rounded away from zero: -10.5 becomes -11.
int LevelStats::CalcMoneyEarned() const {
    const Fix64 earned =
        Sum<Fix64>(EarnedFromOilCompany) + Sum<Fix64>(EarnedFromPetrolCompany) + Sum<Fix64>(DealWithCompany);
    return Fix64::FloorToInt(SumOfBonuses() + earned - Interest - SpillageFine - TotalSpendings);
}

void LevelStats::Finalize(const Level& level) {
    const LevelData& data = level.Data();
    const LevelConfig& rules = level.Config();
    if (data.SourceLevelGenConfig && data.SourceLevelGenInput) {
        const LevelGenInput& input = *data.SourceLevelGenInput;
        const Container left = Sum<Container>(data.Wells, [](const Well& well) { return well.Supply; });
        const bool oilGone = left.Oil <= 0;
        // The level must have had oil to begin with, otherwise a level generated without any would
        // earn the bonus for depleting it. The same applies to gas and water below.
        if (oilGone && input.OilSupply > 0) OilDepletedBonus = Fix64(rules.OilDepletedBonus);
        if (left.Gas <= 0 && input.GasSupply > 0) GasDepletedBonus = Fix64(rules.GasDepletedBonus);
        if (left.Water <= 0 && input.WaterSupply > 0) WaterDepletedBonus = Fix64(rules.WaterDepletedBonus);
        // AllOilSold doesn't look into the wells, so they must be empty as well.
        if (oilGone && AllOilSold(level, *this)) AllOilSoldBonus = Fix64(rules.AllOilSoldBonus);
    }
    // The bonus is only taken away here, so it must have been set before.
    if (!HasSold()) EarlyWithdrawalBonus = Fix64::Zero();
    if (HasSold() && Sum<Fix64>(DaySpillage) <= 0) NoSpillageBonus = Fix64(rules.NoSpillageBonus);
    TotalGasToCompanies = Sum<Fix64>(DayCompanyGas, [](const Series& days) { return Sum<Fix64>(days); });
    for (size_t k = 0; k < DayCompanyPriceBoost.size(); ++k) {
        for (size_t day = 0; day < DayCompanyPriceBoost[k].size(); ++day) {
            // Only days with a boost count, but the value kept is that day's oil price, not the
            // boost.
            if (DayCompanyPriceBoost[k][day] <= Fix32::Zero()) continue;
            BestBoostedPrice = Fix32::Max(BestBoostedPrice, DayOilCompanyPrices[k][day]);
        }
    }
    CalcSpendings();
    Finalized = true;
}

// The daily series and TotalSpendings stay as they are, so CalcSpendings has to run after merging
// and before CalcMoneyEarned.
LevelStats& LevelStats::AddStats(const LevelStats& other) {
    AddList<LevelExpenses>(*this, other);
    AddList<LevelBonuses>(*this, other);
    Debt += other.Debt;
    Interest += other.Interest;
    SpillageFine += other.SpillageFine;
    for (Series LevelStats::*series :
         {&LevelStats::EarnedFromOilCompany, &LevelStats::EarnedFromPetrolCompany, &LevelStats::OilSoldToCompany,
          &LevelStats::PetrolSoldToCompany, &LevelStats::DealWithCompany}) {
        Add(this->*series, other.*series);
    }
    return *this;
}

DeepModeLevelStats::DeepModeLevelStats(const LevelConfig& config) : checkpointDistance(config.DeepModeCheckpointDist) {
    // The number of complete checkpoints in the level. Even if there is none, the list gets one entry, for the expenses
    // above the first checkpoint.
    const int count = Fix32::FloorToInt(config.LevelHeight / config.DeepModeCheckpointDist);
    // A height of 950 and a checkpoint distance of 200 give 4 entries.
    CheckpointStats.resize(static_cast<size_t>(std::max(1, count)));
}

int DeepModeLevelStats::GetCurrentCheckpointIndex(Fix32 depth) const {
    const int last = static_cast<int>(CheckpointStats.size()) - 1;
    // With 4 entries and a distance of 200, depth 450 gives 2, while 900 gives 4 and is limited to
    // 3. The constructor creates at least one entry, which keeps the limits in order.
    return std::clamp(Fix32::FloorToInt(depth / checkpointDistance), 0, last);
}

CheckpointStats& DeepModeLevelStats::GetCurrentCheckpointStats(Fix32 depth) {
    return CheckpointStats[static_cast<size_t>(GetCurrentCheckpointIndex(depth))];
}

// Call this once per object: the checkpoints' totals are added to, not reset, so a second call
// would count them twice.
void DeepModeLevelStats::Finalize(const Level& level) {
    const LevelData& data = level.Data();
    const LevelConfig& rules = level.Config();
    TotalSpendings = Fix64::Zero();
    TotalEarnings = EarnedFromCheckpoints;
    DepthTarget = rules.DepthTarget;
    for (size_t k = 0; k < CheckpointStats.size(); ++k) {
        Gushmere::CheckpointStats& e = CheckpointStats[k];
        // Savings through water count both as expenses and as earnings, because the report shows them on both sides.
        e.TotalEarned += e.SavedOnPipesWithWater + e.SavedOnRockDrillingWithWater;
        // With 3 checkpoints reached, entries 0 to 2 get the reward.
        if (static_cast<int>(k) < data.DepthCheckpointReached) e.TotalEarned += rules.DeepModeLayerReward;
        e.TotalSpendings += e.SpentOnPipes + e.SpentOnRockDrilling + e.SavedOnPipesWithWater +
                            e.SavedOnRockDrillingWithWater + e.SpentOnMoles + e.SpentOnScanners;
        TotalSpendings += e.TotalSpendings;
    }
    // The reported depth is a tenth of the level's own: 4200 becomes 420, and the target is
    // compared on that scale.
    DepthReached = data.DepthReached / Fix32(10);
    if (Fix64(DepthReached) >= rules.DepthTarget) {
        DeepModeEndReachedBonus = Fix64(rules.DepthTargetMoneyReward);
    }
    TotalProfit = Fix64(DepthReward);
    MoneyLeft = data.Money;
}

// The whole reward is the bonus that Finalize has set. The previous depth is only stored and
// doesn't affect the result.
int DeepModeLevelStats::CalcDeepModeReward(Fix32 previouslyReachedDepth, const Level& level) {
    PreviouslyReachedDepth = previouslyReachedDepth;
    DepthReward = Fix32::Zero();
    TotalProfit = DeepModeEndReachedBonus;
    MoneyLeft = level.Data().Money;
    return Fix64::FloorToInt(DeepModeEndReachedBonus);
}

}  // namespace Gushmere
