/*
 * Replaces the program's global new and delete with counting versions, then plays recordings to
 * check that a level stays small and that its ticks stop allocating. The counters cover all code
 * in the program that uses these operators, so the test compares values from before and after a
 * step instead of absolute numbers.
 */
#include <malloc.h>

#include <cstdlib>
#include <new>

#include "core/level/Replay.hpp"
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"

namespace {

// Counts this program's heap allocations.
size_t allocations = 0;
size_t bytesHeld = 0;

}  // namespace

[[gnu::noinline]] void* operator new(size_t size) {
    void* block = std::malloc(size);
    if (!block) throw std::bad_alloc();
    ++allocations;
    // The block's usable size can be larger than the requested one. Delete subtracts the same
    // measure, so the sum returns to its old value.
    bytesHeld += malloc_usable_size(block);
    return block;
}
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept { return operator new(size); }
[[gnu::noinline]] void operator delete(void* block) noexcept {
    if (block) bytesHeld -= malloc_usable_size(block);
    std::free(block);
}
[[gnu::noinline]] void operator delete(void* block, size_t) noexcept { operator delete(block); }

using namespace Gushmere;

TEST_CASE("a running level doesn't allocate memory in its ticks, and little in total") {
    for (const char* name : {"classic", "deep"}) {
        for (const TestData& entry : Testing::Recordings(name)) {
            CAPTURE(name);
            CAPTURE(entry.PlayerID);
            const auto data = std::make_shared<ReplayData>(entry.ReplayData);
            // Measured after the recording was copied, so only the replay itself counts. The
            // ground's cells are subtracted below because their size depends on the level's rules.
            const size_t before = bytesHeld;
            const auto replay = Replay::FromData(data, 2000);
            replay->DoTicksUntil(4000);
            const Ground& ground = replay->Level().Data().Ground;
            const size_t groundBytes = ground.Cells().size() * sizeof(Ground::CellThickness);
            CHECK(bytesHeld - before - groundBytes < 1'000'000);

            // Without commands, drills and moles, only fluids, wagons and prices change, so ticks needn't allocate
            // memory.
            data->Commands.clear();
            replay->Level().Data().Money = Fix64(1000);
            Testing::Ticks(replay->Level(), 1000);
            // A level that has ended would no longer show what a normal tick allocates.
            if (replay->Level().Data().Done) continue;
            // The 1000 ticks before this let buffers reach their final size. From here on, a
            // single allocation fails the test.
            const size_t settled = allocations;
            Testing::Ticks(replay->Level(), 200);
            CHECK(allocations == settled);
        }
    }
}
