#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/maths/Fix.hpp"

namespace Gushmere {

class Level;
struct LevelConfig;

using LevelSeries = std::vector<Fix64>;

// All kinds of expenses. A LevelSeries has one entry per tier. Totals, merging, JSON and stored records are based on
// this list. To add an expense, append it here, and raise `Newest` in BinaryRecords.cpp and give the expense this
// version there.
struct LevelExpenses {
    GUSHMERE_MEMBERS((LevelSeries, SpentOnSpeedUpgrade), (LevelSeries, SpentOnSiloUpgrade), (LevelSeries, SpentOnPipe),
                     (LevelSeries, SpentOnWagonUpgrade), (Fix64, SpentOnRig), (Fix64, SpentOnDrillUpgrade),
                     (Fix64, SpentOnSilo), (Fix64, SpentOnSuperSilo), (Fix64, SpentOnDowser), (Fix64, SpentOnMole),
                     (Fix64, SpentOnScanner), (Fix64, SpentOnElbowClose), (Fix64, SpentOnWagon),
                     (Fix64, SpentOnRefineryConversion))
};

// All bonuses that the mayor pays at the end of a level. The profit, merging, JSON, stored records and the report are
// based on this list. To add a bonus, append it here, raise `Newest` in BinaryRecords.cpp and give the bonus this
// version there. Its text belongs in client/foundation/texts/BonusTexts.cpp.
struct LevelBonuses {
    GUSHMERE_MEMBERS((Fix64, LandLeasePayback), (Fix64, EarlyWithdrawalBonus), (Fix64, OilDepletedBonus),
                     (Fix64, GasDepletedBonus), (Fix64, WaterDepletedBonus), (Fix64, NoSpillageBonus),
                     (Fix64, AllOilSoldBonus))

    Fix64 SumOfBonuses() const;
};

// All expenses and bonuses of a level.
struct LevelAccounts : LevelExpenses, LevelBonuses {
    template <class Self, class Visitor>
    static void Fields(Self& self, Visitor&& visitor) {
        LevelExpenses::Fields(self, visitor);
        LevelBonuses::Fields(self, visitor);
    }
};

// The statistics of a level. Daily series are indexed by the day, beginning with 0, and company series by the buyer's
// index.
struct LevelStats : LevelAccounts {
    using Series = LevelSeries;
    using CompanySeries32 = std::vector<std::vector<Fix32>>;
    using CompanySeries64 = std::vector<std::vector<Fix64>>;

    GUSHMERE_DERIVED_MEMBERS(LevelAccounts, (int32_t, LastDayStatsTracked), (bool, Finalized), (Fix64, Debt),
                             (Fix64, Interest), (Fix64, SpillageFine), (Fix64, StartingMoney),
                             (CompanySeries32, DayOilCompanyPrices), (CompanySeries32, DayPetrolCompanyPrices),
                             (CompanySeries32, DayCompanyPriceBoost), (CompanySeries64, DayCompanyGas),
                             (Series, DaySpillage), (Series, DayOilSupply), (Series, DayPetrolSupply),
                             (Series, DayMoney), (Series, DayEarnings), (Series, DaySpendings), (Series, DayProfit),
                             (Series, EarnedFromOilCompany), (Series, EarnedFromPetrolCompany),
                             (Series, OilSoldToCompany), (Series, PetrolSoldToCompany), (Series, DealWithCompany),
                             (std::string, FoundArtifact), (bool, FoundDiamond), (Fix64, TotalGasToCompanies),
                             (Fix32, BestBoostedPrice), (Fix64, TotalSpendings), (std::vector<uint8_t>, Screenshot),
                             (Fix32, FogUncoverFraction))

    LevelStats() = default;
    LevelStats(const LevelConfig& config, int totalDays);  // keeps a reference to the rules

    Fix64 OilSold() const;
    Fix64 PetrolSold() const;
    // Returns whether anything was sold. Without sales, no bonus is paid for leaving the land tidy. Otherwise, leasing
    // land only to return it would be profitable.
    bool HasSold() const { return OilSold() + PetrolSold() > 0; }

    // Returns the barrels in store on the last recorded day. Small amounts count as 0, since some barrels are always in
    // transit.
    int64_t CountUnsoldBarrels() const;

    void AddSpillage(Fix64 spillageAmount, size_t day);  // records a spill: the day's amount and the fine
    void CalcSpendings();
    int CalcMoneyEarned() const;  // the level's profit, rounded down
    void Finalize(const Level& level);
    LevelStats& AddStats(const LevelStats& other);

    GUSHMERE_SHOW_ANSWERS(OilSold, PetrolSold)

private:
    const LevelConfig* config = nullptr;
};

struct CheckpointStats {
    GUSHMERE_MEMBERS((Fix64, SpentOnPipes), (Fix64, SpentOnRockDrilling), (Fix64, SavedOnPipesWithWater),
                     (Fix64, SavedOnRockDrillingWithWater), (Fix64, SpentOnMoles), (Fix64, SpentOnScanners),
                     (Fix32, DynamitesUsed), (Fix64, TotalSpendings), (Fix64, TotalEarned))
};

// The statistics of a deep level, with one entry per checkpoint.
struct DeepModeLevelStats {
    GUSHMERE_MEMBERS((std::vector<Gushmere::CheckpointStats>, CheckpointStats), (Fix64, EarnedFromCheckpoints),
                     (Fix64, TotalProfit), (Fix64, MoneyLeft), (Fix64, TotalSpendings), (Fix64, TotalEarnings),
                     (Fix64, DepthTarget), (Fix64, DeepModeEndReachedBonus), (Fix32, DepthReward),
                     (Fix32, DepthReached), (Fix32, PreviouslyReachedDepth))

    explicit DeepModeLevelStats(const LevelConfig& config);

    int GetCurrentCheckpointIndex(Fix32 depth) const;  // always a valid index
    Gushmere::CheckpointStats& GetCurrentCheckpointStats(Fix32 depth);
    void Finalize(const Level& level);
    int CalcDeepModeReward(Fix32 previouslyReachedDepth, const Level& level);

private:
    Fix32 checkpointDistance;
};

}  // namespace Gushmere
