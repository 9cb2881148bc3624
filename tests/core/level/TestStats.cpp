/*
 * Checks how LevelStats adds up fines, earnings and expenses. The first cases fill the fields by
 * hand, while the later ones let a level without wells or wagons run to its end and read the
 * statistics it collected. CalcSpendings has to run after the expenses have changed and before a
 * total is read.
 */
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"

using namespace Gushmere;
using Testing::BareLevel;
using Testing::ClassicRules;

TEST_CASE("the first spill costs a part of the basic fine, the rest depends on the amount") {
    LevelConfig rules = ClassicRules();
    rules.SpillageFineFactor = Fix32(1);
    rules.SpillageFineInitial = Fix32(1000);
    rules.SpillageFinePerUnit = Fix32(2);
    rules.LastMonth = 6;
    LevelStats stats(rules, 10);
    stats.AddSpillage(Fix64(3), 2);
    // The sum is 500 of the initial 1000, plus 3 units at 2 each. The next spill adds just 1 * 2,
    // because the initial part is charged once.
    CHECK(stats.SpillageFine == 506);
    stats.AddSpillage(Fix64(1), 2);
    CHECK(stats.SpillageFine == 508);
    CHECK(stats.DaySpillage[2] == 4);

    // A negative factor switches off the whole fine, including the initial part.
    rules.SpillageFineFactor = Fix32(-1);
    LevelStats free(rules, 10);
    free.AddSpillage(Fix64(3), 2);
    CHECK(free.SpillageFine == 0);
}

TEST_CASE("the profit is the earnings minus the expenses, rounded down") {
    LevelStats stats(ClassicRules(), 10);
    stats.EarnedFromOilCompany = {Fix64(100), Fix64(50)};
    stats.NoSpillageBonus = Fix64(20);
    stats.SpentOnPipe = {Fix64(30), Fix64(40), Fix64(0)};
    stats.SpentOnRig = Fix64(100.5);
    stats.StartingMoney = Fix64(5000);
    stats.Debt = Fix64(5000);
    stats.CalcSpendings();
    // The earnings are 100 + 50 + 20 = 170 and the expenses 30 + 40 + 100.5 = 170.5. The result of
    // -0.5 is rounded down, not towards zero. Starting money and debt don't count.
    CHECK(stats.CalcMoneyEarned() == -1);

    LevelStats other;
    other.SpentOnPipe = {Fix64(1), Fix64(1), Fix64(1), Fix64(1)};
    other.SpentOnRig = Fix64(1);
    stats.AddStats(other);
    // The longer series decides the length: its fourth value is kept, although the first series
    // had three.
    CHECK(stats.SpentOnPipe == LevelStats::Series{Fix64(31), Fix64(41), Fix64(1), Fix64(1)});
    CHECK(stats.SpentOnRig == Fix64(101.5));
    stats.CalcSpendings();
    // The total is calculated anew and not added to the former 170.5: 31 + 41 + 1 + 1 + 101.5.
    CHECK(stats.TotalSpendings == Fix64(175.5));
}

TEST_CASE("a clean level earns its bonus, and statistics of several days are added") {
    const auto level = BareLevel(ClassicRules());
    for (int day = 0; day < 3; ++day) {
        level->Data().Companies[0].Supply.Oil = Fix64(10);
        while (level->CurrentDay() == day) level->DoTick();
    }
    // Daily earnings are running totals. The 10 units given to the buyer each day bring 20, so the
    // second day ends at 40 and the third at 60.
    CHECK(level->Stats->DayEarnings[1] == 40);
    CHECK(level->Stats->DayEarnings[2] == 60);
    // DayMoney contains the money at the beginning of the day. The level has earned 20 since then.
    CHECK(level->Stats->DayMoney[2] == level->Data().Money - 20);
    while (!level->Data().Done) level->DoTick();
    CHECK(level->Stats->NoSpillageBonus == level->Config().NoSpillageBonus);
    CHECK(level->Stats->OilDepletedBonus == 0);  // no bonus, because the level contained no oil to deplete
}

TEST_CASE("unused land pays nothing when it is returned") {
    const auto level = BareLevel(ClassicRules());
    level->DoTick();
    level->RevokeLease();
    while (!level->Data().Done) level->DoTick();
    CHECK(level->Stats->CalcMoneyEarned() == 0);
}
