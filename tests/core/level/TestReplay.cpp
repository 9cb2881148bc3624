/*
 * Plays a level through its own methods, which leaves a list of commands in its recording, and
 * then checks that a Replay built from that recording reaches the same state. Record runs a
 * callback on a newly created level and returns what was recorded; Recording keeps the rest of an
 * empty play but puts hand-written commands in it. States are compared by hash or by their first
 * difference, so a deviation shows up without naming the field beforehand. Other cases walk
 * through the command table and expect that refused commands change nothing, and that malformed
 * ones throw.
 */
#include <functional>

#include "core/level/CommandTable.hpp"
#include "core/level/LevelHash.hpp"
#include "core/level/Replay.hpp"
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"

using namespace Gushmere;

namespace {

// Creates a short recording by playing a level.
std::shared_ptr<ReplayData> Record(const std::function<void(Level&)>& play) {
    // The stored recording lends just its configuration and generation input. Its commands aren't
    // used, as the callback creates new ones.
    const ReplayData& source = Testing::Recordings("classic").front().ReplayData;
    const auto level = Level::Create(source.Configuration, *source.GenConfig, *source.GenInput, source.TenantLevelInput,
                                     true, true, false, Level::LATEST_REPLAY_VERSION);
    // The cases hand the same 2000 to Replay::FromData, so that the played and the replayed level
    // start from equal values.
    level->Data().EstatePrice = 2000;
    play(*level);
    // Wagon assignments are collected and recorded as batches instead of one command per click.
    // This call writes the ones that no tick has written yet; without it, clicks after the last
    // tick would be lost.
    level->StoreWagonAssignmentCommands();
    return level->Replay;
}

// The data comes from a level that was never ticked, so a test has to give its commands tick
// numbers that it reaches itself.
std::shared_ptr<ReplayData> Recording(std::vector<LevelCommand> commands) {
    auto data = Record([](Level&) {});
    data->Commands = std::move(commands);
    return data;
}

}  // namespace

TEST_CASE("recordings replay to the same state, including wagon duties") {
    uint64_t played = 0;
    const auto data = Record([&](Level& level) {
        const auto press = [&](int company, Level::WagonCompanyAction action) {
            level.SetWagonCompanyTask(level.Data().Companies[company], action);
        };
        for (int i = 0; i < 4; ++i) REQUIRE(level.BuyWagon(Fix32(i * 20)));
        Testing::Ticks(level, 20);
        // Wagons are assigned to both buyers first, because signing a contract dismisses the other buyer's wagons.
        press(0, Level::WagonCompanyAction::More);
        press(0, Level::WagonCompanyAction::More);
        press(1, Level::WagonCompanyAction::More);
        // No tick passes between these clicks and the deal, so the recording has to keep the
        // assignments before the deal apart from the one after it. Merging them would give the
        // replay other wagon duties.
        level.CompanyTakeDeal(level.Data().Companies[1]);
        press(0, Level::WagonCompanyAction::More);
        Testing::Ticks(level, 500);
        played = HashLevel(level.Data());
    });
    // The replay is ticked by hand up to the last recorded tick, because the hashes can only agree
    // if both levels are at the same tick.
    const auto replay = Replay::FromData(data, 2000);
    while (replay->Level().Data().CurrentTick < data->LastTick) replay->DoReplayTick();
    CHECK(HashLevel(replay->Level().Data()) == played);
    CHECK(replay->Finished());
}

TEST_CASE("levels with different futures have different hashes") {
    const auto level = Testing::BareLevel(Testing::DeepRules());
    // No tick runs between the two hashes, so a difference must come from the changed setting
    // itself and not from its later effects. The changes add up, as the level is shared by the
    // three checks.
    const auto changes = [&](auto act) {
        const uint64_t before = HashLevel(level->Data());
        act();
        return HashLevel(level->Data()) != before;
    };
    CHECK(changes([&] { level->SetUsingDeepModeWater(false); }));
    CHECK(changes([&] { level->SetCalendarStopped(true); }));
    CHECK(changes([&] { level->EndNow(); }));
}

