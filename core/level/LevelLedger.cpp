#include <algorithm>
#include <cstddef>
#include <memory>

#include "core/level/Level.hpp"
#include "core/level/LevelQuestions.hpp"
#include "core/maths/TMath.hpp"

// Keeps the statistics for a level's report: a row for each day, and the expenses by kind.
namespace Gushmere {

void Level::StartStats() {
    if (IsDeepMode()) {
        DeepModeStats = std::make_unique<DeepModeLevelStats>(config);
        return;
    }
    const int extraDays = Fix32::FloorToInt(config.ExtraDaysFromDiamond);
    Stats = std::make_unique<LevelStats>(config, totalDays + std::max(0, extraDays) + 1);
    Stats->StartingMoney = data->Money;
}

void Level::DoStatsTick() {
    if (!Stats) return;
    const size_t day = GetStatisticsDay();
    if (static_cast<int>(day) <= Stats->LastDayStatsTracked) return;
    Stats->LastDayStatsTracked = static_cast<int>(day);

    const Container held = UnsoldSupply(*data, ReplayVersion);
    Stats->DayOilSupply.at(day) = held.Oil;
    Stats->DayPetrolSupply.at(day) = held.Petrol;

    for (int k = 0; k < data->Companies.Count(); ++k) {
        const Company& company = data->Companies[k];
        const auto column = static_cast<size_t>(k);
        Stats->DayOilCompanyPrices.at(column).at(day) = company.OilPrice();
        Stats->DayPetrolCompanyPrices.at(column).at(day) = company.PetrolPrice();
        Stats->DayCompanyPriceBoost.at(column).at(day) = company.CurrentPriceIncrement();
    }
    const Fix64 money = data->Money - data->LentMoney;
    Stats->DayMoney.at(day) = money;
    Stats->DayProfit.at(day) = money - data->Debt - data->Interest - Stats->SpillageFine;
    if (day == 0) return;
    // These three series are running totals.
    for (LevelStats::Series* series : {&Stats->DaySpillage, &Stats->DaySpendings, &Stats->DayEarnings}) {
        series->at(day) += series->at(day - 1);
    }
}

void Level::ReportPurchase(GamePosition position, Fix64 moneySpent) {
    if (PositionedObjectBought) PositionedObjectBought.Raise(*this, {position, moneySpent});
}

// Pays as much of a price as possible with the money that a lesson has lent to the player. Returns the rest, which the
// player has to pay.
Fix64 Level::TakeOwnPart(Fix64 price) {
    const Fix64 lent = TMath::Clamp(price, Fix64::Zero(), data->LentMoney);
    data->LentMoney -= lent;
    return price - lent;
}

void Level::AddExpense(Fix64 LevelStats::*entry, Fix64 price) {
    price = TakeOwnPart(price);
    if (!Stats) return;
    (*Stats).*entry += price;
    Stats->DaySpendings[GetStatisticsDay()] += price;
}

void Level::AddExpense(LevelStats::Series LevelStats::*entries, int tier, Fix64 price) {
    price = TakeOwnPart(price);
    if (!Stats) return;
    LevelStats::Series& series = (*Stats).*entries;
    if (static_cast<size_t>(tier) < series.size()) series[static_cast<size_t>(tier)] += price;
    Stats->DaySpendings[GetStatisticsDay()] += price;
}

void Level::AddDeepExpense(Fix64 CheckpointStats::*entry, Fix32 depth, Fix64 price) {
    if (DeepModeStats) DeepModeStats->GetCurrentCheckpointStats(depth).*entry += price;
}

// Records the price of a pipe when it is planned. The price is included in the level's totals, but not in the expenses
// of a day.
void Level::AddPipeExpense(Fix64 price, Fix32 depth) {
    const Fix64 ownPart = TakeOwnPart(price);
    if (Stats) Stats->SpentOnPipe[0] += ownPart;
    AddDeepExpense(&CheckpointStats::SpentOnPipes, depth, price);
}

// Returns the current day's index in the statistics. An extra day can lie beyond their end; it is then counted as the
// last day.
size_t Level::GetStatisticsDay() const { return std::min(static_cast<size_t>(currentDay), Stats->DayMoney.size() - 1); }

}  // namespace Gushmere
