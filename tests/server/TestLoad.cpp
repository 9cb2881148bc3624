/*
 * Measures how many submitted levels the server handles per second while thousands of clients poll
 * one game, and how long requests take on a board of 100,000 scores. Both cases write their
 * players straight into the store and issue the tokens themselves, so no time goes into logins. In
 * the first case, sender threads submit one recording for player after player while the main
 * thread polls through a single libcurl multi handle; the clients' own processor time is then
 * subtracted from the total. Results appear as messages, to be judged by the reader.
 */
#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <thread>

#include "base/Keys.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "server/store/Tables.hpp"
#include "tests/Processor.hpp"
#include "tests/Test.hpp"
#include "tests/server/CampaignPlayer.hpp"
#include "tests/server/PostgresServer.hpp"

// Measures the server's capacity. Run it on an idle machine: GUSHMERE_STORE=postgresql build/release/tests/test_server
// --no-skip -tc="*how much*"
using namespace Gushmere;
using namespace Gushmere::Testing;

namespace {

using Clock = std::chrono::steady_clock;
double Since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

// Creates hundreds of players directly in the database.
std::vector<Player> CreatePlayers(const TestServer& server, int count) {
    auto db = server.OpenStore();
    // One transaction around all inserts makes the database commit once instead of once per
    // player.
    Server::Transaction transaction(db, Server::Database::Access::Changes);
    std::vector<Player> players;
    // The tokens must be dated by the server's simulated clock. It starts at a fixed time, so an
    // expiry based on the machine's clock wouldn't fit.
    const DateTime now = server.Game->Options.Clock();
    for (int i = 1; i <= count; ++i) {
        Server::User user;
        // IDs count up from 1 without gaps. The board test relies on this when it inserts scores
        // for the IDs 1 to 100,000.
        user.ID = i;
        user.Account = user.NameKey = user.NameLook = user.FriendCode = std::to_string(i);
        user.Name = fmt::format("P{}", i);
        db.Insert(user);
        const Server::Session session{i, false, {now.Ticks + 24 * 3600 * DateTime::TicksPerSecond}};
        players.push_back(
            {.Address = server.Address, .Token = server.Game->Tokens.Write(session, user.Name, now), .ID = i});
    }
    transaction.Commit();
    return players;
}

// Lets all players request the state of their game every few seconds over connections that stay open. Returns the
// duration of each request.
std::vector<double> Poll(const std::vector<Player>& players, const std::string& pin, int game, double seconds,
                         double pause) {
    // One polling client with its reused libcurl handle. Next counts in seconds since the
    // measurement began.
    struct Poller {
        CURL* Curl;
        double Next;
        std::string Answer;
    };
    CURLM* multi = curl_multi_init();
    // Keeps one open connection per player. Handles leave the multi handle between their requests,
    // and with a smaller cache, many polls would need a new TLS handshake.
    curl_multi_setopt(multi, CURLMOPT_MAXCONNECTS, static_cast<long>(players.size()));
    curl_slist* noHeaders = nullptr;
    std::vector<Poller> pollers;
    std::vector<curl_slist*> headers;
    // The first player's address serves for all, so the list must not be empty.
    const std::string address = players[0].Address + "/campaign/" + std::to_string(game) + "/status";
    for (const Player& player : players) {
        CURL* curl = curl_easy_init();
        // Appending to a null list creates a new one, so each player gets a separate list. libcurl
        // only keeps the pointer, hence the lists are freed after the handles.
        headers.push_back(curl_slist_append(noHeaders, ("Authorization: bearer " + player.Token).c_str()));
        curl_easy_setopt(curl, CURLOPT_URL, address.c_str());
        curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers.back());
        // Accepts only the server's own key, as the game does.
        curl_easy_setopt(curl, CURLOPT_PINNEDPUBLICKEY, pin.c_str());
        // These two only switch off the checks of issuer and host name. libcurl compares the
        // pinned key regardless of them.
        curl_easy_setopt(curl, CURLOPT_SSL_VERIFYPEER, 0L);
        curl_easy_setopt(curl, CURLOPT_SSL_VERIFYHOST, 0L);
        curl_easy_setopt(curl, CURLOPT_CAINFO, nullptr);
        curl_easy_setopt(curl, CURLOPT_CAPATH, nullptr);
        curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
        // Discards the answer but reports all its bytes as taken, since any other number makes
        // libcurl abort the transfer. The plus sign turns the lambda into the plain function
        // pointer that this variadic function needs.
        curl_easy_setopt(
            curl, CURLOPT_WRITEFUNCTION, +[](char*, size_t size, size_t count, void*) { return size * count; });
        // Spreads the first requests evenly over one pause. With 3000 players and 8 seconds, the
        // player at index 1500 starts after 4 seconds, and about 375 requests start per second.
        pollers.push_back(
            {curl, pause * static_cast<double>(pollers.size()) / static_cast<double>(players.size()), ""});
        curl_easy_setopt(curl, CURLOPT_PRIVATE, pollers.size() - 1);
    }
    std::vector<double> times;
    const auto start = Clock::now();
    size_t next = 0;
    int running = 0, refused = 0;
    while (Since(start) < seconds) {
        // The start times rise in the order of the vector, and adding the same pause to each keeps
        // them in a circle. So it's enough to look at the next poller.
        while (pollers[next].Next <= Since(start)) {
            curl_multi_add_handle(multi, pollers[next].Curl);
            pollers[next].Next += pause;
            next = (next + 1) % pollers.size();
        }
        curl_multi_perform(multi, &running);
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            double took = 0;
            long status = 0;
            // Copied first, because removing the handle below invalidates the message.
            CURL* curl = message->easy_handle;
            curl_easy_getinfo(curl, CURLINFO_TOTAL_TIME, &took);
            curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
            // A transfer that failed without any answer has status 0, and so counts as refused
            // too.
            refused += status != 200;
            times.push_back(took);
            // A handle must be removed before it can be added again for the player's next request.
            // Its connection stays in the cache of the multi handle.
            curl_multi_remove_handle(multi, curl);
        }
        // Waits for network activity, but at most 1 ms, so that the next requests start on time.
        curl_multi_poll(multi, nullptr, 0, 1, nullptr);
    }
    // Requests still under way at the end are dropped and don't appear in the times.
    for (Poller& poller : pollers) {
        curl_multi_remove_handle(multi, poller.Curl);
        curl_easy_cleanup(poller.Curl);
    }
    for (curl_slist* list : headers) curl_slist_free_all(list);
    curl_multi_cleanup(multi);
    CHECK(refused == 0);
    std::ranges::sort(times);
    return times;
}