TEST_CASE("a level continues where its recording ended") {
    const auto data = Record([](Level& level) {
        level.TakeLoan();
        Testing::Ticks(level, 50);
        level.TakeLoan();
    });
    const auto level = Replay::FromData(data, 2000)->ResumePlaying();
    // The second loan was taken after the last played tick. Two loans of debt therefore show that
    // commands at the very end of the recording are carried out before play resumes.
    CHECK(level->Data().Debt == level->Config().LoanUnitAmount * 2);
    CHECK_FALSE(level->IsReplay);
    level->TakeLoan();
    Testing::Ticks(*level, 10);
    // The resumed level appends to the same data: two recorded loans and the new one make three
    // commands, and LastTick moves on with the level.
    CHECK(data->Commands.size() == 3);
    CHECK(data->LastTick == level->Data().CurrentTick);
}

TEST_CASE("a recording without a version uses the newest rules, also for its generation") {
    const auto data = Recording({});
    const auto newest = Replay::FromData(data, 2000);
    // A copy is changed, so that the replay it is compared with keeps its version.
    auto unversioned = std::make_shared<ReplayData>(*data);
    unversioned->ReplayVersion = -1;
    const auto replay = Replay::FromData(unversioned, 2000);
    CHECK(replay->Level().ReplayVersion == Level::LATEST_REPLAY_VERSION);
    // Comparing the whole level data, and not just the version number, also covers what the
    // generation produced.
    CHECK(FirstDifference(replay->Level().Data(), newest->Level().Data()) == "");
}

TEST_CASE("an invalid recording stops at its first wrong command") {
    struct Case {
        LevelCommand Command;
        const char* Message;
    };
    // The level ends 400 units from its middle, so 9999 is outside it as a position.
    const Fix32 far(9999);
    const Case cases[] = {
        {{0, static_cast<CommandIDs>(77), -1, {}}, "Replay command with id 77 not implemented."},
        {{0, CommandIDs::BATCHASSIGNWAGONS, -1, {Fix32(100), Fix32(1)}},
         "Replay command with id BATCHASSIGNWAGONS not implemented."},
        {{0, CommandIDs::BUYRIG, -1, {far}}, "BuyRig returned null in a replay"},
        {{0, CommandIDs::BUYRIG, -1, {Fix32::MinValue()}}, "BuyRig returned null in a replay"},
        {{0, CommandIDs::BUYSILO, -1, {far}}, "BuySilo returned null in a replay"},
        {{0, CommandIDs::BUYMOLE, -1, {far, far}}, "BuyMole returned null in a replay"},
    };
    for (const Case& test : cases) {
        // The commands are set for tick 0, so the first replay tick must already throw. The text
        // is compared in full, which makes the messages part of the expected behaviour.
        const auto replay = Replay::FromData(Recording({test.Command}), 2000);
        CHECK_THROWS_WITH_AS(replay->DoReplayTick(), test.Message, InvalidReplayActionException);
    }
}

TEST_CASE("a recording that never ends its level is refused after a limit") {
    auto data = std::make_shared<ReplayData>(Testing::Recordings("deep").front().ReplayData);
    // A level started at tick 0 doesn't get to tick -1, and INT32_MAX is too far away, so neither
    // command ends the level and the loop inside the replay has to give up by itself.
    for (const int age : {-1, INT32_MAX}) {
        data->Commands = {{age, CommandIDs::ENDLEVEL, -1, {}}};
        CHECK_THROWS_AS(Replay::FromData(data, 2000)->DoTicksUntilLevelDone(), InvalidReplayActionException);
    }
    data->Commands = {{5, CommandIDs::ENDLEVEL, -1, {}}};
    const auto replay = Replay::FromData(data, 2000);
    replay->DoTicksUntilLevelDone();
    // The command is issued at tick 5, and that tick is still carried out, which leaves the
    // counter at 6.
    CHECK(replay->Level().Data().CurrentTick == 6);
}

