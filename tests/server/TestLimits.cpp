#include <algorithm>
#include <filesystem>
#include <random>
#include <thread>

#include "base/Binary.hpp"
#include "base/Files.hpp"
#include "base/Keys.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "tests/FullDisk.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/Test.hpp"
#include "tests/server/CampaignPlayer.hpp"
#include "tests/server/PostgresServer.hpp"

// Tests how much a single account can store, and how long it can make others wait.
using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

namespace {

Multiplayer::Parameters ForMatch(int match) { return {{"match", std::to_string(match)}}; }

std::string ToUrl(std::string text) {
    text.erase(text.find_last_not_of('=') + 1);
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    return text;
}
std::string ToUrlBase64(const std::string& text) {
    return ToUrl(Base::ToBase64({reinterpret_cast<const uint8_t*>(text.data()), text.size()}));
}

}  // namespace

TEST_CASE("invitations store only the invited players, and the number of games per player is limited") {
    TestServer server([](Server::Settings& settings) { settings.GamesPerPlayer = 2; });
    const Player bob = server.Join("Bob");
    std::vector<Player> hosts;
    for (const char* name : {"Ada", "Cyd", "Dot"}) hosts.push_back(server.Join(name));
    for (const Player& host : hosts) {
        const std::vector<int32_t> often(5000, bob.ID);
        host.Ask(Endpoints::MakePrivateSingleGame, {}, {often, 1234567892, "plains", 12000, 800, 2, 0});
    }
    const auto invited = bob.Ask(Endpoints::GetRoomInvites).SingleGameLobbies;
    REQUIRE(invited.size() == 3);
    CHECK(invited[0].SingleGameLevelInfo->UserIDs.size() == 2);
    const auto accept = [&](size_t i) {
        return bob.Refusal(Endpoints::AcceptSingleGameInvite, {{"lobby", std::to_string(invited[i].ID)}});
    };
    CHECK(accept(0) == "200");
    CHECK(accept(1) == "200");
    CHECK(accept(1) == "200");  // repeating a request doesn't count as another game
    CHECK(accept(2) == "400 too_many_games");
}

TEST_CASE("a player in the maximum number of games doesn't prevent others in the household from playing") {
    TestServer server([](Server::Settings& settings) {
        settings.GamesPerPlayer = 5;
        settings.PlayersPerHousehold = 1;
    });
    const Player eve = server.Join("Eve"), ada = server.Join("Ada");
    const auto find = [&](const Player& player) {
        server.Pass(2min);  // otherwise the server would treat the request as a repetition
        return player.Refusal(Endpoints::FindSingleGame);
    };
    for (int i = 0; i < 5; ++i) CHECK(find(eve) == "200");
    for (const char* answer : {"200", "400 too_many_games"}) CHECK(find(ada) == answer);
    CHECK(find(eve) == "400 too_many_games");
}

TEST_CASE("the newest finished levels are kept unchanged") {
    TestServer server([](Server::Settings& settings) { settings.FinishedPerPlayer = 2; });
    const Player ada = server.Join("Ada");
    for (int i = 0; i < 5; ++i) {
        const auto level = ada.Ask(Endpoints::FindSingleGame);
        const auto played = PlayMatch(server, level);
        auto padded = LevelCommandListFromBase64(played.ReplayCommandsBase64);
        for (LevelCommand& command : padded) command.Arguments.resize(200, Fix32(i));
        ada.Ask(Endpoints::SubmitSingleGame, ForMatch(level.MatchID), {0, ToBase64(padded), played.ReplayVersion});
        const int seat = ada.Ask(Endpoints::GetMatchResult, ForMatch(level.MatchID)).PlayerResults.at(0).PlayerID;
        auto own = ForMatch(level.MatchID);
        own.emplace_back("playerid", std::to_string(seat));
        CHECK(ada.Ask(Endpoints::GetSingleGameReplay, own).ReplayCommandsBase64 == played.ReplayCommandsBase64);
        server.Pass(2min);
    }
    CHECK(ada.Ask(Endpoints::GetActiveSingleGames).size() == 3);
    CHECK(server.OpenStore().Number("SELECT COUNT(*) FROM recordings") == 3);
}

