/*
 * Makes SQLite refuse chosen statements and repeats each request or background task, with the
 * fault one statement later each time, until a run gets through. After each failed run the stored
 * data must be unchanged, and after the successful one it must have changed exactly once. Further
 * tests overwrite pages in the database file and hold the write lock from a second connection.
 * Faults keeps its state in static members shared by all connections of the process, so only one
 * object may be active at a time. All tests here depend on SQLite and return at once if Postgres
 * is wanted.
 */
#include <sqlite3.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <functional>
#include <thread>

#include "core/multiplayer/RequestNumber.hpp"
#include "tests/Test.hpp"
#include "tests/server/CampaignPlayer.hpp"
#include "tests/server/PostgresServer.hpp"

// Simulates a database that fails at any statement. The test sends the requests of a typical player and runs all
// background tasks.
using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

namespace {

// Makes SQLite refuse statement number `first` of this process or, if `stays` is true, also all later ones.
class Faults {
public:
    // With `first` = 3, only statement 3 is refused, or 3 and all later ones if `stays` is true.
    // Counting restarts at each construction, so numbers are relative to the latest object.
    Faults(int first, bool stays) {
        // SQLite runs a registered function for each connection opened afterwards. The static
        // variable limits the registration to once per process, and the cast is needed because
        // SQLite declares the parameter as a function without arguments.
        static const int connected = sqlite3_auto_extension(reinterpret_cast<void (*)()>(&Connect));
        REQUIRE(connected == SQLITE_OK);
        count = 0;
        from = first;
        to = stays ? INT32_MAX : first;
    }
    // No count reaches this limit, so nothing is refused any more, although the authorizer stays
    // installed and goes on counting.
    ~Faults() { from = INT32_MAX; }
    // Tells whether the run got as far as the chosen statement. With `first` = 9 and a run of 8
    // statements the result is false, which ends the loops below. It must be called while the
    // object still exists, because the destructor resets `from`.
    static bool WereMet() { return count >= from; }

    // Must be called before the first connection is made, because faults can't be simulated on existing connections.
    static void Prepare() { const Faults none(INT32_MAX, false); }

private:
    static int Connect(sqlite3* db, const char**, const void*) { return sqlite3_set_authorizer(db, &Judge, nullptr); }
    // SQLite calls this while it compiles a statement, not while it runs it, and a refusal makes
    // the compilation fail. A statement with a subquery reports more than one SELECT and so uses
    // up several numbers.
    static int Judge(void*, int action, const char* table, const char*, const char*, const char*) {
        // The table of the latest UPDATE. SQLite calls this function for each updated column, not once per statement.
        thread_local std::string updated;
        // The action is tested first because SQLite passes a null table for a SELECT, which must
        // not be compared with a string.
        const bool isSameUpdate = action == SQLITE_UPDATE && table == updated;
        if (action == SQLITE_UPDATE) updated = table;
        // Forgets the table, so that a later UPDATE of the same table counts as a new statement.
        if (action == SQLITE_SELECT || action == SQLITE_TRANSACTION) updated.clear();
        const bool isStatement = action == SQLITE_SELECT || action == SQLITE_TRANSACTION || action == SQLITE_INSERT ||
                                 action == SQLITE_DELETE || action == SQLITE_UPDATE;
        // Other actions, such as the SQLITE_READ for each column that is read, pass without being
        // counted.
        if (!isStatement || isSameUpdate) return SQLITE_OK;
        // The atomic increment gives each statement its own number, starting at 1, even if several
        // threads compile statements at once.
        const int number = ++count;
        return number >= from && number <= to ? SQLITE_DENY : SQLITE_OK;
    }
    // The initial range from INT32_MAX to 0 is empty, so nothing is refused before the first
    // object exists.
    static inline std::atomic<int> count = 0, from = INT32_MAX, to = 0;
};

// Returns all stored data as one text.
std::string ReadAll(const TestServer& server) {
    auto db = server.OpenStore();
    std::string all;
    const auto add = [&]<class Row>(const Row&) {
        // The fixed order makes texts from two calls comparable, since SQL promises no order
        // without it.
        for (const Row& row : db.List<Row>("ORDER BY 1, 2")) {
            Row::Fields(row, [&](const char*, const auto& value) { all += fmt::format("{}|", value); });
            all += "\n";
        }
    };
    using namespace Server;
    // The default rows in the tuple only carry their types, from which `add` knows what to list.
    std::apply([&](const auto&... rows) { (add(rows), ...); },
               std::tuple<User, GivenAnswer, UserStat, Friendship, FriendRequestRow, SaveCopy, Match, MatchSeat,
                          MatchBadge, Game, GameRecord, GameSeat, Leaver, Recording, ChallengeScore, ChallengePlay>());
    return all;
}

// Takes the request number from the caller, so that a test can repeat a request under the same
// number, as a client does that got no answer.
WebAnswer Send(const Player& player, const char* method, std::string_view path, const Multiplayer::Parameters& where,
               const std::string& body, const std::string& number) {
    return AskWeb(method, player.Address + Multiplayer::EndpointAddress(path, where), player.Token, body,
                  {std::string(Multiplayer::RequestNumber) + ": " + number});
}

}  // namespace

