#include <algorithm>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <thread>

#include "base/Files.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "server/BannedWords.hpp"
#include "server/Settings.hpp"
#include "server/store/Tables.hpp"
#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"
#include "tests/server/CampaignPlayer.hpp"
#include "tests/server/PostgresServer.hpp"
#include "tests/server/ServerProcess.hpp"

// Tests the features for people who operate a private server.
using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

namespace {

std::string FindFault(const std::string& folder, const std::string& settings) {
    std::ofstream(folder + "/settings.json") << settings;
    try {
        Server::ReadSettings(folder);
    } catch (const std::exception& error) {
        return error.what();
    }
    return "";
}

DateTime FindTurnEnd(const Player& player) { return {player.Ask(Endpoints::GetActiveCampaigns).at(0).TurnEnd}; }

}  // namespace

TEST_CASE("invalid settings are reported with their file") {
    TestServer server;
    const std::string folder = server.Game->Options.Folder;
    const char* const typed = R"({"Administrators": ["abcdefgh"], "PublicAddress": "https://play.example.org/"})";
    CHECK(FindFault(folder, typed).empty());
    CHECK(Server::ReadSettings(folder).Administrators.at(0) == "ABCDEFGH");
    CHECK(Server::ReadSettings(folder).PublicAddress == "https://play.example.org");
    for (const char* fault : {R"({"Workers": 0})", R"({"Wrokers": 4})", R"({"Workers": "4"})", R"({"Workers" 4})",
                              R"({"JoinHours": -1})", R"({"BehindProxy": true})", "["}) {
        CAPTURE(fault);
        CHECK(FindFault(folder, fault).starts_with(folder + "/settings.json: "));
    }
}

TEST_CASE("a server doesn't start if its public campaign can't be played online") {
    for (const char* name : {"underground", "gushmere_mpmpa"}) {
        CAPTURE(name);
        CHECK_THROWS_AS(TestServer([&](Server::Settings& settings) { settings.PublicCampaign = name; }),
                        std::runtime_error);
    }
    TestServer server([](Server::Settings& settings) { settings.PublicCampaign.clear(); });
    CHECK(server.Join("Ada").Refusal(Endpoints::FindRoom) == "400 no_public_campaign");
}

TEST_CASE("--help explains each setting with its current value") {
    const std::string help = Base::ReadText(SourceFolder + "/data/help/gushmere-serve.txt");
    const Server::Settings usual;
    Server::Settings::Fields(usual, [&](const std::string& name, const auto& value) {
        std::string line = "\n  " + name + std::string(25 - name.size(), ' ');
        if (name != "BannedWords") line += nlohmann::json(value).dump() + " ";
        CAPTURE(line);
        CHECK((help.find(line) != std::string::npos || help.find(line.substr(0, line.size() - 1) + "\n") != help.npos));
    });
}

TEST_CASE("a name can contain a banned word's letters within other words") {
    const auto isBanned = [](const char* name) {
        return Server::HasBannedWord(name, Server::ListDefaultBannedWords());
    };
    for (const char* name : {"Shit", "Big Shit", "BigShit", "sh1t", "S.H.I.T", "xXfuckerXx", "FuckYou", "一个傻逼",
                             "傻 逼", "s\u00ADhit", "shıt", "fucĸ", "shìt", "\u0405\u0415\u0425"}) {
        CAPTURE(name);
        CHECK(isBanned(name));
    }
    for (const char* name :
         {"Scunthorpe", "Matsushita", "Essex", "Sniggers", "Peniston", "Dick", "Hancock", "Nazim", "Pornchai", "Grape",
          "Assassin", "妈妈的家", "小川", "Ольга", "12345", "Fücks", "Pomona"}) {
        CAPTURE(name);
        CHECK_FALSE(isBanned(name));
    }
    TestServer server([](Server::Settings& settings) { settings.BannedWords = {"oil*"}; });
    const Player ada = server.Join("Ada");
    CHECK(ada.Refusal(Endpoints::PostUsernameChange, {}, {"Oily Ada"}) == "400 username_contains_banned_word");
    CHECK(ada.Refusal(Endpoints::UsernameValid, {{"Username", "Foil"}}) == "200");
}

