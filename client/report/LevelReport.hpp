#pragma once
#include <string>
#include <vector>

#include "core/level/LevelStats.hpp"
#include "engine/maths/Geometry.hpp"

namespace Gushmere::Client {

// What the pages of the report say about a level: texts and numbers, no widgets.
class LevelReport {
public:
    // Either ledger may be missing, not both. A campaign takes something off the result: what was owed to the bank, or
    // the part of a deep level's reward that goes to rivals.
    LevelReport(const LevelStats* stats, const DeepModeLevelStats* deepModeStats, bool isCampaign = false,
                double deduction = 0);

    double spendings = 0, earnings = 0, profit = 0;
    double refund = 0;  // the part of the profit that came back for the land

    struct Line {
        std::string Caption, Amount;
        Engine::Color Color;
    };
    std::vector<Line> GetSummary() const;  // whole amounts that add up to the result
    Line GetResult() const;
    bool IsLoss() const;            // of a year's work, whatever the bank took
    bool CountsDepth() const;       // in the deep, until the bottom is reached
    std::string GetRemark() const;  // what the result leaves out, or what part of it is a loan
    bool LeavesOutLand() const { return stats && isCampaign; }                // that was paid for at the auction
    bool RepaysLoan() const { return stats && isCampaign && deduction > 0; }  // then the loan itself counts as a cost

    // What one buyer, or both, paid for one product.
    struct Sale {
        double Sold = 0, Earned = 0;
        double RoundedEarned = 0;  // to be shown
        double Price() const { return Sold > 0 ? Earned / Sold : 0; }
    };
    enum class Buyer { Left, Right, Both };
    Sale GetSale(Buyer buyer, bool isPetrol) const;
    int64_t GetBarrels(Buyer buyer, bool isPetrol) const;  // whole ones, and both buyers' add up
    bool HasPetrol() const;
    bool HasRightBuyer() const;  // not everywhere: the first land knows only the left one
    int64_t GetUnsoldBarrels() const { return stats ? stats->CountUnsoldBarrels() : 0; }

    struct Spending {
        std::string Name;
        double Amount;
        Engine::Color Fill, Outline;
        double Rounded = 0;  // to be shown: up, like the price that was asked
    };
    std::vector<Spending> GetSpendings() const;  // in the pie's order, none that is 0
    double GetSpent() const;                     // all of them, as shown

    struct Series {
        std::string Name;
        std::vector<double> Values;
        Engine::Color Color;
        int Range;  // series of equal numbers share an axis
        bool IsMoney, IsShown;
    };
    std::vector<Series> GetSeries() const;

    // Along the graphs' lower edge: the months, or the checkpoints that were reached.
    struct Mark {
        double Fraction;
        std::string Text;
    };
    std::vector<Mark> GetMarks() const;

    std::vector<std::string> GetAchievements() const;

private:
    struct Entry {  // a line of the summary; costs are below 0
        std::string Caption;
        double Value;
        const char* Color;
        bool IsWhole = false;  // the others make up for its rounding
    };
    std::vector<Entry> GetEntries() const;
    void RoundToProfit(std::vector<Entry>& entries) const;
    size_t GetReachedCheckpoints() const;

    const LevelStats* stats;
    const DeepModeLevelStats* deepModeStats;
    bool isCampaign;
    double deduction;
};

// The vertical axis of one or several series. It always holds 0.
struct GraphAxis {
    double Step = 0.1, LargeStep = 0.5, Bottom = 0, Top = 0;

    // Prices get half a unit of room above and below.
    static GraphAxis For(const std::vector<const std::vector<double>*>& values, bool isPrice = false);
    double GetFraction(double value) const { return (value - Bottom) / (Top - Bottom); }
};

}  // namespace Gushmere::Client
