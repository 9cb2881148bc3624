#include <cmath>

#include "base/Log.hpp"
#include "core/level/CommandTable.hpp"
#include "core/level/LevelHash.hpp"
#include "core/level/Replay.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"

using namespace Gushmere;

namespace {

// Gives random commands, whether or not they make sense. The level records only those that it accepts.
class Monkey {
public:
    Monkey(Level& level, int seed, bool isIdle = false)
        : level(level), random(LCPrng::GushmereClassic(seed)), isIdle(isIdle) {}

    void Play(int ticks) {
        while (!level.Data().Done && level.Data().CurrentTick < ticks) {
            for (int presses = Pick(6) - 3; presses > 0; --presses) Press();
            level.DoTick();
        }
        if (level.Data().Done) return;
        for (int presses = 3; presses > 0; --presses) Press();  // gives more commands just before the level ends
        for (int presses = level.Data().Companies.Empty() ? 0 : Pick(5); presses > 0; --presses) {
            Company& buyer = level.Data().Companies[Pick(level.Data().Companies.Count())];
            const auto duty = Pick(3) ? Level::WagonCompanyAction::More : Level::WagonCompanyAction::Less;
            if (level.CanAssignWagon(buyer, duty)) level.SetWagonCompanyTask(buyer, duty);
        }
    }

private:
    int Pick(int count) { return random.IntRange(Fix32::Zero(), Fix32(count - 1)); }
    Fix32 Across() { return random.Range(-level.Config().LevelHalfWidth, level.Config().LevelHalfWidth); }

    void Press() {
        const LevelData& data = level.Data();
        const CommandRow& row = CommandTable()[static_cast<size_t>(Pick(static_cast<int>(CommandTable().size())))];
        const bool isContract = row.ID == CommandIDs::COMPANYDEALLEFT || row.ID == CommandIDs::COMPANYDEALRIGHT;
        const bool isEnd = row.ID == CommandIDs::REVOKELEASE || row.ID == CommandIDs::ENDLEVEL;
        if (isIdle) {  // an idle player spends little, and may sign a contract or leave
            if (row.Button == CommandButton::Nowhere || row.ID == CommandIDs::BUYWAGON ||
                Pick(isContract || isEnd ? 8 : 200) > 0)
                return;
        } else if (row.ID == CommandIDs::ENDLEVEL || (isEnd && Pick(100) > 0)) {
            return;
        }
        const int counts[] = {
            0, data.Rigs.Count(), data.Silos.Count(), data.Elbows.Count(), data.Pipes.Count(), data.Refineries.Count()};
        const int count = counts[static_cast<size_t>(row.Object)];
        if (row.Object != CommandObject::None && count == 0) return;
        LevelCommand command{data.CurrentTick, row.ID, count > 0 ? Pick(count) : -1, {}};
        switch (row.ID) {
            case CommandIDs::BATCHASSIGNWAGONS:
                command.Arguments = {Fix32(151 + Pick(4)), Fix32(1 + Pick(3))};
                break;
            case CommandIDs::BUYSUPERSILO:
                command.Arguments = {Fix32(Pick(count))};
                break;
            case CommandIDs::REFINERYSETBOOSTED:
            case CommandIDs::TOGGLE_DEEP_MODE_USING_WATER:
            case CommandIDs::HOLDTIME:
                command.Arguments = {Fix32(Pick(2))};
                break;
            case CommandIDs::BUYPIPE: {
                const GamePosition from = data.Elbows[command.ObjectIndex].Position;
                const GamePosition to = Pick(3) == 0
                                            ? data.Elbows[Pick(data.Elbows.Count())].Position
                                            : from + GamePosition{Fix32(Pick(120) - 60), Fix32(Pick(100) - 30)};
                command.Arguments = {to.I, to.J};
                break;
            }
            default:
                if (row.Arguments > 0)
                    command.Arguments.push_back(row.Button == CommandButton::Nowhere ? Fix32(500) : Across());
                if (row.Arguments > 1) command.Arguments.push_back(random.Range(level.Data().CurrentGroundHeight));
                if (row.Arguments > 2) command.Arguments.push_back(Fix32(Pick(200)));
        }
        try {
            IssueCommand(level, command);
        } catch (const InvalidReplayActionException&) {  // the level refused the command
        } catch (const std::out_of_range&) {             // the command needs a buyer, but deep levels have none
        } catch (const std::runtime_error& error) {
            CHECK(std::string(error.what()) == "Trying to add wagon assignment past limit");
        }
    }

