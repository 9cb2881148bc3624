#include <benchmark/benchmark.h>

#include <functional>
#include <map>
#include <memory>
#include <random>

#include "server/store/Tables.hpp"
#include "tests/server/PostgresServer.hpp"
#include "tests/server/TestServer.hpp"

// Measures the cost of ordinary requests and background tasks while the server has hundreds or thousands of other
// games. The number of games should make hardly any difference.
namespace {

using namespace Gushmere;
using namespace Gushmere::Testing;

constexpr int PlayersPerGame = 2;  // on average; each player takes part in about four games

// Fills the server with other players, who get copies of a real player's campaign and match. Some of these games are
// finished.
void Fill(const TestServer& server, int games) {
    auto db = server.OpenStore();
    const auto campaign = db.Find<Server::Game>("").value();
    const auto record = db.Find<Server::GameRecord>("").value();
    const auto match = db.Find<Server::Match>("").value();
    std::minstd_rand random(1);
    const int players = games * PlayersPerGame;
    const auto draw = [&] { return 1 + static_cast<int32_t>(random() % static_cast<unsigned>(players)); };
    Server::Transaction transaction(db, Server::Database::Access::Changes);
    for (int32_t i = 1; i <= players; ++i) {
        Server::User user;
        user.ID = i;
        user.Account = user.Name = user.NameKey = user.NameLook = user.FriendCode = "p" + std::to_string(i);
        user.Home = user.Premises = user.Network = user.Name;
        user.Seen = campaign.Opened;
        user.HasPlayed = true;
        db.Insert(user);
        for (int friends = 0; friends < 5; ++friends) db.Insert(Server::Friendship{i, draw()});
    }
    for (int32_t i = 1; i <= games; ++i) {
        const bool isOver = i % 3 == 0;
        Server::Game game = campaign;
        game.ID = i;
        game.IsOver = isOver;
        game.FreeSeats = 0;
        game.Occasion = 5;
        if (isOver) game.TurnEnd = DateTime::MaxTicks;
        db.Insert(game);
        db.Insert(Server::GameRecord{i, record.Record});
        Server::Match level = match;
        level.ID = i;
        level.Completed = isOver;
        level.FreeSeats = 0;
        if (isOver) level.SettleAt = DateTime::MaxTicks;
        db.Insert(level);
        for (int32_t seat = 0; seat < 4; ++seat) {
            db.Insert(Server::GameSeat{i, draw(), campaign.Opened});
            db.Insert(Server::MatchSeat{4 * i + seat, i, draw(), "", campaign.Opened, isOver || seat > 0});
        }
    }
    transaction.Commit();
    if (db.IsPostgres()) db.Do("ANALYZE");  // updates statistics, as PostgreSQL would do by itself after a while
}

struct Crowd {
    explicit Crowd(int games) : Host([](Server::Settings& settings) { settings.InvitationsPerMinute = 1'000'000; }) {
        Host.RunBackgroundTasks();
        Ada.Ask(Endpoints::FindSingleGame);
        Game = std::to_string(Ada.Ask(Endpoints::FindRoom).GameID);
        Fill(Host, games);
        Host.RunBackgroundTasks();
    }
    TestServer Host;
    Player Ada = Host.Join("Ada"), Bob = Host.Join("Bob");
    std::string Game;
};

Crowd& FindCrowd(int games) {
    static std::map<int, std::unique_ptr<Crowd>> all;
    auto& crowd = all[games];
    if (!crowd) crowd = std::make_unique<Crowd>(games);
    return *crowd;
}

struct Work {
    const char* Name;
    void (*Do)(Crowd& crowd);
};
const Work Works[]{
    {"a campaign found and left",
     [](Crowd& crowd) {
         const int game = crowd.Bob.Ask(Endpoints::FindRoom).GameID;
         crowd.Bob.Ask(Endpoints::LeaveGame, {{"game", std::to_string(game)}});
     }},
    {"a match found and left",
     [](Crowd& crowd) {
         const int match = crowd.Bob.Ask(Endpoints::FindSingleGame).MatchID;
         crowd.Bob.Ask(Endpoints::LeaveSingleGame, {{"match", std::to_string(match)}});
     }},
    {"a loan taken and paid back",
     [](Crowd& crowd) {
         crowd.Ada.Ask(Endpoints::LoanMoney, {{"game", crowd.Game}, {"units", "1"}});
         crowd.Ada.Ask(Endpoints::PaybackLoan, {{"game", crowd.Game}, {"units", "1"}});
     }},
    {"a friend found and lost",
     [](Crowd& crowd) {
         const Multiplayer::Parameters bob{{"friend", std::to_string(crowd.Bob.ID)}};
         crowd.Ada.Ask(Endpoints::MakeFriendRequest, bob);
         crowd.Bob.Ask(Endpoints::AcceptFriendRequest, {{"friend", std::to_string(crowd.Ada.ID)}});
         crowd.Ada.Ask(Endpoints::RemoveFriend, bob);
     }},
    {"an account made and deleted",
     [](Crowd& crowd) {
         crowd.Host.LogIn("Cyd", "secret").Ask(Endpoints::DeleteUserData);
         crowd.Host.RunBackgroundTasks();
     }},
    {"chores with nothing to do", [](Crowd& crowd) { crowd.Host.RunBackgroundTasks(); }},
};

void RunWork(benchmark::State& state, const Work& work) {
    Crowd& crowd = FindCrowd(static_cast<int>(state.range(0)));
    for (auto _ : state) work.Do(crowd);
}

const bool IsRegistered = [] {
    for (const Work& work : Works) {
        benchmark::RegisterBenchmark((std::string("Crowd/") + work.Name).c_str(), RunWork, work)
            ->ArgName("games")
            ->Arg(500)
            ->Arg(5000)
            ->UseRealTime()
            ->Unit(benchmark::kMillisecond);
    }
    return true;
}();

}  // namespace
