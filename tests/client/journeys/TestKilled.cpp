#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "tests/client/journeys/Child.hpp"

namespace {

namespace fs = std::filesystem;

const fs::path Saves = "userdata/0/campaignsaves";

// Somebody presses whatever there is until he is killed.
[[noreturn]] void PlayForEver(const TownMoment& moment, unsigned seed, int ready) {
    try {
        Child child(seed);
        child.Begin(moment);
        if (::write(ready, "!", 1) != 1) ::_exit(1);
        while (true) {
            if (!child.IsInTown()) child.Die();
            child.PressAnything();
            child.Hand.Step(1 + child.Any(20));
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
    }
    ::_exit(1);
}

// What is left on the disk of a game that was ended by the system, as on phones, at any moment.
void PlayAndKill(const TownMoment& moment, unsigned seed, std::chrono::milliseconds after, const fs::path& kept) {
    int ready[2];
    REQUIRE(::pipe(ready) == 0);
    const pid_t player = ::fork();
    REQUIRE(player >= 0);
    if (player == 0) PlayForEver(moment, seed, ready[1]);
    ::close(ready[1]);
    char begun = 0;
    CHECK(::read(ready[0], &begun, 1) == 1);
    ::close(ready[0]);
    const fs::path user = fs::temp_directory_path() / ("gushmere-test-" + std::to_string(player));
    // A game that has saved nothing yet has nothing to lose: its first save is written beside the game's own thread.
    for (int i = 0; i < 5000 && !fs::exists(user / Saves / "mine.bytes"); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    std::this_thread::sleep_for(after);
    ::kill(player, SIGKILL);
    int end = 0;
    ::waitpid(player, &end, 0);
    CHECK(WIFSIGNALED(end));
    fs::copy(user / Saves, kept);
    fs::remove_all(user);
}

}  // namespace

// KILLS=1000 for all of it: some minutes.
TEST_CASE("killed in town") {
    const char* wanted = std::getenv("KILLS");
    const int count = wanted ? std::atoi(wanted) : 15;
    const auto moments = GatherMoments(2);
    std::mt19937 random(11);
    const fs::path all = fs::temp_directory_path() / ("gushmere-killed-" + std::to_string(::getpid()));
    fs::create_directories(all);
    for (int i = 0; i < count; ++i) {
        const TownMoment& moment = moments[random() % moments.size()];
        const std::chrono::milliseconds after{random() % 400};
        PlayAndKill(moment, static_cast<unsigned>(random()), after, all / std::to_string(i));
    }
    TownGame game;
    auto& files = *Gushmere::Client::SavefileHelper::Instance();
    int compared = 0;
    for (int i = 0; i < count; ++i) {
        CAPTURE(i);
        const fs::path folder = game.UserFolder / Saves, kept = all / std::to_string(i);
        fs::remove_all(folder);
        fs::create_directories(folder);
        fs::copy(kept, folder);
        const auto last = files.LoadCampaign("mine");
        INFO(game.GetLines());
        REQUIRE(last);
        if (fs::exists(kept / "mine_backup.bytes")) {
            fs::copy_file(kept / "mine_backup.bytes", folder / "older.bytes");
            const auto older = files.LoadCampaign("older");
            REQUIRE(older);
            Purse::Compare(*older, *last);
            ++compared;
        }
        CHECK(game.GetLines() == "");
    }
    fs::remove_all(all);
    CHECK(compared > 0);
    MESSAGE(count << " times killed, " << compared << " compared with the save before");
}