TEST_CASE("commands for unavailable items are refused, and all commands after the end of a level") {
    // With an offering, commands that it offers are skipped and the others must be refused. With a
    // null pointer, the whole table must be refused. Refused means that neither the state nor the
    // recording has changed.
    const auto tryAll = [](Level& level, const LevelConfig* offering) {
        for (const CommandRow& row : CommandTable()) {
            if (offering && IsOffered(*offering, row.ID)) continue;
            CAPTURE(row.Name);
            const uint64_t before = HashLevel(level.Data());
            const size_t recorded = level.Replay->Commands.size();
            LevelCommand command{level.Data().CurrentTick, row.ID, 0, {Fix32(1), Fix32(1), Fix32(1)}};
            // This is the number that the wagon test expects as first argument when wagons are
            // sent to the first buyer.
            if (row.ID == CommandIDs::BATCHASSIGNWAGONS) command.Arguments[0] = Fix32(151);
            row.Issue(level, command);
            // Pending wagon assignments must be written before counting, or an accepted one would
            // go unnoticed.
            level.StoreWagonAssignmentCommands();
            CHECK(HashLevel(level.Data()) == before);
            CHECK(level.Replay->Commands.size() == recorded);
        }
    };
    Record([&](Level& level) {
        // Money and one object of several kinds are provided, so that a command with index 0 isn't
        // refused merely because it finds no target or can't be paid.
        level.CheatMoney(Fix32(20000));
        Rig& rig = *level.BuyRig(Fix32(0));
        REQUIRE(level.BuyPipe(rig.Elbow(), {0, 60}));
        for (const int i : {-150, 150, 250}) level.UpgradeSilo(*level.BuySilo(Fix32(i)));
        REQUIRE(level.BuyWagon(Fix32(0)));
        REQUIRE(level.ConvertSiloToRefinery(level.Data().Silos[2]));
        Testing::Ticks(level, 500);

        // This is a reference to the level's own rules, so the changes below take effect at once.
        // The copies keep the full and the reduced rules.
        LevelConfig& rules = level.Config();
        const LevelConfig all = rules;
        rules.IsDeepMode = true;
        rules.MolePrice = rules.ScannerBasePrice = rules.CompanyDealStart = rules.SiloConversionPrice = Fix32::Zero();
        rules.RigDrillPrice = rules.SuperSiloPrice = Fix32::Neg1();
        rules.RigSpeedPrice = rules.WagonUpgradePrice = {};
        const LevelConfig poor = rules;
        tryAll(level, &poor);
        // With the full rules back in place, the refusals below are due to the end of the level
        // and not to missing offers.
        rules = all;

        level.EndNow();
        while (!level.Data().Done) level.DoTick();
        tryAll(level, nullptr);
    });
}

TEST_CASE("commands with invalid indices or arguments are refused") {
    for (const CommandRow& row : CommandTable()) {
        CAPTURE(row.Name);
        if (row.Object != CommandObject::None) {
            for (const int index : {-1, 1'000'000, INT32_MIN}) {
                // The number of arguments is correct here, so the index is what's wrong.
                const std::vector<Fix32> arguments(static_cast<size_t>(row.Arguments));
                const auto replay = Replay::FromData(Recording({{0, row.ID, index, arguments}}), 2000);
                CHECK_THROWS_AS(replay->DoReplayTick(), std::out_of_range);
            }
        }
        if (row.Arguments > 0) {
            const auto replay = Replay::FromData(Recording({{0, row.ID, 0, {}}}), 2000);
            CHECK_THROWS_AS(replay->DoReplayTick(), std::out_of_range);
        }
    }
    // The first command creates silo 0 within the same tick, so the index of the second one is
    // valid and its argument of -1 has to cause the exception.
    const auto noSuchSilo =
        Recording({{0, CommandIDs::BUYSILO, -1, {Fix32(0)}}, {0, CommandIDs::BUYSUPERSILO, 0, {Fix32(-1)}}});
    CHECK_THROWS_AS(Replay::FromData(noSuchSilo, 2000)->DoReplayTick(), std::out_of_range);
}
