#pragma once
#include <string>
#include <vector>

#include "core/level/LevelStats.hpp"
#include "engine/maths/Geometry.hpp"

namespace Gushmere::Client {

// The content of the report's pages as texts and numbers, without widgets.
class LevelReport {
public:
    // Creates the report from the statistics of a normal level, a deep level, or both. In a campaign, `deduction` is
    // subtracted from the result: the debt to the bank, or the part of a deep level's reward that rivals get.
    // `landPrice` is what the player paid for the land at the auction. The result doesn't include it.
    LevelReport(const LevelStats* stats, const DeepModeLevelStats* deepModeStats, bool isCampaign = false,
                double deduction = 0, double landPrice = 0);

    Fix64 spendings, earnings;
    double profit = 0;
    double refund = 0;  // the refund for the land, which is a part of the profit

    struct Line {
        std::string Caption, Amount;
        Engine::Color Color;
    };
    std::vector<Line> GetSummary() const;  // the amounts are rounded so that their sum is the result
    Line GetResult() const;
    // Whether the level made a loss, not counting the repayment of loans.
    bool IsLoss() const { return RepaysLoan() ? profit + deduction < 0 : profit < 0 && !deepModeStats; }
    bool ShowsDepthScore() const;  // true in deep mode until the bottom is reached
    // Describes what the year earned or lost, including the price of the land and without the repayment of a loan.
    // Empty if this equals the result.
    std::string GetRemark() const;
    double GetYearsProfit() const { return profit + (RepaysLoan() ? deduction : 0) - landPrice; }
    // Returns whether the repayment of a loan was subtracted from the result.
    bool RepaysLoan() const { return stats && isCampaign && deduction > 0; }

    // The sales of a product to one or both buyers.
    struct Sale {
        double Sold = 0, Earned = 0;
        double Price() const { return Sold > 0 ? Earned / Sold : 0; }
    };
    enum class Buyer { Left, Right, Both };
    Sale GetSale(Buyer buyer, bool isPetrol) const;
    // In whole barrels; Both is exactly the sum of Left and Right.
    int64_t GetBarrels(Buyer buyer, bool isPetrol) const;
    // In whole money; the amounts of both products add up to the summary's earnings.
    int GetEarned(Buyer buyer, bool isPetrol) const;
    bool HasPetrol() const { return stats && stats->PetrolSold() > Fix64::Zero(); }
    bool HasRightBuyer() const;  // whether there is a buyer on the right; the first land has none
    int64_t GetUnsoldBarrels() const { return stats ? stats->CountUnsoldBarrels() : 0; }

    struct Spending {
        std::string Name;
        int Amount;  // rounded so that the amounts add up to the summary's expenses
        Engine::Color Fill, Outline;
    };
    std::vector<Spending> GetExpenses() const;  // in the order of the pie chart, without zeros

    struct Series {
        std::string Name;
        std::vector<double> Values;
        Engine::Color Color;
        int Range;                                 // series with the same range share an axis
        static constexpr int FirstPriceRange = 2;  // this and higher ranges contain buyers' prices
        bool IsMoney, IsShown;
    };
    std::vector<Series> GetSeries() const;

    // A mark on the horizontal axis: a month or a checkpoint.
    struct Mark {
        double Fraction;
        std::string Text;
    };
    std::vector<Mark> GetMarks() const;

    std::vector<std::string> GetAchievements() const;

private:
    const LevelStats* stats;
    const DeepModeLevelStats* deepModeStats;
    bool isCampaign;
    double deduction, landPrice;
};

// The vertical axis for one or more series. It always includes 0.
struct GraphAxis {
    double Step = 0.1, LargeStep = 0.5, Bottom = 0, Top = 0;

    // Returns an axis on which all these values fit. For prices, it has half a unit of space above and below.
    static GraphAxis For(const std::vector<const std::vector<double>*>& values, bool isPrice = false);
    double GetFraction(double value) const { return (value - Bottom) / (Top - Bottom); }
};

}  // namespace Gushmere::Client