TEST_CASE("if any database statement fails, the answer is correct, and the next request succeeds") {
    if (WantsPostgres()) return;
    Faults::Prepare();
    TestServer server([](Server::Settings& settings) { settings.Alone = true; });
    server.RunBackgroundTasks();
    CampaignPlayer ada(server.Join("Ada"));
    const Player bob = server.Join("Bob");
    const auto match = ada.Player.Ask(Endpoints::FindSingleGame);

    int number = 0;
    // Sends one request under one number while first statement 1 and all later ones fail, then 2
    // and all later ones, and so on, until the answer is 200. If it needs 8 statements, the ninth
    // attempt succeeds at the latest.
    const auto fail = [&]<class Request, class Answer>(const Multiplayer::Endpoint<Request, Answer>& endpoint,
                                                       const Multiplayer::Parameters& where, const Request& request) {
        CAPTURE(endpoint.Name);
        const char* method = endpoint.Method == Multiplayer::Verb::Post ? "POST" : "GET";
        const std::string body = Multiplayer::EndpointText<Request>::Write(request);
        const std::string name = "evening-" + std::to_string(++number);
        const std::string before = ReadAll(server);
        int statement = 0;
        WebAnswer answer;
        while (answer.Status != 200) {
            ++statement;
            CAPTURE(statement);
            {
                // Must end before ReadAll is called, whose connection would meet the same faults.
                // All later statements fail too, so that the server can't get through by trying
                // again.
                const Faults stay(statement, true);
                answer = Send(ada.Player, method, endpoint.Path, where, body, name);
            }
            REQUIRE((answer.Status == 200 || answer.Status == 500));
            if (answer.Status == 500) REQUIRE(ReadAll(server) == before);
        }
        // Without working faults the first attempt would succeed and leave `statement` at 1.
        CHECK(statement > 3);
        const std::string after = ReadAll(server);
        CHECK(after != before);
        // A repeated request must get the first answer again and, as the next check shows, must
        // not act twice, for example by lending a second unit.
        CHECK(Send(ada.Player, method, endpoint.Path, where, body, name).Body == answer.Body);
        CHECK(ReadAll(server) == after);
    };
    fail(Endpoints::LoanMoney, ada.With("units", 1), {});
    fail(Endpoints::BuyUpgrade, ada.Game, {"wagon_2"});
    // The level is played before `fail` is entered, so any requests this needs meet no faults.
    fail(Endpoints::SubmitReplay, ada.With("occasion", 1), ada.PlayLevel().value());
    fail(Endpoints::OfferOnEstates, ada.Game, {ada.ChooseLand()});
    CheckBooks(ReadCampaign(server, std::stoi(ada.Game[0].second)));
    fail(Endpoints::SubmitSingleGame, {{"match", std::to_string(match.MatchID)}}, PlayMatch(server, match));
    fail(Endpoints::MakeFriendRequest, {{"friend", "Bob"}}, {});
    fail(Endpoints::PostCloudSave, {}, {"saved"});
    fail(Endpoints::FindSingleGame, {}, {});
    CHECK(server.Journal.size() == 1);
}

