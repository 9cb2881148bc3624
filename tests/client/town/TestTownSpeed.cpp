#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>

#include "engine/render/Renderer.hpp"
#include "tests/client/TownGame.hpp"

namespace {

using Clock = std::chrono::steady_clock;

double Measure(const auto& act) {
    const auto start = Clock::now();
    act();
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

// Returns the duration of each frame. If `isPaced` is true, frames aren't drawn faster than in the game, because
// graphics drivers delay frames that arrive too quickly.
std::vector<double> PlayFrames(Engine::App& app, int count, bool isPaced) {
    constexpr std::chrono::microseconds Frame{16667};
    std::vector<double> times;
    for (int i = 0; i < count; ++i) {
        const auto next = Clock::now() + Frame;
        times.push_back(Measure([&] { app.Step(1 / 60.f); }));
        if (isPaced) std::this_thread::sleep_until(next);
    }
    return times;
}

struct Opening {
    const char *Campaign, *Layout;
};
constexpr Opening Openings[] = {
    {"gushmere", "screens/land_auction"},
    {"gushmere", "screens/stocks_clock"},
    {"gushmere", "screens/mayors_tips"},
    {"gushmere", "screens/higher_lower"},
    {"gushmere", "screens/dice"},
    {"gushmere", "screens/water_map"},
    {"gushmere", "screens/profits"},
    {"vantrel", "screens/land_auction"},
    {"vantrel", "screens/stocks_vantrel"},
    {"underground", "screens/land_auction"},
    {"underground", "screens/stocks_sealed"},
    {"underground", "screens/underground"},
};

}  // namespace

// Skipped by default. Run this test with --no-skip on an idle machine. With LOOK=1, the frames are also drawn with
// the available graphics driver.
TEST_CASE("No screen of the town delays a frame when it opens" * doctest::skip()) {
    const bool hasWindow = std::getenv("LOOK") != nullptr;
    for (const auto& [campaign, layout] : Openings) {
        TownGame game(campaign, hasWindow);
        game.Data().Occasion = 5;
        const double start = Measure([&] { game.OpenTown(); });
        game.App.Renderer.LoadsInBackground = hasWindow;
        PlayFrames(game.App, 300, hasWindow);
        double open = Measure([&] { game.Street().OpenScreen(layout); });
        std::vector<double> frames = PlayFrames(game.App, 120, hasWindow);
        frames.front() += open;
        const double first = frames.front(), longest = *std::ranges::max_element(frames);
        std::ranges::nth_element(frames, frames.begin() + 60);
        MESSAGE(campaign << " " << layout << ": town " << start << " ms, built " << open << ", first " << first
                         << ", longest " << longest << ", usual " << frames[60]);
        CHECK(longest < 50);
        CHECK((hasWindow || frames[60] < 2));
    }
}