TEST_CASE("behind a proxy, direct connections are refused unless the host allows them") {
    struct Case {
        bool BehindProxy;
        const char* Listens;
        bool IsOpen;
    };
    for (const Case& test : {Case{false, "", true},
                             {true, "", false},
                             {true, "0.0.0.0", true},
                             {true, "::", true},
                             {false, "127.0.0.1", false}}) {
        CAPTURE(test.BehindProxy);
        CAPTURE(test.Listens);
        TestServer server([&](Server::Settings& settings) {
            settings.BehindProxy = test.BehindProxy;
            settings.PublicAddress = "https://play.example.org";
            settings.ListenAddress = test.Listens;
        });
        Player ada = server.Join("Ada");
        CHECK(ada.Refusal(Endpoints::GetFriends) == "200");
        ada.Address.replace(ada.Address.find("127.0.0.1"), 9, "127.0.0.2");  // uses another address of this machine
        CHECK((ada.Refusal(Endpoints::GetFriends) == "200") == test.IsOpen);
    }
}

TEST_CASE("invalid levels are archived if the host wants it") {
    TestServer server;
    const std::string folder = server.Game->Options.Folder;
    CHECK(FindFault(folder, R"({"RejectedLevels": "rejected"})").empty());
    const std::string kept = Server::ReadSettings(folder).RejectedLevels;
    CHECK(kept == folder + "/rejected");
    TestServer curious([&](Server::Settings& settings) { settings.RejectedLevels = kept; });
    const Player ada = curious.Join("Ada");
    const Multiplayer::Parameters match{{"match", std::to_string(ada.Ask(Endpoints::FindSingleGame).MatchID)}};
    CHECK(ada.Refusal(Endpoints::SubmitSingleGame, match, {0, "none", Level::LATEST_REPLAY_VERSION}) ==
          "400 level_not_accepted");
    CHECK(std::distance(std::filesystem::directory_iterator(kept), {}) == 3);
}

TEST_CASE("a damaged game doesn't affect others") {
    TestServer server;
    const CampaignPlayer ada(server.Join("Ada"));
    const auto match = ada.Player.Ask(Endpoints::FindSingleGame);
    server.Pass(10min);
    server.RunBackgroundTasks();  // fills the free seats with AIs
    const CampaignPlayer bob(server.Join("Bob"));
    const std::string before = std::to_string(FindTurnEnd(bob.Player).Ticks);
    auto db = server.OpenStore();
    db.Do("UPDATE gamerecords SET Record = '{\"Estates\": 7}' WHERE ID = ?", std::stoi(ada.Game[0].second));
    db.Do("UPDATE matches SET Level = '[' WHERE ID = ?", match.MatchID);
    server.Pass(49h);
    server.RunBackgroundTasks();
    const Player bobNow = server.Join("Bob"), adaNow = server.Join("Ada");
    CHECK(std::to_string(FindTurnEnd(bobNow).Ticks) != before);
    // The name is empty, which tells the client to request the game's state again.
    CHECK(adaNow.Ask(Endpoints::GetActiveCampaigns).at(0).DefinitionName.empty());
    CHECK(adaNow.Refusal(Endpoints::GetOccasionData, ada.Game) == "400 game_is_damaged");
    CHECK(adaNow.Refusal(Endpoints::GetActiveSingleGames) == "200");
    CHECK(db.Number("SELECT COUNT(*) FROM asidegames") > 0);
    CHECK(adaNow.Refusal(Endpoints::DeleteUserData) == "200");
}

// Games can lose their rules if a backup is restored while the database is in use.
TEST_CASE("games without rules are listed as such, and can be left") {
    TestServer server;
    const Player ada = server.Join("Ada");
    auto db = server.OpenStore();
    const int lost = 4;
    for (int i = 0; i < lost; ++i) {
        const int game = ada.Ask(Endpoints::FindRoom).GameID;
        db.Do("UPDATE games SET DefinitionID = 7, Occasion = 5, FreeSeats = 0 WHERE ID = ?", game);
        server.Pass(2min);
    }
    const int sound = ada.Ask(Endpoints::FindRoom).GameID;
    const auto list = [&] { return ada.Ask(Endpoints::GetActiveCampaigns); };
    CHECK(list().size() == lost + 1);
    for (const auto& game : list()) {
        CHECK(game.DefinitionName.empty() == (game.ID != sound));
        if (game.ID != sound) ada.Ask(Endpoints::LeaveGame, {{"game", std::to_string(game.ID)}});
    }
    CHECK(list().size() == 1);
}

