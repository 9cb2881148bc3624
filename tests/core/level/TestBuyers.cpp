/*
 * Checks how a level's buyers handle deliveries, prices, deals and product switches, and how the
 * player's loans add up. A test builds a level from a set of rules, writes supplies or money
 * straight into its data, and lets time pass tick by tick. The effects then show in that data, in
 * the statistics and in events. Money is usually read before an action and compared afterwards, so
 * an unexpected extra payment would fail the check too.
 */
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"

using namespace Gushmere;
using Testing::BareLevel;
using Testing::ClassicRules;
using Testing::Ticks;

TEST_CASE("buyers pay their own price for each delivery") {
    const auto level = BareLevel(ClassicRules());
    const Fix64 money = level->Data().Money;
    Company& left = level->Data().Companies[0];
    // The order is oil, gas, water, petrol. The payment is 10 * 2 + 4 * 2 + 5 * 3 = 43, and water
    // counts as oil in the statistics: 10 + 4 = 14.
    left.Supply = {Fix64(10), Fix64::Zero(), Fix64(4), Fix64(5)};
    Fix32 told;
    const auto listen = left.CompanySoldOil.Subscribe([&](auto&, const auto& sale) { told += sale.MoneyEarned; });
    level->DoTick();
    // The buyer pays 2 for oil and 3 for petrol. Water has the price of the product that the buyer currently wants,
    // which is oil here.
    CHECK(level->Data().Money == money + 43);
    CHECK(told == 43);
    CHECK(left.Supply == Container::Empty());
    CHECK(level->Stats->OilSoldToCompany[0] == 14);
    CHECK(level->Stats->EarnedFromPetrolCompany[0] == 15);
}

TEST_CASE("gas is accepted without payment and raises the prices, which fall again without it") {
    const auto level = BareLevel(ClassicRules());
    Company& right = level->Data().Companies[1];
    right.Supply.Gas = Fix64(50000);  // a number that exceeds the range of a Fix32
    Ticks(*level, 40);
    CHECK(right.Supply.Gas < 50000);
    CHECK(right.Supply.Gas > 49900);
    CHECK(right.OilPriceIncrement > Fix32::Zero());
    const Fix32 boosted = right.OilPrice();
    right.Supply.Gas = Fix64::Zero();
    Ticks(*level, 40);
    CHECK(right.OilPrice() < boosted);
    // The increment wears off gradually, but it has to reach exactly zero instead of leaving a
    // tiny remainder.
    Ticks(*level, 2000);
    CHECK(right.OilPriceIncrement == 0);
}

TEST_CASE("one deal per level, worth less each month") {
    const auto level = BareLevel(ClassicRules());
    const Fix64 money = level->Data().Money;
    CHECK(level->CompanyCurrentDeal() == 1000);
    while (level->CurrentDate().Month < 3) level->DoTick();
    CHECK(level->CompanyCurrentDeal() == 700);
    level->CompanyTakeDeal(level->Data().Companies[1]);
    // This call has no effect, because the level's deal is already taken: money rises by 700 in
    // total.
    level->CompanyTakeDeal(level->Data().Companies[0]);
    CHECK(level->Data().Money == money + 700);
    CHECK(level->Stats->DealWithCompany[1] == 700);
    CHECK_FALSE(level->Data().Companies[0].DealTaken);
}

TEST_CASE("a player who leaves early compensates a buyer for the remaining months") {
    struct Case {
        int Signed, Left, Kept;
    };
    LevelConfig rules = ClassicRules();
    rules.CompanyDealStart = Fix32(1100);
    rules.CompanyDealReduction = Fix32(100);
    rules.LastMonth = 12;
    for (const bool ends : {false, true}) {
        // The player keeps 100 per month between signing and leaving. A deal signed in month 2
        // brings 1100 - 100 = 1000. Leaving in month 7 costs the 500 that a deal would be worth
        // then, so 500 remain.
        for (const Case& c : {Case{1, 1, 0}, Case{1, 2, 100}, Case{2, 7, 500}, Case{3, 12, 900}}) {
            CAPTURE(c.Signed);
            const auto level = BareLevel(rules);
            while (level->CurrentDate().Month < c.Signed) level->DoTick();
            const Fix64 money = level->Data().Money;
            level->CompanyTakeDeal(level->Data().Companies[1]);
            while (level->CurrentDate().Month < c.Left) level->DoTick();
            // EndNow has to settle the deal on its own, and must not charge a second time after
            // RevokeLease.
            if (!ends) level->RevokeLease();
            level->EndNow();
            CHECK(level->Data().Money == money + c.Kept);
            CHECK(level->Stats->DealWithCompany[1] == c.Kept);
        }
    }
}

TEST_CASE("a buyer switches between oil and petrol, but not during a switch") {
    const auto level = BareLevel(ClassicRules(), true);
    Company& left = level->Data().Companies[0];
    level->SwitchCompanyProduct(left);
    level->DoTick();
    // The first switch is still running here, so this one is ignored and adds no second command to
    // the replay.
    level->SwitchCompanyProduct(left);
    CHECK(level->Replay->Commands.size() == 1);
    while (level->CurrentTime() < level->Config().CompanyChangeProductTime) {
        CHECK(left.BuysOil());
        level->DoTick();
    }
    CHECK(left.BuysPetrol());
    CHECK(left.CurrentPrice() == 3);
}

TEST_CASE("up to a hundred loans; interest grows and stays positive for any length of a month") {
    LevelConfig rules = ClassicRules();
    rules.LoanUnitAmount = Fix32(500);
    rules.TickDelay = Fix32::FromRaw(256);  // very short ticks, so that the level has 92,000 of them
    const auto level = BareLevel(rules);
    const Fix64 money = level->Data().Money;
    CHECK(CanLoan(level->Data(), level->Config(), 100));
    CHECK_FALSE(CanLoan(level->Data(), level->Config(), 101));
    // The last five calls exceed the limit and change nothing, so the debt stays at 100 * 500 =
    // 50000.
    for (int i = 0; i < 105; ++i) level->TakeLoan();
    CHECK(TotalDebt(level->Data()) == 50000);
    CHECK(level->Data().Money == money + 50000);
    level->DoTick();
    CHECK(level->Data().Interest > 0);
    CHECK(level->Data().Interest < 1);
    // Outside a replay, the surplus loans above were ignored silently. In a replay, the same call
    // has to throw.
    level->IsReplay = true;
    CHECK_THROWS_AS(level->TakeLoan(), InvalidReplayActionException);
}
