#pragma once
#include <algorithm>
#include <cmath>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <type_traits>

#include "client/report/LevelReport.hpp"
#include "core/level/Replay.hpp"
#include "tests/client/journeys/Life.hpp"

// Checks the money in a running level: the ledger must contain every change, no pipe may cost less than the lowest
// possible price, only obstacles may stop pipes, closed valves must hold back water, and the parts of the report must
// add up.
class Cashier {
public:
    explicit Cashier(Life& life) : life(life) {}

    void Open(std::shared_ptr<Gushmere::Level> opened) {
        events.End();
        level = std::move(opened);
        inRock.clear();
        BeginBooks();
        if (IsOld()) return;
        for (auto& pipe : level->Data().Pipes) Follow(pipe);
        events += level->PipeCreated.Subscribe([this](auto&, const auto& args) { Follow(args.Pipe); });
    }
    void Look() {
        if (IsOld()) return;
        // Demonstrations in lessons cost no money, so the test starts its calculation again from the current amount.
        if (!level->ReplayRecordingEnabled) BeginBooks();
        const double money = GetMoney(), books = start + GetIncome() - GetExpenses();
        if (std::abs(books - money) > 2) {
            life.Fault(
                "the player's money doesn't match the level's statistics",
                "$" + std::to_string(money) + " instead of $" + std::to_string(books) + ", spent on" + NameExpenses());
            start += money - books;
        }
        CompareWithBefore();
    }
    // Checks the final report. Must be called when the level is over.
    void ReadReport() {
        using Gushmere::Client::LevelReport;
        if (!level->Stats) return;
        const LevelReport report(level->Stats.get(), nullptr);
        double parts = 0;
        for (const LevelReport::Spending& part : report.GetExpenses()) parts += part.Amount;
        if (std::abs(parts - report.spendings.Double()) >= 1) {
            life.Fault("the expenses in the report don't add up to their total", "spent on" + NameExpenses());
        }
    }

private:
    // Returns whether the level uses the rules of an older version, including their errors.
    bool IsOld() const { return level->ReplayVersion < Gushmere::Level::LATEST_REPLAY_VERSION; }
    double GetMoney() const { return (level->Data().Money - level->Data().LentMoney).Double(); }
    void BeginBooks() {
        start = GetMoney() - GetIncome() + GetExpenses();
        spent.reset();
    }

    static double Sum(const Gushmere::LevelSeries& series) {
        double all = 0;
        for (const auto& one : series) all += one.Double();
        return all;
    }
    double GetIncome() const {
        double income = 0;  // Starts with the loans and repair costs, because the statistics don't contain them.
        if (level->Replay) {
            for (const auto& one : level->Replay->Commands) {
                if (one.CommandID == Gushmere::CommandIDs::CHEATMONEY) income += one.Arguments.at(0).Double();
                if (one.CommandID == Gushmere::CommandIDs::REFINERYREPAIR)
                    income -= level->Config().RefineryRepairCost.Double();
            }
        }
        const auto& data = level->Data();
        if (const auto* deep = level->DeepModeStats.get()) {
            return income + deep->EarnedFromCheckpoints.Double() +
                   data.PickedUpGems * level->Config().DeepModeGemReward.Double();
        }
        if (!level->Stats) return income;
        const auto& books = *level->Stats;
        return income + Sum(books.EarnedFromOilCompany) + Sum(books.EarnedFromPetrolCompany) +
               Sum(books.DealWithCompany) + data.Debt.Double();
    }
    double GetExpenses() const {
        if (const auto* deep = level->DeepModeStats.get()) {
            Gushmere::Fix64 all;
            for (const auto& one : deep->CheckpointStats) {
                all += one.SpentOnPipes + one.SpentOnRockDrilling + one.SpentOnMoles + one.SpentOnScanners -
                       one.SavedOnPipesWithWater;
            }
            return all.Double();
        }
        // Without statistics, the expenses are derived from the remaining money.
        if (!level->Stats) return start + GetIncome() - GetMoney();
        auto books = *level->Stats;
        books.CalcSpendings();
        return books.TotalSpendings.Double();
    }
    std::string NameExpenses() const {
        std::string all;
        if (!level->Stats) return all;
        Gushmere::LevelExpenses::Fields(*level->Stats, [&](const char* name, const auto& expense) {
            if constexpr (std::is_same_v<decltype(expense), const Gushmere::Fix64&>) {
                if (expense != 0) all += " " + std::string(name);
            } else {
                for (const auto& one : expense) {
                    if (one != 0) all += " " + std::string(name);
                }
            }
        });
        return all;
    }

