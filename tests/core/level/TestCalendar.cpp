/*
 * Checks how a level's clock drives its calendar and its end: dates, extra days from a diamond,
 * the return of the lease, the opening of the ground, and deep mode. Most tests use the round
 * calendar below, in which a second equals a day, so that times in seconds can be read as dates.
 * They play to a moment, call an action such as RevokeLease, EndNow or UseDiamond, and play on
 * until the level is done. The time at which it stopped and the statistics then show whether the
 * action took effect, and whether it did so once.
 */
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"

using namespace Gushmere;
using Testing::BareLevel;
using Testing::Ticks;

namespace {

// Returns rules with a simple calendar: twelve months of ten days. A day takes a second and has eight ticks.
LevelConfig RoundCalendar() {
    LevelConfig rules = Testing::ClassicRules();
    rules.Calendar = Tiers<int32_t>(std::vector<int32_t>(12, 10));
    // The year has 12 * 10 = 120 days, which gives one second per day. With ten months to play, a
    // level ends at 100 seconds, or at 115 with a diamond.
    rules.LevelDuration = Fix32(120);
    rules.TickDelay = Fix32(0.125);
    rules.LastMonth = 10;
    rules.StartingDiamonds = 1;
    rules.ExtraDaysFromDiamond = Fix32(15);
    rules.FogRemoverDuration = Fix32(2);
    rules.FogRemoverFastFactor = Fix32(0.5);
    return rules;
}

// Stops at the given second or when the level is done. The second condition is necessary because a
// finished level no longer advances its clock, so waiting for the time alone would never end.
void PlayUntil(Level& level, int second) {
    while (!level.Data().Done && level.CurrentTime() < Fix32(second)) level.DoTick();
}

}  // namespace

TEST_CASE("days and months pass, and all dates are valid") {
    const auto level = BareLevel(RoundCalendar());
    CHECK(level->CurrentDate() == Date{1, 1});
    PlayUntil(*level, 10);
    CHECK(level->CurrentDate() == Date{2, 1});
    // CurrentDay counts from zero over the whole year, while months and days in a Date start at
    // one. Day 10 is therefore the first day of the second month.
    CHECK(level->CurrentDay() == 10);

    // With this calendar, the length of a day must be rounded, so the last day ends before the level does.
    LevelConfig uneven = RoundCalendar();
    // Seven days share 120 seconds, so a day takes 17.142... seconds, which has no exact binary
    // representation.
    uneven.Calendar = {3, 3, 1};
    uneven.LastMonth = 3;
    uneven.GroundVisibilityFullMonth = Fix32(2);
    const auto shortYear = BareLevel(uneven);
    while (!shortYear->Data().Done) {
        shortYear->DoTick();
        const Date date = shortYear->CurrentDate();
        // This has to be checked first, because the month is used as an index into the calendar on
        // the next line.
        REQUIRE(date.Month <= 3);
        REQUIRE(date.Day <= uneven.Calendar[date.Month - 1]);
    }
}

TEST_CASE("the level ends with the last month, and a diamond can extend it once") {
    for (const bool useDiamond : {false, true}) {
        const auto level = BareLevel(RoundCalendar());
        int ended = 0;
        const auto listen = level->LastMonthEnded.Subscribe([&](auto&, auto&) { ++ended; });
        if (useDiamond) {
            CHECK(level->UseDiamond());
            // The second diamond is handed out so that the refusal can't result from a lack of
            // diamonds. It is refused because one was already used.
            level->Data().OwnedDiamonds = 1;
            CHECK_FALSE(level->UseDiamond());
        }
        PlayUntil(*level, 101);
        CHECK(level->InExtraTime() == useDiamond);
        PlayUntil(*level, 300);
        CHECK(ended == 1);
        CHECK(Fix32::FloorToInt(level->CurrentTime()) == (useDiamond ? 115 : 100));
        const int lastTick = level->Data().CurrentTick;
        // A tick after the end must leave the level as it is.
        level->DoTick();
        CHECK(level->Data().CurrentTick == lastTick);
    }
}