// Plays a challenge and returns its recording. The test submits this recording for all players; PreventCopyDetection
// prevents the server from rejecting the copies.
Models::PostChallengeScore PlayChallenge(const TestServer& server, const Player& player) {
    const auto info = player.Ask(Endpoints::GetCurrentChallenge);
    const auto given = player.Ask(Endpoints::GetChallengeLevelInput, {{"challenge", std::to_string(info.ChallengeID)}});
    // Builds the level from the server's rules and the input it sent, so that the recorded
    // commands belong to the challenge's level.
    const auto level = Level::Create(
        server.Game->Rules.GetLevelRules(given.LevelConfig, given.Upgrades, given.Campaign), LevelGenConfig::Classic(),
        given.ToLevelGenInput(), TenantLevelInput{given.Dynamites}, true, true, false, Level::LATEST_REPLAY_VERSION);
    PlayStyle patient = *FindPlayStyle("sound");
    patient.LeavesEarly = false;  // plays until the end of the year, for the longest possible recording
    PlayLevel(*level, patient);
    level->StoreWagonAssignmentCommands();
    MESSAGE(fmt::format("The level lasts {} ticks and has {} commands", level->Data().CurrentTick,
                        level->Replay->Commands.size()));
    return {0, 0, ToBase64(level->Replay->Commands), Level::LATEST_REPLAY_VERSION, info.ChallengeID};
}

// Adds 100 better results. The server only compares the best results to find copied recordings, so it won't notice the
// test's copies.
void PreventCopyDetection(const TestServer& server, int challenge) {
    auto db = server.OpenStore();
    for (int i = 1; i <= 100; ++i) {
        // Negative IDs can't collide with those of the players. The sixth value is the one that
        // the board test sets to the negated score: smaller is better, so the lowest int64 beats
        // every real result.
        db.Insert(Server::ChallengeScore{-i, challenge, -i, 0, 0, std::numeric_limits<int64_t>::min(), 0, false});
    }
}

}  // namespace