    // Returns the lowest possible cost of the existing pipes, assuming that water was available everywhere.
    double GetLeastPrice() const {
        const auto& rules = level->Config();
        const double saved = 1 - rules.DrillWaterCostMultiplier.Double();
        const auto unit = [&](int tier) { return rules.PipeUnitPrice[tier].Double(); };
        double all = 0;
        for (const auto& pipe : level->Data().Pipes) {
            if (pipe.Destroyed) continue;
            double price = unit(0) * (1 - saved);
            for (int tier = 0; tier < pipe.Tier; ++tier) price += unit(tier + 1) - unit(tier) * saved;
            all += price * pipe.Length.Double();
        }
        for (const auto& elbow : level->Data().Elbows) {
            if (elbow.Destroyed) continue;
            const bool isBought = elbow.CompanyIndex == -1 && elbow.RigIndex == -1 && elbow.RefineryIndex == -1;
            if (isBought) all += rules.ElbowPrice.Double();
            // The price of closing a valve is refunded when the valve opens.
            if (elbow.Closed && !elbow.Done) all += rules.ElbowWrapPrice.Double();
        }
        return all;
    }
    // Checks that new pipes and joints have cost at least the lowest possible price.
    void CompareWithBefore() {
        // No check is possible, because lent money may pay for pipes.
        if (level->Data().LentMoney > 0) return spent.reset();
        const auto& rules = level->Config();
        int drills = 0;  // how often pipes were drilled; each drilling rounds the price down
        for (const auto& pipe : level->Data().Pipes) {
            if (pipe.Destroyed) continue;
            if (!pipe.Done || pipe.Upgrading) return;
            drills += 1 + pipe.Tier;
        }
        const double stroke =
            (rules.PipeDrillSpeed.AtOrLast(99) * rules.DrillWaterSpeedMultiplier * rules.TickDelay).Double();
        const double rounding = drills * stroke * (1 - rules.DrillWaterCostMultiplier.Double()) *
                                std::max(1.0, rules.PipeUnitPrice[0].Double());
        const double now = start + GetIncome() - GetMoney() - GetLeastPrice() + savedInRock + rounding;
        if (now < spent.value_or(now) - 1)
            life.Fault("pipes cost less than the lowest possible price", "by $" + std::to_string(*spent - now));
        spent = now;
    }

    void Follow(Gushmere::Pipe& pipe) {
        using Gushmere::EventArgs::PipeCollisionEventArgs;
        const auto expect = [this](auto& hit, const char* what, auto isThere) {
            events += hit.Subscribe([=, this](Gushmere::Level& in, const PipeCollisionEventArgs& args) {
                if (!isThere(in, args.CollisionPosition))
                    life.Fault("a pipe stopped at an obstacle that isn't there", what);
            });
        };
        const auto hasRock = [](Gushmere::Level& in, Gushmere::GamePosition at) {
            return RockAt(in.Data(), at) && !WellAt(in.Data(), at);
        };
        expect(pipe.HitRock, "rock", hasRock);
        expect(pipe.HitLava, "lava", [](auto& in, auto at) { return LavaAt(in.Data(), at) && !WellAt(in.Data(), at); });
        expect(pipe.CantAffordDrillRock, "rock that is too expensive",
               [=](auto& in, auto at) { return hasRock(in, at) && in.Config().RockDrillingCost > 0; });
        events += pipe.PipeProgressed.Subscribe([this](Gushmere::Level& in, const auto& args) {
            const bool isShut = args.Pipe.StartElbow().Closed || !in.DeepModeUsingWater();
            if (isShut && args.ConsumingWater)
                life.Fault("a pipe was drilled with water although its valve was closed");
            if (args.DrillingRock) inRock.insert(args.Pipe.index);
            if (!args.ConsumingWater || !inRock.contains(args.Pipe.index)) return;
            // Drilling with water saves the same amount of money per second in rock as elsewhere. But drilling takes
            // longer in rock, so more is saved in total.
            const auto& rules = in.Config();
            const double price = (rules.PipeUnitPrice[0] * args.ProgressedLength * args.Pipe.Length).Double();
            savedInRock += price * (1 - rules.DrillWaterCostMultiplier.Double()) *
                           (1 / rules.RockDrillingSpeedMultiplier.Double() - 1);
        });
    }

    Life& life;
    std::shared_ptr<Gushmere::Level> level;
    double start = 0, savedInRock = 0;
    std::set<int> inRock;         // indices of pipes that have passed through rock
    std::optional<double> spent;  // what the pipes cost beyond their minimum price, at the last check
    Base::Subscriptions events;
};