TEST_CASE("a read request whose statement fails once is answered completely") {
    if (WantsPostgres()) return;
    Faults::Prepare();
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    for (const Player* player : {&ada, &bob}) {
        player->Ask(Endpoints::FindRoom);
        player->Ask(Endpoints::FindSingleGame);
    }
    ada.Ask(Endpoints::MakePrivateSingleGame, {}, {{bob.ID}, 1234567892, "plains", 12000, 800, 2, 0});
    for (const char* path : {"/matchmaking/games", "/matchmaking/singlegames", "/privategame"}) {
        CAPTURE(path);
        const std::string whole = AskWeb("GET", server.Address + path, ada.Token).Body;
        // Makes sure that the reference answer has real content, since equal error messages would
        // also pass the comparison below.
        CHECK(whole.find("Bob") != std::string::npos);
        bool wasMet = true;
        for (int statement = 1; wasMet; ++statement) {
            // Only one statement fails, so a second try by the server can succeed. The last pass
            // meets no fault and ends the loop.
            const Faults once(statement, false);
            CHECK(AskWeb("GET", server.Address + path, ada.Token).Body == whole);
            wasMet = Faults::WereMet();
        }
    }
}

TEST_CASE("if any statement of a background task fails, no turn is late and all data stays consistent") {
    if (WantsPostgres()) return;
    Faults::Prepare();
    TestServer server;
    const CampaignPlayer ada(server.Join("Ada")), bob(server.Join("Bob"));
    ada.Player.Ask(Endpoints::FindSingleGame);
    server.LogIn("nobody", "secret");
    server.Pass(10min);
    auto db = server.OpenStore();
    // Runs the tasks with an ever later first fault until a run meets none, then once more after
    // 61 seconds without faults. The tasks use the connection `db`, which was opened after Prepare
    // and therefore has the authorizer.
    const auto failEach = [&] {
        bool wasMet = true;
        for (int statement = 1; wasMet; ++statement) {
            const Faults stay(statement, true);
            server.Game->RunBackgroundTask(db);
            wasMet = Faults::WereMet();
        }
        server.Pass(61s);
        server.RunBackgroundTasks();
    };
    failEach();  // AIs must take the free seats and play, even if SQL statements fail
    for (int year = 1; year < 4; ++year) {
        server.Pass(49h);
        failEach();
        const auto games = server.OpenStore().List<Server::Game>("WHERE IsOver = 0");
        REQUIRE(games.size() == 1);
        // The jump of 49 hours must have led to a turn that ends in the future, despite all the
        // failed runs.
        CHECK(games[0].TurnEnd > server.Game->Options.Clock().Ticks);
        CheckBooks(ReadCampaign(server, games[0].ID));
    }
    server.Pass(50 * 24h);
    failEach();
    CHECK(db.Number("SELECT COUNT(*) FROM users") == 0);  // all accounts were deleted, since nobody finished a game
    CHECK(db.Number("SELECT COUNT(*) FROM matches WHERE Completed = 0") == 0);
    // A failed statement must not be mistaken for a damaged game, which would be put aside as in
    // the next test.
    CHECK(db.Number("SELECT COUNT(*) FROM asidegames") == 0);
}