TEST_CASE("a server's downtime extends all time limits") {
    TestServer server;
    const Player ada = server.Join("Ada");
    ada.Ask(Endpoints::FindRoom);
    const auto match = ada.Ask(Endpoints::FindSingleGame);
    server.RunBackgroundTasks();
    const auto minutesLeft = [&](DateTime end) {
        return (end.UnixSeconds() - server.Game->Options.Clock().UnixSeconds()) / 60;
    };
    const auto turn = minutesLeft(FindTurnEnd(ada));
    server.Sleep(50h);
    const TestServer morning(server);
    server.RunBackgroundTasks();
    CHECK(minutesLeft(FindTurnEnd(ada)) == turn);
    CHECK(minutesLeft({ada.Ask(Endpoints::GetActiveSingleGames).at(0).SubmissionThreshold}) ==
          minutesLeft({match.ExpirationTime}) + 50 * 60);
    server.RunBackgroundTasks();
    CHECK(minutesLeft(FindTurnEnd(ada)) == turn);
}

TEST_CASE("a wrong clock costs no game, no account and no time") {
    for (const auto wrong : {-1100 * 24h, -20 * 24h, 1h, 20 * 24h, 730 * 24h}) {
        TestServer server;
        const Player ada = server.Join("Ada"), bob = server.Join("Bob");
        const CampaignPlayer timed(server.Join("Cyd"));
        ada.Ask(Endpoints::MakePrivateRoom, {}, {{bob.ID}, "gushmere_mpmap", -1, -1, 0, true});
        bob.Ask(Endpoints::AcceptInvite,
                {{"lobby", std::to_string(bob.Ask(Endpoints::GetRoomInvites).Lobbies.at(0).ID)}});
        server.RunBackgroundTasks();
        const auto end = FindTurnEnd(timed.Player);
        const CampaignPlayer untimed(ada, ada.Ask(Endpoints::GetActiveCampaigns).at(0).ID);
        server.Sleep(wrong);
        server.RunBackgroundTasks();
        CHECK(server.Join("Ada").Refusal(Endpoints::LoanMoney, untimed.With("units", 1)) == "200");
        server.Join("Dot");
        server.Sleep(-wrong);
        server.RunBackgroundTasks();
        CHECK(FindTurnEnd(server.Join("Cyd")) == end);
        CHECK(server.Join("Bob").Ask(Endpoints::GetActiveCampaigns).size() == 1);
        CHECK(server.OpenStore().Number("SELECT COUNT(*) FROM users WHERE IsLeaving = 0") == 4);
        // A server whose clock is ahead uses the same database.
        const int64_t ahead = server.Game->Options.Clock().Ticks + 400 * 24 * 3600 * DateTime::TicksPerSecond;
        server.OpenStore().Insert(Server::Process{"https://elsewhere.example.org", ahead});
        server.RunBackgroundTasks();
        CHECK(FindTurnEnd(server.Join("Cyd")) == end);
    }
}

TEST_CASE("a server can use a database that lacks newer tables") {
    TestServer server;
    const Player ada = server.Join("Ada");
    server.OpenStore().Do("ALTER TABLE users DROP COLUMN KeptBytes");
    server.OpenStore().Do("DROP TABLE looks");
    const TestServer next(server);
    const Player there{.Address = next.Address, .Token = ada.Token};
    CHECK(there.Refusal(Endpoints::PostCloudSave, {}, {"saved"}) == "200");
    CHECK(there.Refusal(Endpoints::SetEquippedCosmetics, {}, {{3, 14}}) == "200");
}

TEST_CASE("games without players are deleted, finished ones later, and the number per player is limited") {
    TestServer server([](Server::Settings& settings) { settings.GamesPerPlayer = 3; });
    const Player ada = server.Join("Ada");
    const auto count = [&] {
        auto db = server.OpenStore();
        int64_t rows = 0;
        for (const char* table : {"games", "gamerecords", "gameseats", "recordings", "matches", "matchseats"}) {
            rows += db.Number(std::string("SELECT COUNT(*) FROM ") + table);
        }
        return rows;
    };
    for (int i = 0; i < 3; ++i) {
        const Multiplayer::Parameters game{{"game", std::to_string(ada.Ask(Endpoints::FindRoom).GameID)}};
        const Multiplayer::Parameters match{{"match", std::to_string(ada.Ask(Endpoints::FindSingleGame).MatchID)}};
        for (int sent = 0; sent < 2; ++sent) {
            CHECK(ada.Refusal(Endpoints::LeaveGame, game) == "200");
            CHECK(ada.Refusal(Endpoints::LeaveSingleGame, match) == "200");
        }
        CHECK(count() == 0);
    }
    for (int i = 0; i < 3; ++i) {
        ada.Ask(Endpoints::FindSingleGame);
        server.Pass(2min);
    }
    CHECK(ada.Refusal(Endpoints::FindSingleGame) == "400 too_many_games");
    server.Pass(24h * 70);
    server.RunBackgroundTasks();
    CHECK(count() == 0);
}