TEST_CASE("a level can end during a fractional extra day") {
    LevelConfig rules = RoundCalendar();
    rules.LastMonth = 12;
    // A value slightly below 6, which can result from multiplying by an upgrade's factor.
    rules.ExtraDaysFromDiamond = Fix32::FromRaw(6 * Fix32::RawOne - 1);
    const auto level = BareLevel(rules);
    REQUIRE(level->UseDiamond());
    // All twelve months are played, so the extra time begins at 120 seconds, after the calendar's
    // last day, and ends just before 126.
    PlayUntil(*level, 125);
    CHECK_FALSE(level->Data().Done);
    PlayUntil(*level, 127);
    CHECK(level->Data().Done);
    CHECK(level->Stats->Finalized);
}

TEST_CASE("returning the lease early pays for the remaining months and ends the level with the current one") {
    const auto level = BareLevel(RoundCalendar());
    level->Data().EstatePrice = 60000;  // 6000 per month; the refund of 36000 is too large for a Fix32
    // Second 35 lies in the fourth month. Months five to ten remain, so the refund is 6 * 6000 =
    // 36000, and the level ends with the fourth month at 40 seconds.
    PlayUntil(*level, 35);
    level->RevokeLease();
    CHECK(level->Stats->LandLeasePayback == 36000);
    CHECK(level->Stats->EarlyWithdrawalBonus == level->Config().EarlyWithdrawalBonus);
    PlayUntil(*level, 300);
    CHECK(Fix32::FloorToInt(level->CurrentTime()) == 40);
}

TEST_CASE("a lease is refunded once, as announced, and not in its last month") {
    LevelConfig rules = RoundCalendar();
    rules.LastMonth = 6;
    for (const int month : {3, 6}) {
        const auto level = BareLevel(rules);
        level->Data().EstatePrice = 1200;
        // The diamond's extra days must not count as leased months. A month costs 1200 / 6 = 200,
        // so in month 3 the refund is 3 * 200 = 600 with or without them.
        level->UseDiamond();
        PlayUntil(*level, month * 10 - 5);
        const Fix64 promised = level->LandLeaseValueRemaining();
        CHECK(promised == (month == 3 ? 600 : 0));  // refund for three of the six leased months
        level->RevokeLease();
        CHECK(level->LandLeaseValueRemaining() == 0);
        PlayUntil(*level, month * 10 + 5);
        // Neither a second return nor an immediate end may pay the refund again.
        level->RevokeLease();
        level->EndNow();
        PlayUntil(*level, 300);
        CHECK(level->Stats->LandLeasePayback == promised);
    }
}

TEST_CASE("a diamond in the last days extends the lease, which can be returned as usual") {
    const auto level = BareLevel(RoundCalendar());
    PlayUntil(*level, 99);  // in the last days, the fog is already being removed
    REQUIRE(level->UseDiamond());
    PlayUntil(*level, 105);
    level->EndNow();
    // Both conditions for using a diamond are restored, so that only the returned land can be the
    // reason for the refusal.
    level->Data().UsedDiamond = false;
    level->Data().OwnedDiamonds = 1;
    CHECK_FALSE(level->UseDiamond());  // a diamond has no effect after the land was given back
    PlayUntil(*level, 300);
    // The fast removal of the fog takes 2 * 0.5 = 1 second from second 105. Without EndNow, the
    // level would run until 115.
    CHECK(level->CurrentTime() < 107);
}

TEST_CASE("a deep level can run for days") {
    LevelConfig rules = Testing::DeepRules();
    rules.TickDelay = Fix32(4);
    rules.MoleStartDelay = Fix32(8);
    rules.MoleCellTime = Fix32(4);
    const auto level = BareLevel(rules, true);
    // The mole is created at 7998 * 4 = 31992 seconds, and the clock runs on to about 112000, more
    // than a Fix32 can hold. An overflow would show as a negative time or as a mole that doesn't
    // finish.
    Ticks(*level, 7998);
    level->CreateMole_({0, 50}, false);
    Ticks(*level, 20000);
    CHECK(level->Data().Moles[0].Done);
    CHECK(level->CurrentTime() > 0);
    level->EndNow();
    level->DoTick();
    CHECK(level->Data().Done);
}

