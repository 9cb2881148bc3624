#include <algorithm>
#include <cstdlib>
#include <random>

#include "core/level/BinaryRecords.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"
#include "tests/server/CampaignPlayer.hpp"
#include "tests/server/PostgresServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

namespace {

Models::PostChallengeScore PlayChallenge(const TestServer& server, const Player& player, int challenge,
                                         std::string_view style) {
    const auto given = player.Ask(Endpoints::GetChallengeLevelInput, {{"challenge", std::to_string(challenge)}});
    const LevelConfig rules = server.Game->Rules.GetLevelRules(given.LevelConfig, given.Upgrades, given.Campaign);
    const TenantLevelInput brought{given.Dynamites};
    constexpr int Version = Level::LATEST_REPLAY_VERSION;
    const auto level = given.DeepMode
                           ? Level::Create(rules, DeepModeLevelGenConfig::Classic(), given.ToDeepModeLevelGenInput(),
                                           brought, true, true, false, Version)
                           : Level::Create(rules, LevelGenConfig::Classic(), given.ToLevelGenInput(), brought, true,
                                           true, false, Version);
    PlayLevel(*level, *FindPlayStyle(style));
    level->StoreWagonAssignmentCommands();
    return {0, 0, ToBase64(level->Replay->Commands), Version, challenge};
}

// A table with a column "UserID". The list is read from the database, so that it also contains new tables.
struct UserTable {
    static constexpr auto Table = "usertables";
    GUSHMERE_MEMBERS((std::string, Name))
};
std::vector<UserTable> ListUserTables(Server::Database& db) {
    db.Do(std::string("CREATE TEMP VIEW usertables AS SELECT ") +
          (WantsPostgres()
               ? "CAST(table_name AS TEXT) AS Name FROM information_schema.columns WHERE column_name = 'userid'"
               : "tables.name AS Name FROM sqlite_master tables, pragma_table_info(tables.name) columns WHERE "
                 "columns.name = 'UserID'"));
    return db.List<UserTable>("");
}

}  // namespace

