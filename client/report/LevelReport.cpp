#include "client/report/LevelReport.hpp"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <utility>

#include "base/Format.hpp"
#include "client/foundation/looks/Palettes.hpp"
#include "client/foundation/texts/BonusTexts.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"

namespace Gushmere::Client {
namespace {

Engine::Color GetColor(const std::string& name) { return Palettes::Instance()->Get("level", name); }

// Rounds a list of amounts so that what is shown adds up: each of them becomes the change of the rounded total, which
// differs from the exact amount by less than 2. The total starts with the refund for the land and the fine, because the
// level has already shown those in whole money.
class RoundedTotal {
public:
    explicit RoundedTotal(const LevelStats* stats) {
        if (!stats) return;
        total = stats->LandLeasePayback - stats->SpillageFine;
        shown = Fix64::FloorToInt(stats->LandLeasePayback) - GetShownFine(*stats);
    }
    int Add(Fix64 amount) {
        if (amount == Fix64::Zero()) return 0;
        total += amount;
        const int before = std::exchange(shown, Fix64::FloorToInt(total));
        return shown - before;
    }

private:
    Fix64 total;
    int shown = 0;
};

template <class T>
std::vector<double> ToDoubles(const std::vector<T>& values, size_t count) {
    std::vector<double> doubles;
    for (size_t i = 0; i < std::min(count, values.size()); ++i) doubles.push_back(values[i].Double());
    return doubles;
}

}  // namespace

LevelReport::LevelReport(const LevelStats* stats, const DeepModeLevelStats* deepModeStats, bool isCampaign,
                         double deduction, double landPrice)
    : stats(stats),
      deepModeStats(deepModeStats),
      isCampaign(isCampaign),
      deduction(deduction),
      landPrice(stats ? landPrice : 0) {
    if (stats) {
        spendings = stats->TotalSpendings;
        earnings = Sum<Fix64>(stats->EarnedFromOilCompany) + Sum<Fix64>(stats->EarnedFromPetrolCompany);
        profit = stats->CalcMoneyEarned() - deduction;
        refund = Fix64::FloorToInt(stats->LandLeasePayback);
    } else if (deepModeStats) {
        profit = deepModeStats->TotalProfit.Double() - deduction;
    }
}

std::vector<LevelReport::Line> LevelReport::GetSummary() const {
    std::vector<Line> lines;
    RoundedTotal total(stats);
    const auto add = [&](std::string caption, Fix64 value, const char* color) {
        lines.push_back({std::move(caption), FormatMoney(total.Add(value)), GetColor(color)});
    };
    const auto addIfAny = [&](std::string caption, Fix64 value, const char* color) {
        if (value != Fix64::Zero()) add(std::move(caption), value, color);
    };
    const auto text = [](const char* key) { return Localization::GetString(key); };
    if (stats) {
        add(text("earnings"), earnings, "SummaryText");
        add(text("spendings"), -spendings, "SummaryText");
    } else if (deepModeStats) {
        const DeepModeLevelStats& deep = *deepModeStats;
        const auto depth = [](double value) { return std::to_string(static_cast<int>(std::floor(value))); };
        if (isCampaign) {
            const bool isReached =
                deep.DeepModeEndReachedBonus > Fix64::Zero() || Fix64(deep.DepthReached) >= deep.DepthTarget;
            add(Localization::GetString(isReached ? "deepmode_goal_reached" : "deepmode_goal_missed",
                                        {"depth", depth(deep.DepthTarget.Double())}),
                deep.DeepModeEndReachedBonus, "SummaryText");
        } else {
            add(Localization::GetString("deepmode_depth", {"depth", depth(deep.DepthReached.Double())}),
                Fix64(deep.DepthReward), "SummaryText");
            if (deep.DepthReached.Double() > deep.DepthTarget.Double())
                add(text("deepmode_money_left"), deep.MoneyLeft, "SummaryText");
        }
    }
    if (stats) addIfAny(text("interest"), -stats->Interest, "SummaryText");
    if (isCampaign) addIfAny(text(stats ? "bank_debt" : "deepmode_shared"), Fix64(-deduction), "SummaryText");
    if (stats) {
        for (ShownBonus& bonus : ListBonuses(*stats)) {
            if (bonus.IsRefund)
                lines.push_back({std::move(bonus.Text), FormatMoney(refund), GetColor("SummaryText")});
            else
                add(std::move(bonus.Text), Fix64(bonus.Amount), "SummaryBonus");
        }
    }
    if (deepModeStats && !isCampaign)  // in campaigns, the report lists this bonus as the reward for the goal
        addIfAny(text("bonus_for_deep_mode_reached_end"), deepModeStats->DeepModeEndReachedBonus, "SummaryBonus");
    if (stats) {
        if (const int fine = GetShownFine(*stats))
            lines.push_back({text("spillage_fine"), FormatMoney(-fine), GetColor("SummaryLoss")});
        for (size_t i = 0; i < stats->DealWithCompany.size(); ++i)
            addIfAny(text(i == 0 ? "summary_deal_left" : "summary_deal_right"), stats->DealWithCompany[i],
                     "SummaryBonus");
    }
    return lines;
}

bool LevelReport::ShowsDepthScore() const {
    return deepModeStats && !isCampaign && Fix64(deepModeStats->DepthReached) < deepModeStats->DepthTarget;
}

// Returns the profit or loss. Repaying a loan isn't a loss, because the player had received the money before.
LevelReport::Line LevelReport::GetResult() const {
    if (ShowsDepthScore()) {
        const int depth = Fix32::FloorToInt(deepModeStats->DepthReached);
        return {Localization::GetString("deepmode_result"),
                Localization::GetString("show_depth", {"depth", std::to_string(depth)}), GetColor("SummaryText")};
    }
    if (RepaysLoan())
        return {Localization::GetString(profit < 0 ? "purse_loses" : "purse_gains"), FormatMoney(std::abs(profit)),
                GetColor(IsLoss() ? "SummaryLoss" : "SummaryText")};
    if (IsLoss()) return {Localization::GetString("loss"), FormatMoney(-profit), GetColor("SummaryLoss")};
    const char* caption = refund <= 0 ? "profit" : profit > refund ? "profit_and_refund" : "refund_only";
    return {Localization::GetString(caption), FormatMoney(profit), GetColor("SummaryText")};
}

std::string LevelReport::GetRemark() const {
    if (!RepaysLoan() && landPrice <= 0) return {};
    const bool isLost = GetYearsProfit() < 0;
    const char* key = RepaysLoan() ? (isLost ? "land_lost_before_loan" : "land_earned_before_loan")
                                   : (isLost ? "land_lost_after_price" : "land_earned_after_price");
    return Localization::GetStringWithOptionalValues(
        key, {"amount", FormatMoney(std::abs(GetYearsProfit())), "price", FormatMoney(landPrice)});
}

bool LevelReport::HasRightBuyer() const {
    const auto hasPrice = [this](size_t buyer) {
        const auto& prices = stats->DayOilCompanyPrices;
        return buyer < prices.size() &&
               std::ranges::any_of(prices[buyer], [](Fix32 one) { return one > Fix32::Zero(); });
    };
    // The right buyer is also shown if there are no daily prices, for example in a total over several years.
    return !stats || GetSale(Buyer::Right, false).Sold > 0 || hasPrice(1) || !hasPrice(0);
}

LevelReport::Sale LevelReport::GetSale(Buyer buyer, bool isPetrol) const {
    if (!stats) return {};
    const auto& sold = isPetrol ? stats->PetrolSoldToCompany : stats->OilSoldToCompany;
    const auto& earned = isPetrol ? stats->EarnedFromPetrolCompany : stats->EarnedFromOilCompany;
    if (buyer == Buyer::Both) return {Sum<Fix64>(sold).Double(), Sum<Fix64>(earned).Double()};
    const auto i = static_cast<size_t>(buyer);
    return {i < sold.size() ? sold[i].Double() : 0, i < earned.size() ? earned[i].Double() : 0};
}

int64_t LevelReport::GetBarrels(Buyer buyer, bool isPetrol) const {
    if (buyer == Buyer::Both) return GetBarrels(Buyer::Left, isPetrol) + GetBarrels(Buyer::Right, isPetrol);
    return static_cast<int64_t>(Base::Round(GetSale(buyer, isPetrol).Sold));
}

int LevelReport::GetEarned(Buyer buyer, bool isPetrol) const {
    if (buyer == Buyer::Both) return GetEarned(Buyer::Left, isPetrol) + GetEarned(Buyer::Right, isPetrol);
    if (!stats) return 0;
    RoundedTotal total(stats);
    for (const bool petrol : {false, true}) {
        const LevelStats::Series& sales = petrol ? stats->EarnedFromPetrolCompany : stats->EarnedFromOilCompany;
        for (size_t i = 0; i < sales.size(); ++i) {
            const int earned = total.Add(sales[i]);
            if (petrol == isPetrol && i == static_cast<size_t>(buyer)) return earned;
        }
    }
    return 0;
}

std::vector<LevelReport::Spending> LevelReport::GetExpenses() const {
    std::vector<Spending> spent;
    if (!stats) return spent;
    RoundedTotal total(stats);
    total.Add(earnings);  // the summary also subtracts the expenses from the earnings
    const auto add = [&](const std::string& key, Fix64 amount, const std::string& kind) {
        if (amount == 0) return;
        spent.push_back({Localization::GetString(key), -total.Add(-amount), GetColor("Excerpt" + kind + "Fill"),
                         GetColor("Excerpt" + kind + "Outline")});
    };
    const auto addTiers = [&](const std::string& key, const LevelStats::Series& tiers, const std::string& kind) {
        for (size_t i = 0; i < tiers.size(); ++i) add(key + std::to_string(i + 2), tiers[i], kind);
    };
    add("excerpt_spending_wagon", stats->SpentOnWagon, "Wagon");
    addTiers("excerpt_spending_wagon_", stats->SpentOnWagonUpgrade, "Wagon");
    add("excerpt_spending_scanner", stats->SpentOnScanner, "Scanner");
    add("excerpt_spending_dowser", stats->SpentOnDowser, "Dowser");
    add("excerpt_spending_mole", stats->SpentOnMole, "Mole");
    add("excerpt_spending_silo", stats->SpentOnSilo, "Silo");
    addTiers("excerpt_spending_silo_", stats->SpentOnSiloUpgrade, "Silo");
    add("excerpt_spending_supersilo", stats->SpentOnSuperSilo, "Silo");
    add("excerpt_spending_refinery", stats->SpentOnRefineryConversion, "Silo");
    add("excerpt_spending_rig_rocks", stats->SpentOnDrillUpgrade, "Rig");
    addTiers("excerpt_spending_rig_speed_", stats->SpentOnSpeedUpgrade, "Rig");
    add("excerpt_spending_rig", stats->SpentOnRig, "Rig");
    add("excerpt_spending_elbow_wrap", stats->SpentOnElbowClose, "Rig");
    // The sum for wider pipes is rounded up, as the price of a single one was in the level. The many other pipes make
    // up the difference.
    Fix64 left = Sum<Fix64>(stats->SpentOnPipe);
    for (size_t i = stats->SpentOnPipe.size(); i-- > 0;) {
        const Fix64 sum = i > 0 ? std::min(left, Fix64(-Fix64::FloorToInt(-stats->SpentOnPipe[i]))) : left;
        add(i > 0 ? "excerpt_spending_pipe_" + std::to_string(i + 1) : "excerpt_spending_pipe", sum, "Pipe");
        left -= sum;
    }
    return spent;
}

std::vector<LevelReport::Series> LevelReport::GetSeries() const {
    std::vector<Series> series;
    const auto add = [&](const char* key, std::vector<double> values, const char* color, int range, bool isMoney = true,
                         bool isShown = false) {
        series.push_back({Localization::GetString(key), std::move(values), GetColor(color), range, isMoney, isShown});
    };
    if (stats) {
        const auto days = static_cast<size_t>(stats->LastDayStatsTracked) + 1;
        const auto ofBuyer = [&](const LevelStats::CompanySeries32& prices, size_t buyer) {
            return buyer < prices.size() ? ToDoubles(prices[buyer], days) : std::vector<double>{};
        };
        const bool petrol = HasPetrol();
        add("excerpt_graph_supply", ToDoubles(stats->DayOilSupply, days), "GraphSupply", 0, false);
        add("excerpt_graph_spilled", ToDoubles(stats->DaySpillage, days), "GraphSpilled", 0, false);
        add("excerpt_graph_money", ToDoubles(stats->DayMoney, days), "GraphMoney", 1);
        add("excerpt_graph_earned", ToDoubles(stats->DayEarnings, days), "GraphEarned", 1);
        add("excerpt_graph_spent", ToDoubles(stats->DaySpendings, days), "GraphSpent", 1);
        add("excerpt_graph_score", ToDoubles(stats->DayProfit, days), "GraphScore", 1, true, true);
        add(petrol ? "excerpt_graph_left_oil" : "excerpt_graph_left", ofBuyer(stats->DayOilCompanyPrices, 0),
            "GraphLeft", 2);
        if (HasRightBuyer())
            add(petrol ? "excerpt_graph_right_oil" : "excerpt_graph_right", ofBuyer(stats->DayOilCompanyPrices, 1),
                "GraphRight", 2);
        if (petrol) {
            add("excerpt_graph_left_petrol", ofBuyer(stats->DayPetrolCompanyPrices, 0), "GraphLeftPetrol", 3);
            add("excerpt_graph_right_petrol", ofBuyer(stats->DayPetrolCompanyPrices, 1), "GraphRightPetrol", 3);
        }
    } else if (deepModeStats) {
        const auto each = [&](Fix64 CheckpointStats::*entry) {
            std::vector<double> values;
            for (const CheckpointStats& one : deepModeStats->CheckpointStats) values.push_back((one.*entry).Double());
            return values;
        };
        add("excerpt_graph_deep_pipes", each(&CheckpointStats::SpentOnPipes), "GraphPipes", 0);
        add("excerpt_graph_deep_moles", each(&CheckpointStats::SpentOnMoles), "GraphMoles", 0);
        add("excerpt_graph_deep_scanners", each(&CheckpointStats::SpentOnScanners), "GraphScanners", 0);
        add("excerpt_graph_earned", each(&CheckpointStats::TotalEarned), "GraphEarned", 0, true, true);
        add("excerpt_graph_spent", each(&CheckpointStats::TotalSpendings), "GraphSpent", 0, true, true);
        add("excerpt_graph_deep_save_pipes", each(&CheckpointStats::SavedOnPipesWithWater), "GraphSavedOnPipes", 0);
        add("excerpt_graph_deep_save_rocks", each(&CheckpointStats::SavedOnRockDrillingWithWater), "GraphSavedOnRocks",
            0);
        add("excerpt_graph_deep_rock_drill", each(&CheckpointStats::SpentOnRockDrilling), "GraphSpentOnRocks", 0);
    }
    return series;
}

std::vector<LevelReport::Mark> LevelReport::GetMarks() const {
    std::vector<Mark> marks;
    if (stats) {
        using namespace std::chrono;
        const int days = stats->LastDayStatsTracked + 1;
        for (unsigned m = 1; m <= 12; ++m) {
            const int start = (sys_days{year{1901} / m / 1} - sys_days{year{1901} / 1 / 1}).count();
            if (start < days)
                marks.push_back({double(start) / days, Localization::GetString("month_" + std::to_string(m))});
        }
    } else if (deepModeStats) {
        constexpr size_t most = 12;
        const size_t count = deepModeStats->CheckpointStats.size(), step = (count + most - 1) / most;
        for (size_t i = 0; i < count; i += step) {
            marks.push_back({double(i) / double(count), std::to_string(i + 1)});
        }
    }
    return marks;
}

std::vector<std::string> LevelReport::GetAchievements() const {
    std::vector<std::string> earned;
    for (const int least : {10000, 25000, 50000, 100000}) {
        if (profit - refund >= least) earned.push_back("ach_level_profit_" + std::to_string(least));
    }
    if (stats && stats->OilDepletedBonus > Fix64::Zero()) earned.push_back("ach_bonus_oil_depleted");
    if (stats && stats->SpillageFine >= Fix64(10000)) earned.push_back("ach_level_spillage_10000");
    return earned;
}

GraphAxis GraphAxis::For(const std::vector<const std::vector<double>*>& values, bool isPrice) {
    double bottom = 0, top = 0;
    for (const auto* one : values) {
        for (const double value : *one) {
            bottom = std::min(bottom, value);
            top = std::max(top, value);
        }
    }
    if (isPrice) {
        bottom -= 0.5;
        top += 0.5;
    }
    // Chooses round distances between the lines. The large step is the greatest number of the form 1, 2 or 5 times a
    // power of ten that fits into the range. It is divided into four or five small steps.
    GraphAxis axis;
    const double range = top - bottom;
    if (range >= 1) {
        double power = 1;
        while (power * 10 <= range) power *= 10;
        const int first = range >= 5 * power ? 5 : range >= 2 * power ? 2 : 1;
        axis.LargeStep = first * power;
        axis.Step = axis.LargeStep / (first == 2 ? 4 : 5);
    }
    const double below = std::ceil(-bottom / axis.Step);
    axis.Bottom = -axis.Step * std::trunc(below < 1 ? 1 : std::min(below, std::max(-bottom, 0.0)));
    axis.Top = axis.Step * (std::floor(top / axis.Step) + 1);
    return axis;
}

}  // namespace Gushmere::Client
