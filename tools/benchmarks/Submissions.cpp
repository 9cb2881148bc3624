#include <benchmark/benchmark.h>

#include <atomic>
#include <thread>

#include "tests/core/multiplayer/Game.hpp"

namespace {

using namespace Gushmere;
using namespace Gushmere::Multiplayer;

// Checks submitted levels of several campaigns at the same time. Such checks are most of a campaign server's work.
void CheckSubmissions(benchmark::State& state) {
    constexpr int PlayerID = 11;
    constexpr size_t NumGames = 64;
    std::vector<MpCampaign> games;
    std::vector<Models::SubmitGameModel> levels;
    for (size_t i = 0; i < NumGames; ++i) {
        games.push_back(Testing::NewGame(1, 4, Testing::ReleasedDefinition()));
        games.back().Estates[0].Seed += i;
        levels.push_back(Testing::PlayLevel(games.back(), PlayerID));
    }
    int64_t accepted = 0;
    for (auto _ : state) {
        state.PauseTiming();
        std::vector<MpCampaign> fresh = games;
        state.ResumeTiming();
        std::atomic<size_t> next = 0;
        std::atomic<int64_t> booked = 0;
        const auto work = [&] {
            for (size_t i = next++; i < NumGames; i = next++) {
                booked += fresh[i].SubmitLevel(PlayerID, levels[i], "").Succeeded;
            }
        };
        std::vector<std::thread> threads;
        for (int i = 0; i < state.range(0); ++i) threads.emplace_back(work);
        for (std::thread& thread : threads) thread.join();
        accepted += booked;
    }
    state.counters["levels"] = benchmark::Counter(static_cast<double>(accepted), benchmark::Counter::kIsRate);
}

BENCHMARK(CheckSubmissions)
    ->ArgName("threads")
    ->Arg(1)
    ->Arg(8)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