TEST_CASE("a user with many addresses counts as one") {
    struct {
        const char *Address, *Household, *Premises, *Network;
    } const cases[] = {{"192.0.2.7", "192.0.2.7", "192.0.2.7", "192.0.2.7"},
                       {"::ffff:192.0.2.7", "192.0.2.7", "192.0.2.7", "192.0.2.7"},
                       {"2001:db8:1:203:4:5:6:7", "2001:db8:1:203::/64", "2001:db8:1:200::/56", "2001:db8:1::/48"},
                       {"unknown", "unknown", "unknown", "unknown"}};
    for (const auto& [address, household, premises, network] : cases) {
        CHECK(Server::Owner::At(address).Household == household);
        CHECK(Server::Owner::At(address).Premises == premises);
        CHECK(Server::Owner::At(address).Network == network);
    }
    Server::Settings settings;
    settings.AccountsPerMinute = 3;
    Server::Limits limits(settings);
    const auto countAllowed = [&](const char* prefix) {
        int allowed = 0;
        for (int i = 0; i < 100; ++i) {
            const auto who = Server::Owner::At(prefix + std::to_string(i));
            allowed += limits.TryUse(Server::Limits::Use::NewAccounts, who, {});
        }
        return allowed;
    };
    CHECK(countAllowed("2001:db8:1:2::") == 3);
    CHECK(countAllowed("2001:db8:1:3::") == 3);
    CHECK(countAllowed("192.0.2.") == 100);
    Server::Limits others(settings);
    int allowed = 0;
    for (int i = 0; i < 1000; ++i) {
        const auto who = Server::Owner::At("2001:db8:1:" + std::to_string(i) + "::1");
        allowed += others.TryUse(Server::Limits::Use::NewAccounts, who, {});
    }
    CHECK(allowed == 12);  // accounts that four home networks may create, 3 each

    // Even if one user has taken as much space as possible, another user must still get some.
    Server::Limits::Taken eve(limits, Server::Limits::Use::Bytes, Server::Owner::At("192.0.2.1", "1"));
    int64_t most = 0;
    while (eve.Take(most + 1'000'000)) most += 1'000'000;
    Server::Limits::Taken ada(limits, Server::Limits::Use::Bytes, Server::Owner::At("192.0.2.2", "2"));
    CHECK(most > 50'000'000);
    CHECK(ada.Take(most / 3));

    // One user must not be able to block others who share the same internet connection.
    const auto neighbour = Server::Owner::At("192.0.2.1", "3");
    Server::Limits::Taken bob(limits, Server::Limits::Use::Bytes, neighbour);
    CHECK(bob.Take(200'000));
    CHECK_FALSE(bob.Take(2'000'000));
    for (int account = 100; account < 200; ++account) {
        const auto who = Server::Owner::At("192.0.2.1", std::to_string(account));
        while (limits.TryUse(Server::Limits::Use::SavedBytes, who, {}, 2'000'000)) continue;
    }
    CHECK(limits.TryUse(Server::Limits::Use::SavedBytes, neighbour, {}, 200'000));
}

TEST_CASE("each household of a network has its own limits, and all of them together have higher ones") {
    TestServer server([](Server::Settings& settings) {
        settings.BehindProxy = true;
        settings.PublicAddress = "https://play.example.org";
        settings.MegabytesPerPlayer = settings.PlayersPerHousehold = 1;
    });
    struct {
        const char *Address, *Answer;
    } const cases[]{{"2001:db8:1:1::1", "200"},   {"2001:db8:1:1::2", "429"},
                    {"2001:db8:1:2::1", "200"},   {"2001:db8:1:3::1", "429"},  // this /56 network has reached its limit
                    {"2001:db8:1:103::1", "200"}, {"2001:db8:1:203::1", "200"},
                    {"2001:db8:1:303::1", "429"}, {"2001:db8:2:5::1", "200"}};
    for (const auto& one : cases) {
        CAPTURE(one.Address);
        AskingFrom = one.Address;
        const Player player = server.Join("At " + AskingFrom.substr(9));
        CHECK(player.Refusal(Endpoints::PostCloudSave, {}, {std::string(700'000, 'x')}) == one.Answer);
    }
    AskingFrom.clear();
}

TEST_CASE("known players can log in even if the disk is full") {
    TestServer server;
    const Player ada = server.LogInWithKey("ada");
    server.Pass(2h);  // visits in quick succession aren't recorded
    {
        const FullDisk full;
        CHECK(server.LogInWithKey("ada").ID == ada.ID);
        CHECK(ada.Refusal(Endpoints::GetActiveCampaigns) == "200");
        CHECK(ada.Refusal(Endpoints::GetAFKNotice, {{"id", std::to_string(ada.ID)}, {"seen", "0"}}) == "200");
        CHECK(ada.Refusal(Endpoints::GetCloudSave) == "200");
        if (!WantsPostgres())  // the full disk is only simulated for this process, not for PostgreSQL
            CHECK(ada.Refusal(Endpoints::PostCloudSave, {}, {"saved"}) == "500");
    }
    CHECK(ada.Refusal(Endpoints::PostCloudSave, {}, {"saved"}) == "200");
}

TEST_CASE("a player above the storage limit loses their oldest recordings, and other players nothing") {
    TestServer server([](Server::Settings& settings) {
        settings.MegabytesPerPlayer = settings.PlayersPerHousehold = 1;
        settings.GamesPerPlayer = 100;
    });
    const Player ada = server.Join("Ada"), eve = server.Join("Eve");
    // Creates commands that don't need a wagon and can't be compressed much.
    std::vector<LevelCommand> commands;
    std::mt19937 random(ReadSeed(1));
    for (int i = 0; i < 9900; ++i) {
        const auto draw = [&random](int whole) {
            return Fix32::FromRaw((whole << 16) + static_cast<int>(random() % (1 << 16)));
        };
        commands.push_back(
            {i / 10, CommandIDs::BATCHASSIGNWAGONS, -1, {draw(151), draw(static_cast<int>(random() % 1000))}});
    }
    const auto play = [&](const Player& player, const std::string& text) {
        const int match = player.Ask(Endpoints::FindSingleGame).MatchID;
        player.Ask(Endpoints::SubmitSingleGame, ForMatch(match), {0, text, Level::LATEST_REPLAY_VERSION});
        server.Pass(2min);
        return match;
    };
    const auto level = ada.Ask(Endpoints::FindSingleGame);
    ada.Ask(Endpoints::SubmitSingleGame, ForMatch(level.MatchID), PlayMatch(server, level));
    auto oldest = ForMatch(play(eve, ToBase64(commands)));
    for (int i = 1; i < 15; ++i) play(eve, ToBase64(commands));
    for (const auto& seat : eve.Ask(Endpoints::GetMatchResult, oldest).PlayerResults) {
        if (seat.UserID == eve.ID) oldest.emplace_back("playerid", std::to_string(seat.PlayerID));
    }
    CHECK(eve.Refusal(Endpoints::GetSingleGameReplay, oldest) == "400 recording_gone");
    auto store = server.OpenStore();
    CHECK(store.Number("SELECT COUNT(*) FROM recordings WHERE UserID = ?", ada.ID) == 1);
    CHECK(store.Number("SELECT SUM(Size) FROM recordings") <= 1 << 20);
    CHECK(store.Number("SELECT COUNT(*) FROM recordings WHERE UserID = ?", eve.ID) > 2);
    // The results remain although the recordings were deleted.
    CHECK(eve.Ask(Endpoints::GetActiveSingleGames).size() == 15);

    // Saves are never deleted. If players who share an internet connection store too much together, the server refuses
    // further large saves, but still accepts those of the usual size.
    const auto copy = [&](const std::string& name, size_t size) {
        return server.Join(name).Refusal(Endpoints::PostCloudSave, {}, {std::string(size, 'x')});
    };
    CHECK(copy("Bob", 700'000) == "200");
    CHECK(copy("Cyd", 700'000) == "429");
    CHECK(copy("Dot", 10'000) == "200");
    CHECK(copy("Bob", 10'000) == "409");
}

TEST_CASE("accounts without finished games are deleted after some weeks") {
    // With this setting, all players in one home together have the limits of a single player: five accounts.
    TestServer server([](Server::Settings& settings) { settings.PlayersPerHousehold = 1; });
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    const auto level = ada.Ask(Endpoints::FindSingleGame);
    ada.Ask(Endpoints::SubmitSingleGame, ForMatch(level.MatchID), PlayMatch(server, level));
    bob.Ask(Endpoints::PostCloudSave, {}, {"saved"});
    for (const char* name : {"Cyd", "Dot", "Eve"}) server.Join(name);
    CHECK_THROWS_WITH(server.Join("Fay"), "AuthHalvaneUser: 429 ");
    server.Pass(25h);
    for (const char* name : {"Fay", "Gus", "Hal"}) CHECK(server.Join(name).ID > 0);
    server.RunBackgroundTasks();
    CHECK(server.OpenStore().Number("SELECT COUNT(*) FROM users") == 7);
    server.Pass(41 * 24h);
    server.RunBackgroundTasks();
    std::vector<std::string> left;
    for (const auto& user : server.OpenStore().List<Server::User>("ORDER BY Name")) left.push_back(user.Name);
    CHECK(left == std::vector<std::string>{"Ada", "Bob"});
}

TEST_CASE("existing players neither prevent new accounts in their household nor are replaced by them") {
    // Gives all players at the same address together the limit of a single player: five new accounts a day.
    TestServer server([](Server::Settings& settings) { settings.PlayersPerHousehold = 1; });
    for (const char* name : {"Ada", "Bob", "Cyd", "Dot"})
        server.Join(name).Ask(Endpoints::PostCloudSave, {}, {"saved"});
    const CampaignPlayer eve(server.Join("Eve"));  // Eve's new account must still exist a day later
    CHECK_THROWS_WITH(server.Join("Fay"), "AuthHalvaneUser: 429 ");
    server.Pass(25h);
    for (const char* name : {"Fay", "Gus", "Hal", "Ida", "Joe"}) CHECK(server.Join(name).ID > 0);
    CHECK(eve.Player.Refusal(Endpoints::GetActiveCampaigns) == "200");
}

TEST_CASE("creating many accounts blocks the neighbours for an hour, not for a day") {
    TestServer server([](Server::Settings& settings) {
        settings.BehindProxy = true;
        settings.PublicAddress = "https://play.example.org";
        // With this setting, each internet connection can create five new accounts a day, and all connections of the
        // same network together can create twenty.
        settings.PlayersPerHousehold = 1;
    });
    const auto join = [&](const char* home, const std::string& name) {
        AskingFrom = home;
        try {
            return (name[0] == '#' ? server.LogIn(name, "secret") : server.Join(name)).ID > 0;
        } catch (const Refused& refused) {
            CHECK(refused.Status == 429);
            return false;
        }
    };
    SUBCASE("accounts without a name") {
        for (const char* account : {"#1", "#2", "#3", "#4", "#5"}) CHECK(join("2001:db8::1", account));
        CHECK_FALSE(join("2001:db8::1", "Ada"));
        server.Pass(61min);
        for (const char* name : {"Ada", "Bob", "Cyd", "Dot", "Eve"}) CHECK(join("2001:db8::1", name));
        CHECK_FALSE(join("2001:db8::1", "Fay"));
        server.Pass(61min);
        CHECK_FALSE(join("2001:db8::1", "Fay"));  // refused, because names remain reserved for a day
    }
    SUBCASE("accounts from all networks of one home") {
        int made = 0;
        for (const std::string home : {"1", "2", "3", "4", "5", "6", "7", "8"}) {
            for (int i = 0; i < 5; ++i) {
                made += join(("2001:db8:1:" + home + "::1").c_str(), "Eve " + home + std::to_string(i));
            }
        }
        CHECK(made == 10);
        CHECK(join("2001:db8:1:100::1", "Ada"));
    }
    SUBCASE("accounts from several homes of one provider") {
        for (const char* home : {"2001:db8:1:100::1", "2001:db8:1:200::1", "2001:db8:1:300::1", "2001:db8:1:400::1"}) {
            for (int i = 0; i < 5; ++i) CHECK(join(home, "Eve " + std::string(1, home[11]) + std::to_string(i)));
        }
        CHECK_FALSE(join("2001:db8:1:500::1", "Ada"));
        server.Pass(61min);
        CHECK(join("2001:db8:1:500::1", "Ada"));
        CHECK(join("2001:db8:1:600::1", "Bob"));
        CHECK_FALSE(join("2001:db8:1:100::1", "Eve again"));
        CHECK(server.OpenStore().Number("SELECT COUNT(*) FROM users WHERE IsLeaving = 0") == 20);
    }
    AskingFrom.clear();
}

TEST_CASE("a level can be left while it is being checked") {
    TestServer server;
    const Player ada = server.Join("Ada");
    for (int round = 0; round < 10; ++round) {
        const auto level = ada.Ask(Endpoints::FindSingleGame);
        const auto played = PlayMatch(server, level);
        std::string submitted;
        std::thread sender(
            [&] { submitted = ada.Refusal(Endpoints::SubmitSingleGame, ForMatch(level.MatchID), played); });
        std::this_thread::sleep_for(std::chrono::milliseconds(round * 3));
        CHECK(ada.Refusal(Endpoints::LeaveSingleGame, ForMatch(level.MatchID)) == "200");
        sender.join();
        CHECK((submitted == "200" || submitted == "404"));
    }
}

TEST_CASE("repeatedly joining and leaving doesn't extend the first year for ever") {
    TestServer server([](Server::Settings& settings) { settings.MinutesUntilMachines = 10'000; });
    const auto join = [&](const std::string& name) {
        CampaignPlayer player(server.Join(name));
        player.Player.Ask(Endpoints::SubmitReplay, player.With("occasion", 1), player.PlayLevel("idle").value());
        return player;
    };
    const CampaignPlayer ada = join("Ada");
    for (const char* name : {"Bob", "Cyd"}) CHECK(join(name).Game == ada.Game);
    CampaignPlayer last = join("Dot");
    const auto findEnd = [&] { return ada.Player.Ask(Endpoints::GetActiveCampaigns).at(0).TurnEnd; };
    const int64_t end = findEnd();
    for (const char* name : {"Eve", "Fay", "Gus"}) {
        server.Pass(1h);
        last.Player.Ask(Endpoints::LeaveGame, last.Game);
        CHECK(findEnd() == end);
        const CampaignPlayer next = join(name);
        CHECK(next.Game == ada.Game);
        CHECK(findEnd() == end);
        last.Player = next.Player;
    }
}

TEST_CASE("acting at the last moment doesn't extend a year for ever") {
    TestServer server([](Server::Settings& settings) { settings.MinutesUntilMachines = 0; });
    CampaignPlayer ada(server.Join("Ada"));
    const CampaignPlayer eve(server.Join("Eve"));
    server.RunBackgroundTasks();
    while (ada.Act()) continue;
    server.Pass(48h);
    eve.Player.Ask(Endpoints::LoanMoney, eve.With("units", 1));
    server.RunBackgroundTasks();
    CHECK(ada.Act());
}

TEST_CASE("a signed token with invalid contents is refused") {
    TestServer server;
    const std::string key = Base::Hmac(Server::ReadServerKey(server.Game->Options.Folder), "tokens");
    for (const char* claims : {R"({"sub":"1","role":"user"})", R"({"sub":1})", "[]", "", "{"}) {
        const std::string text = ToUrlBase64(R"({"alg":"HS256","typ":"JWT"})") + "." + ToUrlBase64(claims);
        const std::string digits = Base::Hmac(key, text);
        std::string seal;
        for (size_t i = 0; i < digits.size(); i += 2) {
            seal += static_cast<char>(std::stoi(digits.substr(i, 2), nullptr, 16));
        }
        CHECK(AskWeb("GET", server.Address + "/friends", text + "." + ToUrlBase64(seal)).Status == 401);
    }
    CHECK(server.Join("Ada").Refusal(Endpoints::GetFriends) == "200");
}