TEST_CASE("an AI takes a banned player's seat") {
    TestServer server([](Server::Settings& settings) { settings.MinutesUntilMachines = 0; });
    const Player ada = server.Join("Ada");
    const CampaignPlayer eve(server.Join("Eve")), bob(server.Join("Bob"));
    server.RunBackgroundTasks();
    server.OpenStore().Do("UPDATE users SET Administrator = 1 WHERE ID = ?", ada.ID);
    ada.Ask(Endpoints::BanUser, {{"userid", std::to_string(eve.Player.ID)}});
    const auto seats = bob.Player.Ask(Endpoints::GetCampaignStatus, bob.Game).PlayerStatuses;
    CHECK(std::ranges::count(seats, true, &Models::PlayerStatus::IsBot) == 3);
    CHECK(eve.Player.Refusal(Endpoints::GetFriends) == "403 login_blocked");
}

TEST_CASE("two simultaneous searches of a player result in one seat") {
    TestServer server;
    for (int round = 0; round < 10; ++round) {
        const Player ada = server.Join("Ada" + std::string(1, static_cast<char>('a' + round)));
        std::vector<std::thread> threads;
        for (int i = 0; i < 4; ++i) {
            threads.emplace_back([&] {
                ada.Ask(Endpoints::FindRoom);
                ada.Ask(Endpoints::FindSingleGame);
            });
        }
        for (std::thread& thread : threads) thread.join();
        CHECK(ada.Ask(Endpoints::GetActiveCampaigns).size() == 1);
        CHECK(ada.Ask(Endpoints::GetActiveSingleGames).size() == 1);
    }
}

TEST_CASE("the database's address has the README's format, and a backup of a running server is complete") {
    TestServer store;
    const std::string folder = store.Game->Options.Folder + "/process", copy = folder + "/copy.db";
    std::filesystem::create_directory(folder);
    ServerProcess server(folder, WantsPostgres() ? MakePostgresDatabaseAtHost() : "sqlite3:" + folder + "/server.db",
                         FindFreePort());
    server.Start();
    Player ada{.Address = server.Address()};
    ada.Token = ada.Ask(Endpoints::AuthHalvaneUser, {}, {"ada", "secret", "", ""}).AuthToken;
    const int game = ada.Ask(Endpoints::FindRoom).GameID;
    const auto run = [&](const std::string& words) {
        const std::string program = BuiltFolder + "/../server/gushmere-serve";
        return std::system((program + " " + words + " > " + folder + "/said 2>&1").c_str()) == 0;
    };
    if (WantsPostgres()) {
        CHECK_FALSE(run("--database " + server.Database + " --backup " + copy));
        CHECK(Base::ReadText(folder + "/said").find("pg_dump") != std::string::npos);
        return;
    }
    const auto refuses = [&](const std::string& words, const std::string& why) {
        CAPTURE(words);
        CHECK_FALSE(run(words));
        CHECK(Base::ReadText(folder + "/said").find(why) != std::string::npos);
    };
    std::filesystem::create_symlink(folder + "/server.db", folder + "/link.db");
    for (const char* own : {"/server.db", "/server.db-wal", "/../process/server.db", "/link.db"}) {
        refuses("--data " + folder + " --backup " + folder + own, "another name");
    }
    refuses("--data " + folder + "/elsewhere --delete ABCDEFGH", "There is no database");
    CHECK_FALSE(std::filesystem::exists(folder + "/elsewhere"));
    refuses("--data " + folder + " --backup " + folder + "/gone/copy.db", "no folder " + folder + "/gone");
    std::filesystem::create_directory(folder + "/full");
    refuses("--data " + folder + " --backup " + folder + "/full", "full");
    // A failed backup must not leave an incomplete file, since it contains the server's key.
    CHECK_FALSE(std::filesystem::exists(folder + "/full.new"));
    refuses("--data " + folder + " --port " + server.Address().substr(server.Address().rfind(':') + 1), "is taken");
    for (int day = 0; day < 2; ++day) CHECK(run("--data " + folder + " --backup " + copy));
    CHECK(Server::Database("sqlite3:" + copy).Find<Server::Game>("WHERE ID = ?", game).has_value());

    // Damages the database. When the server starts again, it must not report that it is ready.
    server.Kill();
    std::ofstream(folder + "/server.db", std::ios::trunc) << std::string(50000, 'x');
    CHECK_FALSE(run("--port 0 --data " + folder));
    const std::string said = Base::ReadText(folder + "/said");
    CHECK(said.find("put a backup in its place") != std::string::npos);
    CHECK(said.find("ready") == std::string::npos);
}
