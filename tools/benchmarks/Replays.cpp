#include <benchmark/benchmark.h>

#include <cstdlib>

#include "base/Binary.hpp"
#include "base/Files.hpp"
#include "core/level/Replay.hpp"
#include "core/records/Json.hpp"
#include "tests/folders/Folders.hpp"

namespace {

using namespace Gushmere;

std::vector<TestData> ReadRecordings(const std::string& path) {
    Base::Bytes bytes = Base::ReadBytes(path);
    if (bytes.size() > 1 && bytes[0] == 0x1F && bytes[1] == 0x8B) bytes = Base::GzipDecompress(bytes);
    return FromJson<std::vector<TestData>>({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

// Measures how fast complete recordings are replayed, including the generation of the land. Compare the rate "ticks".
// GUSHMERE_RECORDINGS names another file of recordings.
void PlayRecordings(benchmark::State& state, const std::string& file) {
    const char* other = std::getenv("GUSHMERE_RECORDINGS");
    std::vector<std::shared_ptr<ReplayData>> recordings;
    for (const TestData& entry : ReadRecordings(other ? other : SourceFolder + "/tests/replays/" + file)) {
        recordings.push_back(std::make_shared<ReplayData>(entry.ReplayData));
    }
    int64_t ticks = 0;
    for (auto _ : state) {
        for (const auto& recording : recordings) {
            const auto replay = Replay::FromData(recording, 2000);
            replay->DoTicksUntilLevelDone();
            ticks += replay->Level().Data().CurrentTick;
        }
    }
    state.counters["ticks"] = benchmark::Counter(static_cast<double>(ticks), benchmark::Counter::kIsRate);
}

BENCHMARK_CAPTURE(PlayRecordings, classic, std::string("classic.json.gz"))->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PlayRecordings, deep, std::string("deep.json.gz"))->Unit(benchmark::kMillisecond);

}  // namespace
