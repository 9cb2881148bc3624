/*
 * Checks how submitted levels are replayed, judged and recorded in a campaign. A submission
 * carries the player's commands, from which the server works out the result itself. SubmitLevel
 * does this in one call; BeginSubmission, LevelCheck::Run and EndSubmission split it, so that the
 * slow replay can run on another thread while the campaign changes. Further cases cover cheats and
 * damaged input, statistics, and the rules version that a campaign keeps from its start.
 */
#include <algorithm>
#include <filesystem>
#include <thread>

#include "core/level/BinaryRecords.hpp"
#include "core/level/Replay.hpp"
#include "core/multiplayer/MpCampaignStats.hpp"
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"
#include "tests/core/multiplayer/Game.hpp"

using namespace Gushmere;
using namespace Gushmere::Multiplayer;

namespace {

// The PlayerID of the first seat, which is the one that plays in these tests.
constexpr int Player = 11;

// Wraps commands as a client would send them under the latest rules. Profit keeps its default, as
// the server calculates it from the commands.
Models::SubmitGameModel Submission(const std::vector<LevelCommand>& commands) {
    Models::SubmitGameModel submission;
    submission.ReplayCommandsBase64 = ToBase64(commands);
    submission.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    return submission;
}

}  // namespace

TEST_CASE("a valid level is recorded as it was played, with its purchases") {
    MpCampaign game = Testing::NewGame(1);
    MpPlayer& player = *game.FindPlayer(Player);
    // The player buys both an upgrade and a deal, to test in which order they change the level's rules.
    player.Occasion = 4;
    // Gives the player estate 7 for year 4 at a price of 2000, as if it had been won in the
    // auction.
    game.WinningEstateBids.push_back({Player, 4, 2000, 0, 7});
    game.Estates[7].Price = 2000;
    player.Money = 50000;
    for (const CampaignUpgrade& upgrade : game.Campaign->Upgrades) game.BuyUpgrade(Player, upgrade.Name);
    for (const SaloonOffer& offer : game.SaloonOffers[4]) CHECK(game.BuySaloonOffer(Player, offer.ID));
    REQUIRE(!game.SaloonOffers[4].empty());
    REQUIRE(game.TakeLoan(Player, 2) == TakeLoanResult::Success);

    player.BankruptOccasions = 2;  // another bankrupt year would eliminate this player
    // Read after the purchases and the loan, so that the check below sees only what the level
    // changes. A profit of 1000 and a debt of 300 would raise the money by 700.
    const int before = player.Money;
    const int debt = game.Campaign->GetTenantDebt(game.GetPlayerSaloonOffers(Player, 4), 2);
    Models::SubmitGameModel level = Testing::PlayLevel(game, Player);
    const int profit = level.Profit;
    level.Profit += 800;  // a false profit, which the server must ignore
    const SubmitLevelResult result = game.SubmitLevel(Player, level, "");
    REQUIRE(result.Succeeded);
    CHECK(result.Stats->CalcMoneyEarned() == profit);
    CHECK(player.Money == before + profit - debt);
    CHECK(player.BankruptOccasions == 0);
    CHECK(player.Occasion == 5);
    CHECK(player.StartOfOccasionMoney[5] == player.Money);
    CHECK(game.Estates[7].Profit == profit);
    CHECK(player.MpCampaignStats["total_profit"].StatValue == Fix64(profit));
    CHECK(player.MpCampaignStats["total_town_loans"].StatValue == Fix64(debt));
    // The false profit doesn't make the submission fail, but it must leave a line in the log.
    CHECK(std::ranges::any_of(Testing::Logged(), [](const std::string& line) {
        return line.find("does not match submitted score") != std::string::npos;
    }));

    // Upgrades that are bought later must not change the stored level.
    const auto replay = game.GetReplay(Player, 4);
    replay->DoTicksUntilLevelDone();
    CHECK(replay->Level().Stats->CalcMoneyEarned() == profit);
    // Year 5 hasn't been played, so there is nothing to replay.
    CHECK(game.GetReplay(Player, 5) == nullptr);
    // The player is in year 5 now, so the level of year 4 can't be recorded a second time.
    CHECK_FALSE(game.SubmitLevel(Player, level, "").Succeeded);
}

