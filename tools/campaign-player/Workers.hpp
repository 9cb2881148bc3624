#pragma once
#include <atomic>
#include <cstddef>
#include <thread>
#include <vector>

namespace Gushmere {

// Calls `work` with each number from 0 to `count` - 1, in several threads at the same time.
template <class Work>
void RunInParallel(size_t count, unsigned threads, const Work& work) {
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < threads; ++i) {
        workers.emplace_back([&] {
            for (size_t job; (job = next++) < count;) work(job);
        });
    }
}

}  // namespace Gushmere
