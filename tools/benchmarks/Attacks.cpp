#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <openssl/ssl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <random>
#include <thread>

#include "base/Keys.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "tests/server/PostgresServer.hpp"
#include "tests/server/ServerProcess.hpp"
#include "tests/server/TestServer.hpp"

// Measures what a single attacker can do to other players. During each attack, another player of the attacker's game
// keeps taking loans and uploading saves. A loan must never take longer than 250 ms, neither request may be refused,
// and the server must never need more than 500 MB of memory or disk; the last column shows whether these limits hold.
// To run the attacks:
//
//   build/release/tools/benchmarks/gushmere-benchmarks --benchmark_filter=Attack
//
// With GUSHMERE_STORE=postgresql the memory of the database isn't counted.
namespace {

using namespace Gushmere;
using namespace Gushmere::Testing;
using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

constexpr double MostMilliseconds = 250, MostMegabytes = 500;
// The attacker's address. GUSHMERE_ATTACKER=127.0.0.1 gives the attacker the same address as the victims, so that they
// share their limits.
const char* const AttackerAddress = std::getenv("GUSHMERE_ATTACKER") ? std::getenv("GUSHMERE_ATTACKER") : "127.0.0.2";
constexpr std::chrono::seconds AttackTime{4};
constexpr int Attackers = 24, MostRequests = 20'000;  // the number of threads, and of all their requests together

Player LogIn(const std::string& address, const std::string& name) {
    Player player{.Address = address, .Name = name};
    const auto login = player.Ask(Endpoints::AuthHalvaneUser, {}, {name, "secret", "", ""});
    player.Token = login.AuthToken;
    player.ID = login.UserID;
    return player;
}

// An encrypted connection on which any data can be sent.
class Line {
public:
    Line(const std::string& address, const std::string& text) : socket(::socket(AF_INET, SOCK_STREAM, 0)) {
        static SSL_CTX* const all = (std::signal(SIGPIPE, SIG_IGN), SSL_CTX_new(TLS_client_method()));
        tls = SSL_new(all);
        SSL_set_mode(tls, SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
        sockaddr_in server{};
        server.sin_family = AF_INET;
        server.sin_port = htons(static_cast<uint16_t>(std::stoi(address.substr(address.rfind(':') + 1))));
        server.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        sockaddr_in home{};
        home.sin_family = AF_INET;
        inet_pton(AF_INET, AttackerAddress, &home.sin_addr);
        bind(socket, reinterpret_cast<const sockaddr*>(&home), sizeof home);
        const int small = 4096;
        setsockopt(socket, SOL_SOCKET, SO_RCVBUF, &small, sizeof small);
        if (connect(socket, reinterpret_cast<const sockaddr*>(&server), sizeof server) != 0) return;
        SSL_set_fd(tls, socket);
        if (SSL_connect(tls) != 1) return;
        fcntl(socket, F_SETFL, O_NONBLOCK);
        Say(text);
    }
    ~Line() {
        SSL_free(tls);
        close(socket);
    }
    Line(const Line&) = delete;
    void Say(const std::string& text) const {
        for (size_t sent = 0; sent < text.size();) {
            const int more = SSL_write(tls, text.data() + sent, static_cast<int>(text.size() - sent));
            if (more <= 0) return;
            sent += static_cast<size_t>(more);
        }
    }

private:
    int socket;
    SSL* tls;
};

struct Attack {
    const char* Name;
    // Prepares the attack and returns a function, which all attackers repeat until time is up.
    std::function<std::function<void()>(const Player&, const std::string& game)> Prepare;
};

std::string Noise(size_t size) {
    std::minstd_rand random(1);
    Base::Bytes bytes(size * 3 / 4);
    for (uint8_t& byte : bytes) byte = static_cast<uint8_t>(random() >> 8);
    return Base::ToBase64(bytes);
}

// Returns commands that assign wagons. They are valid even if the player has no wagon.
std::string MakeWagonCommands(int count) {
    std::vector<LevelCommand> commands;
    for (int i = 0; i < count; ++i) {
        commands.push_back({i / 10, CommandIDs::BATCHASSIGNWAGONS, -1, {Fix32(151), Fix32(1)}});
    }
    return ToBase64(commands);
}

std::function<void()> Post(const Player& eve, const std::string& path, const std::string& body) {
    return [=] { AskWeb("POST", eve.Address + path, eve.Token, body); };
}

// Submits a valid level, and returns a function that submits `commands` for the same year.
std::function<void()> SendLevels(const Player& eve, const std::string& game, const std::string& commands) {
    const std::string path = "/campaign/" + game + "/submitgame?occasion=1";
    const auto write = [](const std::string& text) {
        return ToJson(Models::SubmitGameModel{0, text, false, "", Level::LATEST_REPLAY_VERSION});
    };
    Post(eve, path, write(MakeWagonCommands(1)))();
    return Post(eve, path, write(commands));
}

// Creates as many accounts as the server allows.
std::vector<Player> CreateManyAccounts(const Player& eve) {
    std::vector<Player> crowd{eve};
    try {
        for (int i = 0; i < 100; ++i) crowd.push_back(LogIn(eve.Address, "Eve " + std::to_string(i)));
    } catch (const Refused&) {  // the server allows no more accounts
    }
    return crowd;
}

// Opens connections and keeps them open: each sends a header and the start of a body, then single characters from time
// to time.
std::function<void()> OpenLines(const Player& eve, int count, const std::function<std::string(size_t)>& write) {
    auto lines = std::make_shared<std::vector<std::unique_ptr<Line>>>();
    for (int i = 0; i < count; ++i)
        lines->push_back(std::make_unique<Line>(eve.Address, write(static_cast<size_t>(i))));
    auto next = std::make_shared<std::atomic<size_t>>(0);
    return [lines, next] {
        (*lines)[(*next)++ % lines->size()]->Say("x");
        std::this_thread::sleep_for(milliseconds(5));
    };
}

std::string Header(const Player& eve, const char* start, size_t length) {
    return std::string(start) + " HTTP/1.1\r\nHost: localhost\r\nAuthorization: bearer " + eve.Token +
           "\r\nContent-Length: " + std::to_string(length) + "\r\n\r\n";
}

std::function<std::string(size_t)> Always(const std::string& text) {
    return [text](size_t) { return text; };
}

const Attack Attacks[]{
    {"nobody", [](const Player&, const std::string&) { return [] { std::this_thread::sleep_for(milliseconds(5)); }; }},
    {"8 MB for a booked year",
     [](const Player& eve, const std::string& game) { return SendLevels(eve, game, Noise(8'000'000)); }},
    {"1 MB for a booked year",
     [](const Player& eve, const std::string& game) { return SendLevels(eve, game, Noise(1'000'000)); }},
    {"a level of 400,000 presses",
     [](const Player& eve, const std::string& game) { return SendLevels(eve, game, MakeWagonCommands(400'000)); }},
    {"levels as long as can be",
     [](const Player& eve, const std::string&) {
         const std::string level = MakeWagonCommands(9900);
         return [eve, level] {
             const auto match = eve.Try(Endpoints::FindSingleGame, {}, Multiplayer::Nothing());
             if (match.Status != 200) return;
             const auto id = std::to_string(FromJson<Models::SingleGameLevelInfo>(match.Body).MatchID);
             eve.Refusal(Endpoints::SubmitSingleGame, {{"match", id}}, {0, level, Level::LATEST_REPLAY_VERSION});
         };
     }},
    {"lists in lists, 10 MB",
     [](const Player& eve, const std::string&) { return Post(eve, "/singlegame/1", std::string(10'000'000, '[')); }},
    {"lists in lists, 1 MB",
     [](const Player& eve, const std::string&) { return Post(eve, "/singlegame/1", std::string(1'000'000, '[')); }},
    {"thousands of high bids",
     [](const Player& eve, const std::string& game) {
         Models::LandAuctionBid bids;
         for (int i = 0; i < 1400; ++i) bids.EstateBids.push_back({i % 40, 2'000'000'000 + i, i});
         return [=] { eve.Refusal(Endpoints::OfferOnEstates, {{"game", game}}, bids); };
     }},
    {"strangers with 2 MB each",
     [](const Player& eve, const std::string&) {
         Player stranger{.Address = eve.Address};
         return Post(stranger, "/cloudsave", std::string(2'000'000, 'x'));
     }},
    {"saves of 2 MB, sent",
     [](const Player& eve, const std::string&) { return Post(eve, "/cloudsave", std::string(2'000'000, 'x')); }},
    {"saves of 2 MB, asked for and not read",
     [](const Player& eve, const std::string&) {
         Post(eve, "/cloudsave", std::string(2'000'000, 'x'))();
         return OpenLines(eve, 150, Always(Header(eve, "GET /cloudsave", 0)));
     }},
    {"the same with many accounts",
     [](const Player& eve, const std::string&) {
         const auto crowd = CreateManyAccounts(eve);
         for (const Player& one : crowd) Post(one, "/cloudsave", std::string(2'000'000, 'x'))();
         return OpenLines(eve, 190, [crowd](size_t i) { return Header(crowd[i % crowd.size()], "GET /cloudsave", 0); });
     }},
    {"2 MB announced, sent letter by letter",
     [](const Player& eve, const std::string&) {
         const auto crowd = CreateManyAccounts(eve);
         return OpenLines(eve, 190,
                          [crowd](size_t i) { return Header(crowd[i % crowd.size()], "POST /cloudsave", 2'000'000); });
     }},
    {"long levels with many accounts",
     [](const Player& eve, const std::string&) {
         const auto crowd = CreateManyAccounts(eve);
         const std::string level = MakeWagonCommands(9900);
         auto next = std::make_shared<std::atomic<size_t>>(0);
         return [crowd, level, next] {
             const Player& one = crowd[(*next)++ % crowd.size()];
             const auto match = one.Try(Endpoints::FindSingleGame, {}, Multiplayer::Nothing());
             if (match.Status != 200) return;
             const auto id = std::to_string(FromJson<Models::SingleGameLevelInfo>(match.Body).MatchID);
             one.Refusal(Endpoints::SubmitSingleGame, {{"match", id}}, {0, level, Level::LATEST_REPLAY_VERSION});
         };
     }},
    {"questions of many accounts",
     [](const Player& eve, const std::string& game) {
         const auto crowd = CreateManyAccounts(eve);
         auto next = std::make_shared<std::atomic<size_t>>(0);
         return [crowd, next, game] {
             const Player& one = crowd[(*next)++ % crowd.size()];
             one.Refusal(Endpoints::GetActiveSingleGames);
             one.Refusal(Endpoints::GetFriendSearchResults, {{"name", "e"}});
         };
     }},
    {"wrong logins and new accounts",
     [](const Player& eve, const std::string&) {
         auto next = std::make_shared<std::atomic<int>>(0);
         return [eve, next] {
             const Player stranger{.Address = eve.Address};
             const std::string name = "stranger " + std::to_string((*next)++);
             stranger.Refusal(Endpoints::AuthHalvaneUser, {}, {name, "guess", "", ""});
             stranger.Refusal(Endpoints::AuthHalvaneUser, {}, {"Eve", "guess", "", ""});
         };
     }},
    {"150 slow senders",
     [](const Player& eve, const std::string&) {
         return OpenLines(eve, 150, Always(Header(eve, "POST /privategame", 60'000)));
     }},
    {"connections, again and again",
     [](const Player& eve, const std::string&) {
         return [eve] { Line(eve.Address, Header(eve, "GET /version", 0)); };
     }},
    {"games found and left",
     [](const Player& eve, const std::string&) {
         return [eve] {
             const auto found = eve.Try(Endpoints::FindRoom, {}, Multiplayer::Nothing());
             if (found.Status != 200) return;
             const auto id = std::to_string(FromJson<Models::RoomBegin>(found.Body).GameID);
             eve.Refusal(Endpoints::LeaveGame, {{"game", id}});
         };
     }},
    {"loans without end",
     [](const Player& eve, const std::string& game) {
         return [=] {
             eve.Refusal(Endpoints::LoanMoney, {{"game", game}, {"units", "1"}});
             eve.Refusal(Endpoints::PaybackLoan, {{"game", game}, {"units", "1"}});
         };
     }},
    {"lists of finished levels",
     [](const Player& eve, const std::string&) {
         for (int i = 0; i < 100; ++i) {
             const auto id = std::to_string(eve.Ask(Endpoints::FindSingleGame).MatchID);
             eve.Refusal(Endpoints::SubmitSingleGame, {{"match", id}},
                         {0, MakeWagonCommands(1), Level::LATEST_REPLAY_VERSION});
         }
         return [eve] { eve.Refusal(Endpoints::GetActiveSingleGames); };
     }},
    {"5,000 invitations for the same guest",
     [](const Player& eve, const std::string& game) {
         int guest = 0;
         for (const auto& player : eve.Ask(Endpoints::GetCampaignStatus, {{"game", game}}).PlayerStatuses) {
             if (player.UserID != eve.ID && player.UserID != -1) guest = player.UserID;
         }
         const Models::MakePrivateSingleGame wish{
             std::vector<int32_t>(5000, guest), 1234567892, "plains", 12000, 800, 2, 0};
         return [eve, wish] {
             eve.Refusal(Endpoints::MakePrivateSingleGame, {}, wish);
             eve.Refusal(Endpoints::GetRoomInvites);
         };
     }},
    {"everything that can be read",
     [](const Player& eve, const std::string& game) {
         return [=] {
             eve.Refusal(Endpoints::GetOccasionData, {{"game", game}});
             eve.Refusal(Endpoints::GetActiveCampaigns);
             eve.Refusal(Endpoints::GetFriendSearchResults, {{"name", "e"}});
         };
     }},
};

double ReadPeak(int process) {  // returns the peak memory of a process in megabytes
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string word; status >> word;) {
        if (word != "VmHWM:") continue;
        double kilobytes = 0;
        status >> kilobytes;
        return kilobytes / 1024;
    }
    return 0;
}

double ReadDisk(const std::string& folder) {  // returns the size of all files in megabytes
    double bytes = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (file.is_regular_file() && file.path().extension() != ".reserve")
            bytes += static_cast<double>(file.file_size());
    }
    return bytes / (1 << 20);
}

// Uploads saves for a player. Each replaces the player's previous one, as in the game.
struct Saves {
    const Player& Owner;
    std::string Last{};
    int Refused = 0, Count = 0;
    void Copy() {
        const std::string save = std::to_string(++Count) + Noise(90'000);
        const Base::Bytes bytes(save.begin(), save.end());
        const bool isTaken = Owner.Refusal(Endpoints::PostCloudSave, {{"overwrite", Last}}, {save}) == "200";
        if (isTaken) Last = Base::Sha256(Base::ToBase64(bytes));
        Refused += !isTaken;
    }
};

void RunAttack(benchmark::State& state, const Attack& attack) {
    const std::string folder =
        (std::filesystem::temp_directory_path() / ("gushmere-attack-" + std::to_string(getpid()))).string();
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    const std::string database = WantsPostgres() ? MakePostgresDatabase() : "sqlite3:" + folder + "/server.db";
    std::vector<double> waits;
    for (auto _ : state) {
        ServerProcess server(folder, database, FindFreePort());
        server.Start();
        const Player ada = LogIn(server.Address(), "Ada");
        AskingFrom = AttackerAddress;
        const Player eve = LogIn(server.Address(), "Eve");
        AskingFrom.clear();
        const std::string game = std::to_string(ada.Ask(Endpoints::FindRoom).GameID);
        eve.Ask(Endpoints::FindRoom);
        AskingFrom = AttackerAddress;
        const auto strike = attack.Prepare(eve, game);
        AskingFrom.clear();
        Saves saves{ada};
        const auto end = Clock::now() + AttackTime;
        std::atomic<int> requests = 0;
        std::vector<std::thread> threads;
        for (int i = 0; i < Attackers; ++i) {
            threads.emplace_back([&] {
                // Low priority, as if the attackers ran on another machine.
                setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), 19);
                AskingFrom = AttackerAddress;
                while (Clock::now() < end && requests++ < MostRequests) strike();
            });
        }
        for (bool borrows = true; Clock::now() < end; borrows = !borrows) {
            const auto start = Clock::now();
            ada.Ask(borrows ? Endpoints::LoanMoney : Endpoints::PaybackLoan, {{"game", game}, {"units", "1"}});
            waits.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
            if (waits.size() % 20 == 0) saves.Copy();
            std::this_thread::sleep_for(milliseconds(10));
        }
        for (std::thread& thread : threads) thread.join();
        std::ranges::sort(waits);
        const double peak = ReadPeak(server.Process());
        state.SetIterationTime(std::chrono::duration<double>(AttackTime).count());
        state.counters["requests"] = requests.load();
        state.counters["half_ms"] = waits[waits.size() / 2];
        state.counters["slowest_ms"] = waits.back();
        const double disk = ReadDisk(folder);
        state.counters["memory_MB"] = peak;
        state.counters["disk_MB"] = disk;
        state.counters["saves"] = saves.Count;
        state.counters["saves_refused"] = saves.Refused;
        const bool holds = waits.back() <= MostMilliseconds && std::max(peak, disk) <= MostMegabytes && !saves.Refused;
        state.SetLabel(holds ? "holds" : "DOESN'T HOLD");
    }
    std::filesystem::remove_all(folder);
}

const bool IsRegistered = [] {
    for (const Attack& attack : Attacks) {
        benchmark::RegisterBenchmark((std::string("Attack/") + attack.Name).c_str(), RunAttack, attack)
            ->Iterations(1)
            ->UseManualTime()
            ->Unit(benchmark::kSecond);
    }
    return true;
}();

}  // namespace
