/*
 * Checks the statistics that are computed from stored campaigns and written as a table. The first
 * test hands two identical, manually edited games to GetAllStats and compares single rows. The
 * second takes the whole path: campaign files in a temporary folder, definitions fetched through a
 * callback, replayed levels and a CSV file.
 */
#include <filesystem>
#include <fstream>
#include <sstream>

#include "core/multiplayer/MatchMessages.hpp"
#include "core/records/Json.hpp"
#include "tests/Test.hpp"
#include "tests/core/multiplayer/Game.hpp"
#include "tools/online-stats/MpStatsExtractor.hpp"

using namespace Gushmere;
using namespace Gushmere::Multiplayer;
using Values = MpStatsExtractor::Values;

namespace {

// Creates a game in which user 101 is still playing, user 102 left in the third year, and two seats are AIs.
MpCampaign SomeGame() {
    MpCampaign game = Testing::NewGame(2);
    const DateTime start = game.CreationDate;
    // 90 minutes until the match is full and 48 hours until its end give the expected rows 1.5 and
    // 48, once per game.
    game.FillDate = {start.Ticks + 90 * 60 * DateTime::TicksPerSecond};
    game.EndDate = {start.Ticks + 48 * 3600 * DateTime::TicksPerSecond};
    MpPlayer& stays = game.CampaignPlayers[0];
    MpPlayer& leaves = game.CampaignPlayers[1];
    // User 102 is knocked out on occasion 3, when the latest entries are 10 and 3, so the expected
    // stock difference is 7. The 30 of occasion 4 comes later and must not count.
    stays.StocksPerOccasion = {{2, 10}, {4, 30}};
    stays.AfkOnOccasions = {2};
    leaves.KnockoutOccasion = 3;
    leaves.StocksPerOccasion = {{2, 3}};
    // Both users are AFK on occasion 2 and only this one on occasion 3. With two such games, the
    // AFK row is 0, 4, 2, where index 0 stands for occasion 1. The row that counts turns with at
    // least one AFK is 0, 2, 2.
    leaves.AfkOnOccasions = {2, 3};
    leaves.OwnedUpgrades = {{game.Campaign->Upgrades[0].Name, 2}};
    leaves.StockAuctionBids = {{2, 700}};
    return game;
}

}  // namespace

TEST_CASE("stored campaigns are exported as a table") {
    const std::vector<MpCampaign> games{SomeGame(), SomeGame()};
    std::ostringstream console;
    const MpStatsExtractor extractor("", {}, console);
    const auto stats = extractor.GetAllStats(games, 3, false);
    const std::string upgrade = games[0].Campaign->Upgrades[0].Name;
    const double price = games[0].Campaign->Upgrades[0].Price;
    const std::pair<const char*, Values> rows[] = {
        {"Number of matches played", {0, 0, 2}},         {"Hours until match is filled", {1.5, 1.5}},
        {"Hours until match completes", {48, 48}},       {"Number of AFK per turn", {0, 4, 2}},
        {"Turns with at least one AFK", {0, 2, 2}},      {"% of players that used saloon in a match", {0}},
        {"Stock difference when player left", {7, 7}},   {"Total games with leavers", {2}},
        {"Leavers per turn number", {0, 0, 2}},          {"Total AFK kicks", {0}},
        {"AFK kicks per turn number", {0, 0, 2}},        {"Total of AFK players per turn", {0, 4, 2}},
        {"Winning land bids for occasion 1", Values(8)},
    };
    for (const auto& [title, values] : rows) {
        // A lambda can't capture a structured binding on every compiler, and CAPTURE may use one,
        // hence this plain reference.
        const auto& name = title;
        CAPTURE(name);
        REQUIRE(stats.Find(name));
        CHECK(*stats.Find(name) == values);
    }
    // Each of the two games has one purchase on occasion 2, so index 1 holds at least 2.
    CHECK(stats.Find("Upgrade '" + upgrade + "' bought per turn")->at(1) >= 2);
    CHECK(stats.Find("Upgrade spendings per turn")->at(1) >= 2 * price);
    CHECK(stats.ToCsv().starts_with("Number of matches played,0,0,2\nHours until match is filled,1.5,1.5\n"));
}

TEST_CASE("a folder of campaigns is read with the server's definitions, and its levels are replayed") {
    const auto folder = std::filesystem::temp_directory_path() / "gushmere-stored-campaigns";
    const auto target = std::filesystem::temp_directory_path() / "gushmere-campaigns.csv";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    for (const char* name : {"1", "2"}) {
        MpCampaign game = Testing::NewGame(1);
        REQUIRE(game.AutoResolveSubmitLevel(*game.FindPlayer(11), ""));
        std::ofstream(folder / name) << game.ToStoredText();
    }
    std::vector<std::string> asked;
    // Plays the server's part and notes each address. The definition's answer contains 6 as the ID
    // of the level configuration, which leads to the second request, for levelconfigs/6.
    const auto server = [&](const std::string& url) {
        asked.push_back(url);
        const Campaign::Campaign& definition = *Testing::OnlineDefinition();
        if (url == "http://server/campaigns/1") {
            return ToJson(Models::GetCampaignDefinition{1, "", 1, 0, ToJson(definition), 6, 7});
        }
        REQUIRE(url == "http://server/levelconfigs/6");
        return ToJson(Models::GetLevelConfig{6, "", 1, ToJson(definition.Config), ""});
    };
    std::ostringstream console;
    MpStatsExtractor("http://server", server, console).WriteAllToCsv(folder.string(), target.string(), true);
    // Two files cause only two requests, one for the definition and one for its level
    // configuration. The second campaign must therefore reuse what was fetched for the first.
    CHECK(asked.size() == 2);
    CHECK(console.str().find("Number of replays with errors: 0\n") != std::string::npos);
    std::ifstream file(target);
    const std::string table{std::istreambuf_iterator<char>(file), {}};
    // The two levels of this game contain no commands and lasted as long as possible.
    CHECK(table.find("\nShort levels per turn,0,0") != std::string::npos);
    // Each of the two files contributes one level to the 2.
    CHECK(table.find("\nPotential cheese levels per turn,0,2") != std::string::npos);
    std::filesystem::remove_all(folder);
    std::filesystem::remove(target);
}