TEST_CASE("everybody can play the daily challenge once; boards and recordings are available") {
    TestServer server;
    server.RunBackgroundTasks();
    const Player ada = server.Join("Ada"), bob = server.Join("Bob"), cyd = server.Join("Cyd");
    const auto info = ada.Ask(Endpoints::GetCurrentChallenge);
    const Multiplayer::Parameters where{{"challenge", std::to_string(info.ChallengeID)}};
    const auto score = [&](const Player& player) {
        return ada.Ask(Endpoints::GetChallengeScore,
                       {{"userid", std::to_string(player.ID)}, {"challengeid", std::to_string(info.ChallengeID)}});
    };
    const auto adas = PlayChallenge(server, ada, info.ChallengeID, "sound");
    const auto bobs = PlayChallenge(server, bob, info.ChallengeID, "idle");
    CHECK(ada.Refusal(Endpoints::GetMyNearScores, where) == "400 challenge_not_submitted_score");
    auto byOlderRules = PlayChallenge(server, ada, info.ChallengeID, "idle");
    --byOlderRules.ReplayVersion;
    CHECK(ada.Refusal(Endpoints::SumbitChallengeScore, {}, byOlderRules) == "400 level_not_accepted");
    ada.Ask(Endpoints::SumbitChallengeScore, {}, adas);
    ada.Ask(Endpoints::SumbitChallengeScore, {}, adas);
    CHECK(ada.Refusal(Endpoints::SumbitChallengeScore, {}, bobs) == "400 challenge_already_played");
    auto recording = where;
    recording.emplace_back("user", std::to_string(ada.ID));
    CHECK(bob.Refusal(Endpoints::GetChallengeReplay, recording) == "400 challenge_play_first");
    bob.Ask(Endpoints::SumbitChallengeScore, {}, bobs);
    CHECK(bob.Ask(Endpoints::GetChallengeReplay, recording).ReplayCommandsBase64 == adas.ReplayCommandsBase64);

    const bool adaLeads = score(ada).Score > score(bob).Score;
    CHECK(score(ada).Rank == (adaLeads ? 1 : 2));
    const auto top = cyd.Ask(Endpoints::GetTopScores, where);
    REQUIRE(top.size() == 2);
    CHECK(top[0].Score >= top[1].Score);
    CHECK(cyd.Ask(Endpoints::GetTopScoresNumRows, where).Count == 2);
    CHECK(cyd.Ask(Endpoints::GetFriendScores, where).empty());
    CHECK(ada.Ask(Endpoints::GetFriendScores, where).size() == 1);
    ada.Ask(Endpoints::MakeFriendRequest, {{"friend", "Bob"}});
    bob.Ask(Endpoints::AcceptFriendRequest, {{"friend", std::to_string(ada.ID)}});
    CHECK(ada.Ask(Endpoints::GetFriendScores, where).size() == 2);
    CHECK(ada.Ask(Endpoints::GetMyNearScores, where).Scores.size() == 2);
    CHECK(ada.Ask(Endpoints::GetTopUserScores, {{"id", std::to_string(bob.ID)}, {"count", "5"}})
              .RankedChallengeScores.at(0)
              .Position == (adaLeads ? 2 : 1));

    // Only administrators can ban a user, so Ada's request must be refused.
    const Multiplayer::Parameters whom{{"userid", std::to_string(bob.ID)}};
    CHECK(ada.Refusal(Endpoints::BanUser, whom) == "403");
    server.OpenStore().Do("UPDATE users SET Administrator = 1 WHERE ID = ?", ada.ID);
    ada.Ask(Endpoints::BanUser, whom);
    CHECK(cyd.Ask(Endpoints::GetTopScores, where).size() == 1);
    CHECK(ada.Ask(Endpoints::GetFriendScores, where).size() == 1);
    CHECK(ada.Ask(Endpoints::GetFriendScoresNumRows, where).Count == 1);
    CHECK(bob.Refusal(Endpoints::GetFriends) == "403 login_blocked");

    // Deleting the user's data doesn't allow another attempt.
    ada.Ask(Endpoints::DeleteChallengeData);
    CHECK(cyd.Ask(Endpoints::GetTopScores, where).empty());
    CHECK(ada.Refusal(Endpoints::SumbitChallengeScore, {}, adas) == "400 challenge_already_played");
    // Eve logs in with somebody else's account number before its owner does. This mustn't use up the owner's attempt at
    // the challenge.
    const Player eve = server.LogIn("4711", "a guess");
    eve.Ask(Endpoints::SumbitChallengeScore, {}, bobs);
    eve.Ask(Endpoints::DeleteUserData);
    server.RunBackgroundTasks();
    CHECK(server.LogIn("4711", "sesame").Refusal(Endpoints::SumbitChallengeScore, {}, bobs) == "200");
    // When the challenge is over, users who haven't played it can watch recordings as well.
    recording.back().second = std::to_string(server.LogIn("4711", "sesame").ID);
    CHECK(cyd.Refusal(Endpoints::GetChallengeReplay, recording) == "400 challenge_play_first");
    server.Pass(24h);
    CHECK(cyd.Refusal(Endpoints::GetChallengeReplay, recording) == "200");
    CHECK(cyd.Refusal(Endpoints::SumbitChallengeScore, {}, bobs) == "400 challenge_is_over");
}