TEST_CASE("how much a server supports: levels during thousands of status requests" * doctest::skip()) {
    constexpr size_t Pollers = 3000, Players = 30'000, Senders = 24;
    constexpr double Seconds = 20, Pause = 8;
    TestServer server([](Server::Settings& settings) {
        // All clients connect from this machine, so the limit has to exceed the 3000 pollers and
        // 24 senders together.
        settings.ConnectionsPerHousehold = 10000;
        settings.Alone = true;
        // TestServer uses plain HTTP by default. Here the cost of encryption belongs to the
        // measurement.
        settings.PlainHttp = false;
    });
    if (WantsPostgres()) {  // as on a real server, answers must wait until the disk has stored the data
        // ALTER SYSTEM only writes the setting to a file; the reload makes the running database
        // apply it.
        server.OpenStore().Do("ALTER SYSTEM SET fsync = on");
        server.OpenStore().Do("SELECT pg_reload_conf()");
    }
    server.RunBackgroundTasks();
    const std::vector<Player> players = CreatePlayers(server, Players);
    const std::vector<Player> pollers(players.begin(), players.begin() + Pollers);
    const int game = pollers[0].Ask(Endpoints::FindRoom).GameID;
    {
        auto db = server.OpenStore();
        Server::Transaction transaction(db, Server::Database::Access::Changes);
        // Seats all pollers in the game that the first one found, without 3000 requests for a
        // room.
        for (const Player& player : pollers) db.Insert(Server::GameSeat{game, player.ID, 0});
        transaction.Commit();
    }
    const Models::PostChallengeScore submission = PlayChallenge(server, pollers[0]);
    PreventCopyDetection(server, submission.ChallengeID);

    // Hands each player to only one sender, so that nobody submits twice.
    std::atomic<size_t> nextPlayer = 0;
    std::atomic<int> accepted = 0;
    std::atomic<double> clientSeconds = 0;
    std::vector<std::thread> senders;
    // The process contains both the server and its clients, so its processor time covers both. The
    // clients' part is measured per thread and subtracted later.
    const double before = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID) + PostgresSeconds();
    const auto start = Clock::now();
    for (size_t i = 0; i < Senders; ++i) {
        senders.emplace_back([&] {
            while (Since(start) < Seconds) {
                const size_t next = nextPlayer++;
                if (next >= players.size()) break;
                accepted += players[next].Refusal(Endpoints::SumbitChallengeScore, {}, submission) == "200";
            }
            // The clock of a thread has to be read by that thread itself, so each sender adds its
            // time just before it ends.
            clientSeconds += ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
        });
    }
    // The main thread has already spent time on the preparations. Only the difference from here on
    // belongs to polling.
    const double ownBefore = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
    const auto times = Poll(pollers, Base::GetPin(server.Game->Key.Public), game, Seconds, Pause);
    clientSeconds += ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - ownBefore;
    for (std::thread& sender : senders) sender.join();
    // If process and database used 60 s and the clients 12 s of it, 48 s remain for the server.
    // With 6000 accepted levels, that makes 8 ms for each.
    const double used = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID) + PostgresSeconds() - before - clientSeconds;
    // Picks from the sorted times by position: among 1001 times, 0.5 gives index 500 and 1 gives
    // the last, index 1000. Needs at least one time, as size() - 1 would wrap around.
    const auto part = [&](double share) {
        return times[static_cast<size_t>(share * static_cast<double>(times.size() - 1))];
    };
    CHECK(nextPlayer < players.size());  // otherwise the test had too few players to measure the server's limit
    MESSAGE(fmt::format("{:.0f} levels/s, {:.1f} ms of a processor for each, polls and database included",
                        accepted / Since(start), used * 1000 / accepted));
    MESSAGE(fmt::format("{} polls: half within {:.1f} ms, 99 % within {:.1f} ms, all within {:.1f} ms", times.size(),
                        part(0.5) * 1000, part(0.99) * 1000, part(1) * 1000));
}

TEST_CASE("how much a server supports: a board of 100,000 scores" * doctest::skip()) {
    constexpr int Scores = 100'000;
    TestServer server;
    server.RunBackgroundTasks();
    const std::vector<Player> players = CreatePlayers(server, Scores);
    const Player& ada = players[0];
    const int challenge = ada.Ask(Endpoints::GetCurrentChallenge).ChallengeID;
    {
        auto db = server.OpenStore();
        Server::Transaction transaction(db, Server::Database::Access::Changes);
        for (int i = 1; i <= Scores; ++i) {
            // 7919 and 100,003 have no common factor, so all scores differ and are scattered
            // instead of following the order of insertion. For i = 13, the product 102,947 gives
            // the score 2944. The largest product, 791,900,000, still fits into an int.
            const int score = i * 7919 % 100'003;
            db.Insert(Server::ChallengeScore{i, challenge, i, score, 0, -score, i, false});
        }
        // Has to come before the maintenance, since PostgreSQL refuses VACUUM inside a
        // transaction.
        transaction.Commit();
        // Does the maintenance that databases otherwise run automatically some time later.
        if (db.IsPostgres()) db.Do("VACUUM");
        db.Do("ANALYZE");
    }
    // Reports the mean of 20 equal requests sent one after another, with the client's share
    // included.
    const auto measure = [&](const char* what, const auto& endpoint, const char* offset) {
        const auto start = Clock::now();
        constexpr int Times = 20;
        for (int i = 0; i < Times; ++i) {
            ada.Ask(endpoint, {{"challenge", std::to_string(challenge)}, {"offset", offset}, {"limit", "10"}});
        }
        MESSAGE(fmt::format("{}: {:.1f} ms", what, Since(start) * 1000 / Times));
    };
    measure("first page", Endpoints::GetTopScores, "0");
    // With a limit of 10, this offset asks for the last ten of the 100,000 rows and so shows what
    // a deep page costs.
    measure("last page", Endpoints::GetTopScores, "99990");
    measure("own page", Endpoints::GetMyNearScores, "-1");
    measure("friends", Endpoints::GetFriendScores, "0");
    measure("number of rows", Endpoints::GetTopScoresNumRows, "0");
}