TEST_CASE("while the calendar is stopped no days pass, and all work continues") {
    LevelConfig rules = RoundCalendar();
    rules.LoanUnitAmount = Fix32(1000);
    const auto level = BareLevel(rules);
    Company& buyer = level->Data().Companies[0];
    int switched = 0;
    const auto listen = buyer.CompanyChangedProduct.Subscribe([&](auto&, auto&) { ++switched; });
    level->SetCalendarStopped(true);
    level->TakeLoan();
    // Read after the loan was paid out, so that the later increase can only come from the oil
    // sold.
    const Fix64 money = level->Data().Money;
    level->CheatOilToCompany(0, Fix32(5));
    // These are 385 / 8, or about 48, seconds. They must neither add interest nor trigger a change
    // of product that nobody asked for.
    Ticks(*level, 385);
    CHECK(switched == 0);
    CHECK(buyer.BuysOil());
    CHECK(level->Data().Interest == 0);
    CHECK(level->Data().Money > money);
    level->SetCalendarStopped(false);
    level->DoTick();
    CHECK(buyer.BuysOil());
    CHECK(level->Data().Interest > 0);
}

TEST_CASE("returning the lease during the extra days doesn't extend it") {
    const auto level = BareLevel(RoundCalendar());
    level->UseDiamond();
    PlayUntil(*level, 112);
    level->RevokeLease();
    // Second 112 lies in month 12 of the calendar. If the current month became the last one, as in
    // a normal return, the lease would grow from 10 to 12 months.
    CHECK(level->Data().LastMonth == 10);
    CHECK(level->Stats->EarlyWithdrawalBonus == 0);
    PlayUntil(*level, 300);
    CHECK(Fix32::FloorToInt(level->CurrentTime()) == 115);
}

TEST_CASE("ending immediately uncovers the ground quickly, and only once") {
    const auto level = BareLevel(RoundCalendar(), true);
    PlayUntil(*level, 20);
    level->EndNow();
    level->EndNow();
    CHECK(level->Replay->Commands.size() == 1);
    PlayUntil(*level, 300);
    // The removal of the fog starts at 20 and takes 2 * 0.5 = 1 second. The second call must not
    // restart it.
    CHECK(level->CurrentTime() == 21);
    CHECK(level->Stats->Finalized);
}

TEST_CASE("the ground opens month by month") {
    LevelConfig rules = RoundCalendar();
    rules.LevelHeight = Fix32(400);
    rules.GroundVisibilityStartFactor = Fix32::Half();
    rules.GroundVisibilityFullMonth = Fix32(4);
    const auto level = BareLevel(rules);
    CHECK(level->Data().CurrentGroundHeight == 200);
    PlayUntil(*level, 20);
    // Two of the four months have passed, so half of the 200 hidden units are open: 200 + 100 =
    // 300.
    CHECK(level->Data().CurrentGroundHeight == 300);
    level->CheatShowGround();
    CHECK(level->Data().CurrentGroundHeight == 400);
    // The second call turns the cheat off again, and the next tick returns to the height that
    // belongs to the date.
    level->CheatShowGround();
    level->DoTick();
    CHECK(level->Data().CurrentGroundHeight < 310);
    PlayUntil(*level, 50);
    CHECK(level->Data().CurrentGroundHeight == 400);
}

TEST_CASE("deep mode rewards one checkpoint per tick") {
    LevelConfig rules = Testing::DeepRules();
    rules.LevelHeight = Fix32(24000);
    rules.DeepModeCheckpointDist = Fix32(1000);
    rules.DeepModeLayerReward = Fix32(500);
    const auto level = BareLevel(rules);
    const Fix64 money = level->Data().Money;
    level->Data().DepthReached = Fix32(2500);
    // Two checkpoints are due at 2500 and pay 2 * 500 = 1000. Since a tick grants one, several
    // ticks are needed.
    Ticks(*level, 5);
    CHECK(level->Data().DepthCheckpointReached == 2);
    CHECK(level->Data().Money == money + 1000);
    level->Data().DepthReached = Fix32(24000);
    Ticks(*level, 60);
    // The bottom at 24000 doesn't count as a checkpoint, so the last one is at 23000.
    CHECK(level->Data().DepthCheckpointReached == 23);

    CHECK(level->DeepModeStats->GetCurrentCheckpointIndex(Fix32(24000)) == 23);
    CHECK(level->DeepModeStats->GetCurrentCheckpointIndex(Fix32(-5)) == 0);

    level->EndNow();
    // In deep mode, a single tick after EndNow completes the level.
    level->DoTick();
    CHECK(level->Data().Done);
}
