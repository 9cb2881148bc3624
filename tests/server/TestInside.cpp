#include <sys/resource.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <thread>

#include "base/Log.hpp"
#include "core/multiplayer/RequestNumber.hpp"
#include "server/inside/InsideFiles.hpp"
#include "server/inside/InsideServer.hpp"
#include "server/store/Database.hpp"
#include "tests/Processor.hpp"
#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"
#include "tests/server/TestServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;

namespace {

// Sanitizers make every step several times slower. Only builds with clang++ use them.
#ifdef __clang__
constexpr double Slowness = 5;
#else
constexpr double Slowness = 1;
#endif

// Simulates the game's main thread and measures the processor time that the internal server needs on it. Unlike real
// time, processor time doesn't depend on other programs.
class GameThread {
public:
    explicit GameThread(const std::string& folder) {
        const auto tell = [this](const char* text) { Told = text; };
        http.SetTransport(Server::InsideAddress, Server::MakeInsideServer(folder, SourceFolder + "/data", tell));
    }
    std::string Told;  // the key of the text that was shown to the player
    template <class Request, class Answer>
    Engine::Promise<Engine::HttpResponse> Ask(const Multiplayer::Endpoint<Request, Answer>& endpoint,
                                              const Request& request = {}) {
        ++questions;
        Engine::Promise<Engine::HttpResponse> answer;
        Measure([&] {
            answer = http.Send({.Method = endpoint.Method == Multiplayer::Verb::Post ? "POST" : "GET",
                                .Url = Server::InsideAddress + Multiplayer::EndpointAddress(endpoint.Path),
                                .Body = Multiplayer::EndpointText<Request>::Write(request),
                                .Headers = {{"Authorization", "bearer " + Token},
                                            {Multiplayer::RequestNumber, std::to_string(questions)}}});
        });
        return answer;
    }
    std::string Wait(const Engine::Promise<Engine::HttpResponse>& answer) {
        const auto start = std::chrono::steady_clock::now();
        while (!answer.IsSettled() && std::chrono::steady_clock::now() - start < std::chrono::seconds(60)) {
            Measure([&] { http.Step(0.001f); });
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        REQUIRE(answer.IsSettled());
        return answer.Take().Body;
    }
    // Returns the duration of the longest step. Leaves out the `but` longest ones, because other programs can slow down
    // even a short step.
    double LongestStep(size_t but) {
        std::ranges::sort(steps, std::greater());
        return steps.at(but);
    }
    double WaitsPerQuestion() const { return static_cast<double>(waits) / questions; }

    std::string Token;

private:
    static long CountWaits() {
        rusage usage{};
        getrusage(RUSAGE_THREAD, &usage);
        return usage.ru_nvcsw;
    }
    void Measure(const auto& work) {
        const double before = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
        const long waitsBefore = CountWaits();
        work();
        waits += CountWaits() - waitsBefore;
        steps.push_back(ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - before);
    }

    Engine::Http http;
    std::vector<double> steps;
    long waits = 0;
    int questions = 0;
};

}  // namespace

TEST_CASE("the game uses the internal server asynchronously, and soon enters the lobby") {
    const auto folder = std::filesystem::temp_directory_path() / "gushmere-inside";
    std::filesystem::remove_all(folder);
    {
        GameThread game(folder);
        const double start = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID);
        const auto login = FromJson<Models::HalvaneAuthUserResponse>(
            game.Wait(game.Ask(Endpoints::AuthHalvaneUser, {"7", "secret", "", ""})));
        game.Token = login.AuthToken;
        for (const auto& answer : {game.Ask(Endpoints::GetActiveCampaigns), game.Ask(Endpoints::GetActiveSingleGames),
                                   game.Ask(Endpoints::GetRoomInvites), game.Ask(Endpoints::GetOpenIncommingRequests)})
            game.Wait(answer);
        CHECK(ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID) - start < 0.2 * Slowness);

        for (int i = 0; i < 20; ++i) game.Wait(game.Ask(Endpoints::FindSingleGame));
        CHECK(game.LongestStep(2) < 0.004 * Slowness);
        CHECK(game.LongestStep(0) < 0.016 * Slowness);  // no step may take longer than a frame, which is 16 ms
        CHECK(game.WaitsPerQuestion() < 0.5);
    }
    std::filesystem::remove_all(folder);
}

TEST_CASE("damaged files of the internal server are archived, and its games restored from the previous start") {
    const auto folder = std::filesystem::temp_directory_path() / "gushmere-inside-damaged";
    std::filesystem::remove_all(folder);
    const auto start = [&] {
        GameThread game(folder);
        game.Wait(game.Ask(Endpoints::GetLatestGameVersion));
        return game.Told;
    };
    const auto countUsers = [&] {
        return Server::Database(Server::GetStoreAddress(folder)).Number("SELECT COUNT(*) FROM users");
    };
    {
        GameThread game(folder);
        game.Wait(game.Ask(Endpoints::AuthHalvaneUser, {"7", "secret", "", ""}));
    }
    CHECK(start() == "");
    REQUIRE(countUsers() == 1);
    Base::ConfigureLogging([](auto, auto) {}, Base::LogLevel::Warn);
    // A database that can't be opened isn't damaged, so it stays where it is.
    std::filesystem::create_symlink("nowhere", folder / "server.db-shm");
    CHECK(Server::RepairFiles(folder) == Server::StoreState::Whole);
    std::filesystem::remove(folder / "server.db-shm");
    CHECK(countUsers() == 1);
    int damages = 0;
    for (const size_t bytes : {0, 5000}) {
        CAPTURE(bytes);
        std::ofstream(folder / "server.db", std::ios::binary) << std::string(bytes, '\x8f');
        CHECK(start() == "games_inside_restored");
        CHECK(countUsers() == 1);
        ++damages;
        const auto aside = std::ranges::count_if(std::filesystem::directory_iterator(folder), [](const auto& file) {
            return file.path().extension() == ".corrupted";
        });
        CHECK(aside == damages);
    }
    // If the database file has disappeared, its last written data (the -wal file) must not affect a new database.
    const std::filesystem::path last = folder / "server.db-wal", kept = folder / "kept";
    {
        Server::Database db(Server::GetStoreAddress(folder));
        db.Do("DELETE FROM users");
        std::filesystem::copy_file(last, kept);
    }
    std::filesystem::remove(folder / "server.db");
    std::filesystem::rename(kept, last);
    CHECK(start() == "games_inside_restored");
    CHECK(countUsers() == 1);
    std::filesystem::remove(folder / "server_backup.db");
    std::ofstream(folder / "server.db", std::ios::binary) << std::string(5000, '\x8f');
    CHECK(start() == "games_inside_lost");
    CHECK(countUsers() == 0);
    Base::ConfigureLogging({}, Base::LogLevel::Warn);
    std::filesystem::remove_all(folder);
}