TEST_CASE("a refund for the land is recorded as profit and marked as a refund") {
    MpCampaign game = Testing::NewGame(1);
    // The land needs a price, or there would be nothing to refund.
    game.Estates[static_cast<size_t>(game.GetPlayerOwnedEstate(Player, 1)->ID)].Price = 2400;
    // Gives the lease back before the level ends, then ticks until the level is done, because
    // EndNow alone doesn't finish it.
    const auto giveBack = [](Level& level) {
        level.RevokeLease();
        level.EndNow();
        while (!level.Data().Done) level.DoTick();
    };
    REQUIRE(game.SubmitLevel(Player, Testing::PlayLevel(game, Player, giveBack), "").Succeeded);
    const MpPlayer& player = *game.FindPlayer(Player);
    CHECK(player.LevelProfits.at(1) > 0);
    // The player earns nothing else in this level, so the refund and the whole profit must be the
    // same amount.
    CHECK(player.LeaseRefunds.Value.at(1) == player.LevelProfits.at(1));
    Testing::Store(game);
}

TEST_CASE("spilled oil counts once, and a stopped pipe counts with its length") {
    MpCampaign game = Testing::NewGame(1);
    REQUIRE(game.SubmitLevel(Player, Submission({}), "").Succeeded);
    const auto replay = game.GetReplay(Player, 1);
    REQUIRE(replay);
    Level& level = replay->Level();
    Elbow& start = level.CreateRig_(Fix32(0))->Elbow();
    // The destroyed pipe of 90 must not count. Only the second one does, so the total is 60 and
    // not 150.
    level.CreatePipe_(start, {Fix32(0), Fix32(90)})->Destroy();
    level.CreatePipe_(start, {Fix32(0), Fix32(60)});
    CHECK(MpCampaignStats::TotalPipeLength(*replay) == 60);
    level.Stats->AddSpillage(Fix64(70), 0);
    level.Stats->AddSpillage(Fix64(30), 5);
    replay->DoTicksUntilLevelDone();
    // 70 and 30 make 100; running the level to its end in between must not add them again.
    CHECK(MpCampaignStats::Spillage(*replay) == 100);
}