    Level& level;
    LCPrng random;
    bool isIdle;  // an idle player has no wagons, so that nothing is ever sold
};

// Returns how much of the player's money the level's statistics can't explain.
double FindUnexplainedMoney(const Level& level) {
    LevelStats ledger = *level.Stats;
    ledger.CalcSpendings();
    Fix64 booked = ledger.StartingMoney + ledger.Debt - ledger.TotalSpendings;
    for (const auto* earned : {&ledger.EarnedFromOilCompany, &ledger.EarnedFromPetrolCompany, &ledger.DealWithCompany})
        booked += Sum<Fix64>(*earned);
    for (const LevelCommand& command : level.Replay->Commands) {
        if (command.CommandID == CommandIDs::CHEATMONEY) booked += Fix64(command.Arguments[0]);
    }
    return (level.Data().Money - level.Data().LentMoney - booked).Double();
}

// The environment variable RANDOM_PLAYS sets the number of levels. 5000 take hours.
int RandomPlays() { return static_cast<int>(ReadNumber("RANDOM_PLAYS", 4)); }

}  // namespace

TEST_CASE("All actions are recorded, and replay to the same state after any number of interruptions") {
    Base::ConfigureLogging({}, Base::LogLevel::Off);  // random players cause many messages
    const int seeds = RandomPlays();
    for (const char* name : {"classic", "deep"}) {
        for (int seed = 1; seed <= seeds; ++seed) {
            CAPTURE(name);
            CAPTURE(seed);
            const auto& recordings = Testing::Recordings(name);
            ReplayData source = recordings[static_cast<size_t>(seed) % recordings.size()].ReplayData;
            source.Commands.clear();
            source.LastTick = -1;
            source.ReplayVersion = Level::LATEST_REPLAY_VERSION;
            // Rules that change money without recording it are disabled below.
            LevelConfig& rules = source.Configuration;
            rules.StartingRigCount = 0;
            rules.RefineryPrice = rules.SiloConversionPrice;
            rules.RefineryRepairCost = Fix32::Zero();
            (source.GenInput ? source.GenInput->Seed : source.DeepModeGenInput->Seed) += static_cast<uint64_t>(seed);
            auto played = Replay::FromData(std::make_shared<ReplayData>(source), 2000)->ResumePlaying();
            LCPrng random = LCPrng::GushmereClassic(seed);
            for (int left = 0; left < 4 && !played->Data().Done; ++left) {
                Monkey(*played, seed * 100 + left)
                    .Play(played->Data().CurrentTick + random.IntRange(Fix32::Zero(), Fix32(3000)));
                if (played->Stats) CHECK(std::abs(FindUnexplainedMoney(*played)) < 0.01);
                played->StoreWagonAssignmentCommands();
                auto back = Replay::FromData(std::make_shared<ReplayData>(*played->Replay), 2000)->ResumeInterrupted();
                REQUIRE(FirstDifference(played->Data(), back->Data()) == "");
                back->StoreWagonAssignmentCommands();
                REQUIRE(back->Replay->Commands == played->Replay->Commands);
                played = std::move(back);
            }
            const auto data = played->Replay;
            const auto replay = Replay::FromData(data, 2000);
            while (!replay->Level().Data().Done && replay->Level().Data().CurrentTick < data->LastTick)
                replay->DoReplayTick();
            replay->DoTickCommands();
            REQUIRE(FirstDifference(played->Data(), replay->Level().Data()) == "");
        }
    }
}

// Without any sales, a player's only income is the monthly payment for an exclusive contract with a buyer.
TEST_CASE("Without sales a player can't make a profit, in any order of actions") {
    Base::ConfigureLogging({}, Base::LogLevel::Off);
    const int seeds = RandomPlays() * 10;
    for (int seed = 1; seed <= seeds; ++seed) {
        CAPTURE(seed);
        const auto& recordings = Testing::Recordings("classic");
        ReplayData source = recordings[static_cast<size_t>(seed) % recordings.size()].ReplayData;
        source.Commands.clear();
        source.LastTick = -1;
        source.ReplayVersion = Level::LATEST_REPLAY_VERSION;
        source.GenInput->Seed += static_cast<uint64_t>(seed);
        LevelConfig& rules = source.Configuration;
        rules.CompanyDealStart = Fix32(2400);
        rules.CompanyDealReduction = Fix32(300);
        constexpr int LandPrice = 1000;
        auto level = Replay::FromData(std::make_shared<ReplayData>(source), LandPrice)->ResumePlaying();
        const int last = level->Data().LastMonth;
        double contract = 0;
        int signedIn = 0, leftIn = last;
        const auto signing = level->CompanyDealTaken.Subscribe([&](Level& in, const auto&) {
            contract = in.CompanyCurrentDeal().Double();
            signedIn = in.CurrentDate().Month;
        });
        const auto leave = [&](Level& in, const auto&) { leftIn = std::min(leftIn, in.CurrentDate().Month); };
        const auto giving = level->LandLeaseWithdrawn.Subscribe(leave);
        const auto ending = level->FogRemoverStarted.Subscribe(leave);
        Monkey idler(*level, seed, true);
        while (!level->Data().Done) idler.Play(level->Data().CurrentTick + 1000);
        REQUIRE_FALSE(level->Stats->HasSold());
        const double served = signedIn < last ? contract * (leftIn - signedIn) / (last - signedIn) : contract;
        CHECK(level->Stats->CalcMoneyEarned() - LandPrice <= served);
    }
}