TEST_CASE("a game on a damaged database page is archived, and other games continue") {
    if (WantsPostgres()) return;
    // The test framework runs the whole test once for each SUBCASE, so one of the two statements
    // is set in each run.
    const char* lost = nullptr;
    SUBCASE("the page with the game's record") { lost = "UPDATE gamerecords SET Record = Record || ? WHERE ID = ?"; }
    SUBCASE("the page with the game's summary for lists") {
        lost = "UPDATE games SET Summary = Summary || ? WHERE ID = ?";
    }
    TestServer server([](Server::Settings& settings) { settings.MinutesUntilMachines = 0; });
    const CampaignPlayer ada(server.Join("Ada"));
    server.RunBackgroundTasks();
    server.Pass(1h);
    const int other = ada.Player.Ask(Endpoints::FindRoom).GameID;
    const CampaignPlayer bob(server.Join("Bob"));
    server.RunBackgroundTasks();
    REQUIRE(ada.Game != bob.Game);
    const std::string mark = "a page that gets lost", address = server.Game->Options.Database;
    // Far more than one page of 4096 bytes, so SQLite has to spread the text over several overflow
    // pages.
    std::string pages;
    while (pages.size() < 20'000) pages += mark;
    {
        auto db = server.OpenStore();
        db.Do(lost, pages, std::stoi(ada.Game[0].second));
        // The new pages must be in the database file itself, because the code below searches only
        // there.
        db.CheckpointLog();
    }
    std::fstream file(address.substr(address.find(':') + 1), std::ios::in | std::ios::out | std::ios::binary);
    constexpr std::streamoff Page = 4096;
    std::string page(Page, ' ');
    int damaged = 0;
    for (std::streamoff at = 0; file.seekg(at).read(page.data(), Page); at += Page) {
        // Skips pages that don't consist of the repeated text in `mark`.
        if (page.find(mark) > mark.size() * 2) continue;
        // An overflow page starts with a link of 4 bytes and may go on in the middle of the
        // 21-byte mark, so the first whole mark starts at byte 24 at the latest, below the limit
        // of 42. Without a mark, `find` returns npos, which is above it. Reading has moved the
        // file position, so it is set back first.
        file.seekp(at).write(std::string(Page, '\xff').data(), Page);
        ++damaged;
    }
    file.close();
    REQUIRE(damaged > 0);
    server.Pass(49h);
    server.RunBackgroundTasks();
    auto db = server.OpenStore();
    const auto aside = db.List<Server::AsideGame>("");
    REQUIRE(aside.size() == 1);
    CHECK(aside[0].GameID == std::stoi(ada.Game[0].second));
    const int64_t now = server.Game->Options.Clock().Ticks;
    CHECK(db.Find<Server::Game>("WHERE ID = ?", std::stoi(bob.Game[0].second)).value().TurnEnd > now);
    const Player adaNow = server.Join("Ada");
    // The damaged game stays in the player's list until she leaves it.
    CHECK(adaNow.Ask(Endpoints::GetActiveCampaigns).size() == 2);
    CHECK(adaNow.Refusal(Endpoints::LeaveGame, ada.Game) == "200");
    const auto left = adaNow.Ask(Endpoints::GetActiveCampaigns);
    REQUIRE(left.size() == 1);
    CHECK(left[0].ID == other);
    // Makes the server forget which games are damaged. Even an unknown damaged game must not prevent the deletion of an
    // account.
    db.Do("DELETE FROM asidegames");
    // Puts Ada back into the damaged game she has left, so that the deletion has to deal with it.
    db.Insert(Server::GameSeat{std::stoi(ada.Game[0].second), ada.Player.ID, now});
    CHECK(adaNow.Refusal(Endpoints::DeleteUserData) == "200");
    server.RunBackgroundTasks();
    CHECK(db.Number("SELECT COUNT(*) FROM users") == 1);
}

TEST_CASE("while another program locks the database, read requests are answered") {
    if (WantsPostgres()) return;
    TestServer server;
    const CampaignPlayer ada(server.Join("Ada"));
    const std::string address = server.Game->Options.Database;
    sqlite3* other = nullptr;
    REQUIRE(sqlite3_open(address.substr(address.find(':') + 1).c_str(), &other) == SQLITE_OK);
    // Takes the write lock at once without writing anything, while other connections can still
    // read.
    REQUIRE(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr) == SQLITE_OK);
    std::atomic<int> written = 0;
    std::vector<std::thread> writers;
    // Twice as many writers as workers: if waiting writers blocked the workers, none would be left
    // for the reads below.
    for (int i = 1; i <= 2 * server.Game->Settings.Workers; ++i) {
        writers.emplace_back([&, i] {
            AskingFrom = fmt::format("127.0.0.{}", i + 1);
            ada.Player.Refusal(Endpoints::LoanMoney, ada.With("units", 1));
            ++written;
        });
    }
    std::this_thread::sleep_for(300ms);  // long enough for all these requests to reach the server
    for (int i = 0; i < 20; ++i) CHECK(ada.Player.Refusal(Endpoints::GetOccasionData, ada.Game) == "200");
    // Proves that the lock was still holding up all writers while the reads were answered.
    CHECK(written == 0);
    // Closing the connection rolls back its transaction and releases the lock. Joining the writers
    // first would mean waiting for requests that are held up by this very lock.
    sqlite3_close(other);
    for (std::thread& writer : writers) writer.join();
    CHECK(ada.Player.Ask(Endpoints::GetOccasionData, ada.Game).PlayerLoanUnits > 0);
}