TEST_CASE("a recording only counts for its first sender, and not for players who have watched it") {
    TestServer server;
    server.RunBackgroundTasks();
    const Player ada = server.Join("Ada"), bob = server.Join("Bob"), eve = server.Join("Eve");
    const int challenge = ada.Ask(Endpoints::GetCurrentChallenge).ChallengeID;
    const auto adas = PlayChallenge(server, ada, challenge, "sound"),
               idle = PlayChallenge(server, ada, challenge, "idle");
    ada.Ask(Endpoints::SumbitChallengeScore, {}, adas);
    bob.Ask(Endpoints::SumbitChallengeScore, {}, idle);
    const auto seen = bob.Ask(Endpoints::GetChallengeReplay,
                              {{"challenge", std::to_string(challenge)}, {"user", std::to_string(ada.ID)}});
    const std::string known = "400 challenge_recording_known";
    const auto send = [&](const Player& player, const std::vector<LevelCommand>& commands) {
        auto sent = adas;
        sent.ReplayCommandsBase64 = ToBase64(commands);
        return player.Refusal(Endpoints::SumbitChallengeScore, {}, sent);
    };
    const auto commands = LevelCommandListFromBase64(seen.ReplayCommandsBase64);
    CHECK(send(eve, commands) == known);
    auto copy = commands;  // a copied recording with later commands, moved positions, and many useless commands
    for (LevelCommand& command : copy) {
        command.Age += 101;
        for (Fix32& argument : command.Arguments) argument += Fix32(2);
    }
    CHECK(send(eve, copy) == known);
    const auto move = [](std::vector<LevelCommand> moved, int32_t most) {
        for (size_t i = 0; i < moved.size(); ++i) moved[i].Age += static_cast<int32_t>(i) % (most + 1);
        std::ranges::stable_sort(moved, {}, &LevelCommand::Age);
        return moved;
    };
    copy = move(copy, 8);
    CHECK(send(eve, copy) == known);
    CHECK(send(eve, move({commands.begin(), commands.begin() + 20}, 2)) == known);
    for (int32_t i = 0; i < 1000; ++i) {
        const LevelCommand useless{i * 7, i % 2 ? CommandIDs::WAGONOPERATELEFTLESS : CommandIDs::BUYDOWSER, -1, {}};
        copy.insert(std::ranges::upper_bound(copy, useless.Age, {}, &LevelCommand::Age), useless);
    }
    CHECK(send(eve, copy) == known);
    // An empty recording doesn't count as copied from another player.
    CHECK(eve.Refusal(Endpoints::SumbitChallengeScore, {}, idle) == "200");

    // The server must also accept honest players who build exactly the same pipes, which is likely because rigs snap to
    // wells that were found. Their recordings differ in the times of the commands: here each pause takes up to half a
    // second longer. So do short recordings, even if a player began exactly like somebody else.
    const auto isOpening = [&](const LevelCommand& command) { return command.Age <= commands[4].Age; };
    CHECK(send(server.Join("Hasty"), {commands.begin(), std::ranges::find_if_not(commands, isOpening)}) != known);
    // A player who gives a free command in every tick can't prevent others from giving it, too.
    for (const auto id : {CommandIDs::BATCHASSIGNWAGONS, CommandIDs::CREATESCANNERGHOST}) {
        std::vector<LevelCommand> always, sometimes;
        for (int32_t tick = 0; tick < 9000; ++tick) {
            always.push_back({tick, id, -1, {Fix32(151), Fix32(0)}});
            if (tick % 50 == 0) sometimes.push_back(always.back());
        }
        CHECK(send(server.LogIn("mallory " + CommandName(id), "secret"), always) == "200");
        CHECK(send(server.LogIn("driver " + CommandName(id), "secret"), sometimes) == "200");
    }
    std::minstd_rand random(ReadSeed(1));
    for (int honest = 0; honest < 60; ++honest) {
        CAPTURE(honest);
        auto own = commands;
        int32_t late = 0;
        for (size_t i = 0; i < own.size(); ++i) {
            if (i > 0 && commands[i].Age > commands[i - 1].Age) late += static_cast<int32_t>(random() % 11);
            own[i].Age += late;
        }
        if (honest % 2) own.resize(std::min<size_t>(own.size(), 20));  // leaves early
        CHECK(send(server.LogIn("honest " + std::to_string(honest), "secret"), own) != known);
    }
}

TEST_CASE("challenges follow each other without a gap, and all can be played") {
    TestServer server;
    Player ada = server.Join("Ada");
    bool wasDeep = false;
    int weekends = 0;
    for (int day = 0; day < 14; ++day, server.Pass(24h)) {
        server.RunBackgroundTasks();
        ada = server.Join("Ada");
        const auto info = ada.Ask(Endpoints::GetCurrentChallenge);
        CAPTURE(info.Province);
        const bool isNew = info.StartDate + 24 * 3600 * DateTime::TicksPerSecond > server.Game->Options.Clock().Ticks;
        if (!isNew) {
            ++weekends;
            CHECK(info.EndDate - info.StartDate == 48 * 3600 * DateTime::TicksPerSecond);
            continue;
        }
        wasDeep = wasDeep || info.Province == "deepmode";
        ada.Ask(Endpoints::SumbitChallengeScore, {}, PlayChallenge(server, ada, info.ChallengeID, "sound"));
    }
    CHECK(weekends == 2);
    CHECK(wasDeep);
    CHECK(ada.Ask(Endpoints::GetChallenges, {{"offset", "0"}, {"limit", "50"}}).size() == 13);
    const Multiplayer::Parameters adasBest{{"id", std::to_string(ada.ID)}, {"count", "5"}};
    CHECK(ada.Ask(Endpoints::GetTopUserScores, adasBest).RankedChallengeScores.size() == 5);
}

