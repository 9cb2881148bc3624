#include <atomic>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "tests/ReadNumber.hpp"
#include "tests/Test.hpp"
#include "tests/server/CampaignPlayer.hpp"
#include "tests/server/PostgresServer.hpp"
#include "tests/server/ServerProcess.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;

namespace {

// Plays campaigns against AIs, one after another. After the server has been killed, checks that it has neither lost nor
// repeated a confirmed request.
class Witness {
public:
    Witness(const std::string& address, const std::string& name)
        : me{.Address = address, .Name = name}, random(name.size()) {
        const auto login = me.Ask(Endpoints::AuthHalvaneUser, {}, {name, "secret", "", ""});
        me.Token = login.AuthToken;
        me.ID = login.UserID;
    }

    // Plays until the server stops responding or `ends` is true.
    void Play(const std::atomic<bool>& ends) {
        while (!ends && PlaySome()) continue;
    }

    // Checks the server after a restart: it must have performed each confirmed request exactly once, and a request
    // without an answer either completely or not at all.
    void Compare() {
        if (seen.empty()) return;
        const std::string now = Look();
        if (isAnswered) CHECK(now != seen);
        if (borrows) {
            const int more = Loans(now) - Loans(seen);
            CHECK((more == 1 || (!isAnswered && more == 0)));
        }
        ++Comparisons;
    }
    int Game() const { return player ? std::stoi(player->Game[0].second) : 0; }
    int Comparisons = 0;
    static inline std::atomic<int> Answers = 0;  // the number of answers that all players together have received

private:
    bool PlaySome() {
        try {
            if (!player) player.emplace(me);
            seen = Look();
            ++Answers;
            isAnswered = false;
            borrows = random() % 3 == 0;
            bool isOver = false;
            if (borrows) {
                me.Ask(Endpoints::LoanMoney, player->With("units", 1));
            } else {
                isOver = !player->Act();
            }
            isAnswered = true;
            ++Answers;
            if (isOver) StartAnew();
        } catch (const Refused& refused) {
            if (refused.Key == "campaign_is_over") StartAnew();
            return refused.Status == 400;  // status 400 means that the loan limit was reached; else the server is gone
        }
        return true;
    }
    void StartAnew() {
        player.reset();
        seen.clear();
    }
    std::string Look() const { return ToJson(me.Ask(Endpoints::GetOccasionData, player->Game)); }
    static int Loans(const std::string& text) { return FromJson<Models::OccasionData>(text).PlayerLoanUnits; }

    Player me;
    std::minstd_rand random;
    std::optional<CampaignPlayer> player;
    std::string seen;
    bool isAnswered = false, borrows = false;
};

// Waits for a number of answers, and then for a random time. On a busy machine, a fixed time alone might pass without
// any answers.
void WaitForAnswers(std::minstd_rand& random) {
    constexpr int MostAnswers = 200, MostMilliseconds = 60'000, LastMicroseconds = 5000;
    const int end = Witness::Answers + static_cast<int>(random() % MostAnswers);
    for (int i = 0; i < MostMilliseconds && Witness::Answers < end; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    std::this_thread::sleep_for(std::chrono::microseconds(random() % LastMicroseconds));
}

}  // namespace

// The environment variable GUSHMERE_KILLS=1000 sets the number of runs.
TEST_CASE("a server killed at any moment keeps everything that it has confirmed, and repeats nothing") {
    TestServer store([](Server::Settings& settings) { settings.Alone = true; });  // only provides the database
    const std::string folder = store.Game->Options.Folder + "/process";
    std::filesystem::create_directory(folder);
    std::filesystem::copy(store.Game->Options.Folder + "/server.key", folder + "/server.key");
    std::ofstream(folder + "/settings.json")
        << R"({"Alone": true, "LoginsPerMinute": 100000, "AccountsPerMinute": 1000})";
    ServerProcess server(folder, store.Game->Options.Database, FindFreePort());
    server.Start();
    std::vector<Witness> witnesses;
    for (const char* name : {"Ada", "Bobo", "Cyril"}) witnesses.emplace_back(server.Address(), name);
    std::minstd_rand random(ReadSeed(1));
    const int kills = static_cast<int>(ReadNumber("GUSHMERE_KILLS", 15));
    for (int kill = 0; kill < kills; ++kill) {
        std::atomic<bool> ends = false;
        std::vector<std::thread> threads;
        for (Witness& witness : witnesses) threads.emplace_back([&] { witness.Play(ends); });
        WaitForAnswers(random);
        server.Kill();
        for (std::thread& thread : threads) thread.join();
        server.Start();
        for (Witness& witness : witnesses) {
            witness.Compare();
            if (witness.Game()) CheckBooks(ReadCampaign(store, witness.Game()));
        }
    }
    for (const Witness& witness : witnesses) CHECK(witness.Comparisons > kills / 2);
}

TEST_CASE("a restart of the database loses nothing either") {
    if (!WantsPostgres()) return;
    TestServer server([](Server::Settings& settings) { settings.Alone = true; });
    std::vector<Witness> witnesses;
    for (const char* name : {"Ada", "Bobo", "Cyril"}) witnesses.emplace_back(server.Address, name);
    std::minstd_rand random(ReadSeed(1));
    for (int i = 0; i < 5; ++i) {
        std::atomic<bool> ends = false;
        std::vector<std::thread> threads;
        for (Witness& witness : witnesses) threads.emplace_back([&] { witness.Play(ends); });
        WaitForAnswers(random);
        RestartPostgres();
        ends = true;
        for (std::thread& thread : threads) thread.join();
        for (Witness& witness : witnesses) {
            witness.Compare();
            if (witness.Game()) CheckBooks(ReadCampaign(server, witness.Game()));
        }
    }
}