TEST_CASE("invalid levels are refused and change nothing") {
    MpCampaign game = Testing::NewGame(1);
    // The stored text holds the campaign's state, so comparing it after each refusal reveals
    // changes in any stored part.
    const std::string before = game.ToStoredText();
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "gushmere-refused-levels";
    // Files left by an interrupted run would make a refused level look as if it had been saved.
    std::filesystem::remove_all(folder);

    struct Case {
        const char* What;
        Models::SubmitGameModel Level;
        bool Kept;  // whether the refused submission is saved for inspection
    };
    // An empty list of commands is a valid level, as the last check shows. Cases built on it are
    // therefore refused only for what is changed in them below.
    const std::vector<LevelCommand> honest;
    std::vector<Case> cases{
        {"a cheat for money", Submission({{0, CommandIDs::CHEATMONEY, -1, {Fix32(9000)}}}), false},
        {"a cheat among valid commands",
         Submission({{0, CommandIDs::BUYDOWSER, -1, {Fix32(5)}}, {90, CommandIDs::CHEATGROUNDLEVEL, -1, {}}}), false},
        {"more than the player can pay",
         Submission(std::vector(60, LevelCommand{0, CommandIDs::BUYDOWSER, -1, {Fix32(5)}})), true},
        {"an upgrade for a missing silo", Submission({{3, CommandIDs::UPGRADESILO, 77, {}}}), true},
        {"a silo outside the land", Submission({{3, CommandIDs::BUYSILO, -1, {Fix32(30000)}}}), true},
        {"older rules", Submission(honest), false},
        {"no commands at all", {}, true},
        {"not Base64", Submission(honest), true},
        {"too long", Submission(honest), false},
        {"a small text that unpacks to a gigabyte", Submission(honest), true},
        {"more commands than a person can give",
         Submission(std::vector(400'000, LevelCommand{0, CommandIDs::WAGONOPERATELEFTMORE, -1, {}})), true},
    };
    // These indices follow the order of the list above: 5 is "older rules" and 9 the small text
    // that unpacks. A case inserted before them shifts them all.
    cases[5].Level.ReplayVersion = Level::LATEST_REPLAY_VERSION - 1;
    cases[6].Level.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    cases[7].Level.ReplayCommandsBase64 = "no, thanks!";
    cases[8].Level.ReplayCommandsBase64.assign(10'000'001, 'A');
    cases[9].Level.ReplayCommandsBase64 = Base::ToBase64(Base::GzipCompress(Base::Bytes(17 * 1024 * 1024)));
    for (const Case& refused : cases) {
        CAPTURE(refused.What);
        const SubmitLevelResult result = game.SubmitLevel(Player, refused.Level, folder.string());
        CHECK_FALSE(result.Succeeded);
        CHECK_FALSE(result.Stats.has_value());
        CHECK(game.ToStoredText() == before);
        CHECK(std::filesystem::exists(folder) == refused.Kept);
        if (refused.Kept) {
            const auto files = std::filesystem::directory_iterator(folder);
            // A kept submission is saved as exactly three files.
            CHECK(std::distance(begin(files), end(files)) == 3);
        }
        // Each case starts without the folder, so its existence shows what this case alone has
        // saved.
        std::filesystem::remove_all(folder);
    }
    CHECK_FALSE(game.SubmitLevel(99, Submission(honest), "").Succeeded);
    // The same player can still submit a valid level after all the refusals.
    CHECK(game.SubmitLevel(Player, Submission(honest), "").Succeeded);
}

TEST_CASE("no command brings money that players can't earn") {
    const MpCampaign logsToList = Testing::NewGame(1);
    const ReplayData& land = Testing::Recordings("classic").front().ReplayData;
    const ReplayData& deep = Testing::Recordings("deep").front().ReplayData;
    // Runs the commands on the land of a recorded level and ends that level early. The end is
    // given at 9, after the tested commands at 3. The inner lambda is generic because normal and
    // deep levels have different input types.
    const auto submit = [](const ReplayData& played, std::vector<LevelCommand> commands) {
        commands.push_back({9, CommandIDs::ENDLEVEL, -1, {}});
        const auto check = [&](const auto& input) {
            return LevelCheck::ForSingleLevel(played.Configuration, input, {}, ToBase64(commands),
                                              Level::LATEST_REPLAY_VERSION);
        };
        LevelCheck result = played.IsDeepMode() ? check(*played.DeepModeGenInput) : check(*played.GenInput);
        result.Run("");
        return result;
    };
    for (const ReplayData* played : {&land, &deep}) {
        // The profit of a level in which nothing is done is the limit for the commands below.
        const LevelCheck idle = submit(*played, {});
        REQUIRE(idle.Accepted());
        // Tries every number below 1000 as a command, so that a newly added command is tested
        // without being listed here.
        for (int id = 0; id < 1000; ++id) {
            CAPTURE(id);
            // Gives the command as often as a player can take loans.
            const LevelCommand command{3, static_cast<CommandIDs>(id), 0, {Fix32(1), Fix32(100), Fix32(0)}};
            const LevelCheck tried = submit(*played, std::vector(100, command));
            // A command may be refused or accepted, but if it is accepted, a hundred of it must
            // not earn more than doing nothing.
            CHECK((!tried.Accepted() || tried.Profit() <= idle.Profit()));
            if (id >= 900) CHECK_FALSE(tried.Accepted());  // lessons and developers can also stop the calendar
        }
    }
}

TEST_CASE("a campaign uses the rules with which it began") {
    constexpr int former = Level::LATEST_REPLAY_VERSION - 1;
    MpCampaign begun = Testing::NewGame(2);
    begun.ReplayVersion = former;
    // Storing and reading the campaign shows that its rules version survives and isn't replaced by
    // the latest one.
    MpCampaign game = MpCampaign::FromStoredText(begun.ToStoredText(), [&](int) { return begun.Campaign; });
    Models::SubmitGameModel level = Submission({});
    // The latest version is refused here, although it is the one that new campaigns accept.
    CHECK_FALSE(game.SubmitLevel(Player, level, "").Succeeded);
    level.ReplayVersion = former;
    REQUIRE(game.SubmitLevel(Player, level, "").Succeeded);
    CHECK(game.GetReplay(Player, 1)->Level().ReplayVersion == former);
    // Results that the server creates for absent players must follow the campaign's rules, too.
    game.AutoResolveSubmitLevel(*game.FindPlayer(Player + 1), "");
    CHECK(game.GetReplay(Player + 1, 1)->Level().ReplayVersion == former);
}

TEST_CASE("a year's shares are sold before its level is recorded") {
    MpCampaign game = Testing::NewGame(1);
    // Year 1 has index 0 in LevelStocks but key 1 in StockAuctionWinners. While its 10 shares have
    // no winner, the level is refused.
    game.LevelStocks[0] = 10;
    CHECK_FALSE(game.SubmitLevel(Player, Submission({}), "").Succeeded);
    game.StockAuctionWinners[1] = Player;
    CHECK(game.SubmitLevel(Player, Submission({}), "").Succeeded);
}

TEST_CASE("levels are checked in parallel while their campaigns continue") {
    std::vector<MpCampaign> games;
    std::vector<LevelCheck> checks;
    std::vector<Models::SubmitGameModel> levels;
    for (int i = 0; i < 4; ++i) {
        games.push_back(Testing::NewGame(1));
        levels.push_back(Testing::PlayLevel(games.back(), Player));
        checks.push_back(games.back().BeginSubmission(Player, levels.back()).value());
    }
    // Threads start only when all checks are in their vector, because they hold references to its
    // elements, and adding another could move them.
    std::vector<std::thread> threads;
    for (LevelCheck& check : checks) threads.emplace_back([&check] { check.Run(""); });
    // Changes the campaigns while the levels are being checked: the player buys something in one and leaves another.
    games[1].FindPlayer(Player)->Money = 90000;
    // Works with or without offers in year 1: if there are none, -1 is asked for and the purchase
    // must fail.
    REQUIRE(games[1].BuySaloonOffer(Player, games[1].SaloonOffers.at(1).empty() ? -1 : 0) ==
            !games[1].SaloonOffers.at(1).empty());
    const std::string upgrade = "pipe_2";
    REQUIRE(games[1].BuyUpgrade(Player, upgrade) == BuyUpgradeResult::Success);
    games[2].KickPlayer(Player, true, LeaveReason::Left);
    // A new user takes the seat, so the running check belongs to somebody who is no longer there.
    games[2].FindPlayer(Player)->UserID = 555;
    for (std::thread& thread : threads) thread.join();

    // Only campaigns 0 and 3 are unchanged. In 1 the player bought something after the check
    // began, and in 2 the seat changed hands, so their results must not be recorded, even though
    // all four levels are valid.
    const bool counts[] = {true, false, false, true};
    for (size_t i = 0; i < games.size(); ++i) {
        CAPTURE(i);
        CHECK(checks[i].Accepted());
        CHECK(games[i].EndSubmission(checks[i]).Succeeded == counts[i]);
        // A check can be recorded once; a second attempt fails for the counted ones, too.
        CHECK_FALSE(games[i].EndSubmission(checks[i]).Succeeded);
        if (counts[i]) CHECK(games[i].FindPlayer(Player)->LevelProfits.at(1) == levels[i].Profit);
    }
}

TEST_CASE("averages give the newest level the same weight as all earlier ones") {
    MpPlayer player;
    const auto after = [&](int value, MpCampaignStatType type) {
        player.UpdateStat("stat", value, type);
        return player.MpCampaignStats["stat"].StatValue;
    };
    // The first value is taken as it is. Then 12 and 16 give 14, and 14 and 20 give 17, where a
    // plain mean of all three would be 16. The later lines continue from the stored 17: the lowest
    // becomes 3, adding 4 makes 7, and the latest is 5.
    CHECK(after(12, MpCampaignStatType::Average) == Fix64(12));
    CHECK(after(16, MpCampaignStatType::Average) == Fix64(14));
    CHECK(after(20, MpCampaignStatType::Average) == Fix64(17));
    CHECK(after(3, MpCampaignStatType::Highest) == Fix64(17));
    CHECK(after(3, MpCampaignStatType::Lowest) == Fix64(3));
    CHECK(after(4, MpCampaignStatType::Additive) == Fix64(7));
    CHECK(after(5, MpCampaignStatType::Latest) == Fix64(5));
}