TEST_CASE("a deleted player disappears immediately, and AIs continue") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob"), cyd = server.Join("Cyd"), dot = server.Join("Dot");
    const auto level = ada.Ask(Endpoints::FindSingleGame);
    bob.Ask(Endpoints::FindSingleGame);
    const Multiplayer::Parameters match{{"match", std::to_string(level.MatchID)}};
    ada.Ask(Endpoints::SubmitSingleGame, match, PlayMatch(server, level));
    bob.Ask(Endpoints::SubmitSingleGame, match, PlayMatch(server, level, "lean"));
    const int game = ada.Ask(Endpoints::FindRoom).GameID;
    bob.Ask(Endpoints::FindRoom);
    const Multiplayer::Parameters toAda{{"friend", std::to_string(ada.ID)}};
    ada.Ask(Endpoints::MakeFriendRequest, {{"friend", std::to_string(bob.ID)}});
    cyd.Ask(Endpoints::MakeFriendRequest, toAda);
    dot.Ask(Endpoints::MakeFriendRequest, toAda);
    ada.Ask(Endpoints::AcceptFriendRequest, {{"friend", std::to_string(dot.ID)}});
    auto db = server.OpenStore();
    const auto count = [&](const std::string& place) {
        return db.Number("SELECT COUNT(*) FROM " + place + " = ?", ada.ID);
    };
    const auto tables = ListUserTables(db);
    for (const UserTable& table : tables) {
        if (count(table.Name + " WHERE UserID") == 0)
            db.Do("INSERT INTO " + table.Name + " (UserID) VALUES (?)", ada.ID);
    }
    SUBCASE("when they delete their account") {
        ada.Ask(Endpoints::DeleteUserData);
        CHECK(ada.Refusal(Endpoints::GetFriends) == "401");
        server.RunBackgroundTasks();
    }
    SUBCASE("when the host deletes them while the server is running") {
        const auto forget = [&](const std::string& code) {
            const Server::Options& own = server.Game->Options;
            return std::system(("'" + BuiltFolder + "/../server/gushmere-serve' --data '" + own.Folder +
                                "' --database '" + own.Database + "' --delete " + code + " > /dev/null 2>&1")
                                   .c_str());
        };
        CHECK(forget("NOBODY22") != 0);
        CHECK(forget(ada.FriendCode) == 0);
    }
    for (const UserTable& table : tables) {
        CAPTURE(table.Name);
        CHECK(count(table.Name + " WHERE UserID") == 0);
    }
    for (const char* place : {"users WHERE ID", "friendships WHERE FriendID", "friendwishes WHERE FromID",
                              "friendwishes WHERE ToID", "lobbies WHERE CreatorID"}) {
        CAPTURE(place);
        CHECK(count(place) == 0);
    }
    CHECK(ada.Refusal(Endpoints::GetFriends) == "401");
    CHECK(bob.Ask(Endpoints::GetOpenIncommingRequests).empty());
    CHECK(bob.Refusal(Endpoints::FindUserID, {{"displayname", "Ada"}}) == "400 user_with_name_not_found");
    CHECK(bob.Ask(Endpoints::GetMatchResult, match).PlayerResults.size() == 2);
    const auto campaign = ReadCampaign(server, game);
    CHECK(campaign.CampaignPlayers[0].IsBot);
    CHECK(campaign.CampaignPlayers[0].UserID == -1);
    // Joining again creates a new account, because the old one was deleted.
    CHECK(server.Join("Ada").Ask(Endpoints::GetActiveCampaigns).empty());
}
