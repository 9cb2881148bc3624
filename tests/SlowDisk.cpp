#include <fcntl.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <random>
#include <thread>

#include "tests/ReadNumber.hpp"

// Simulates a slow disk: with the environment variable GUSHMERE_SLOW_DISK=50, each of these functions takes up to 50 ms
// longer. This shows tests that only pass if the disk is faster than the simulated time. The functions replace those of
// the system in every test program, unless a test has its own.
static void WaitForDisk() {
    static const unsigned longest = ReadNumber("GUSHMERE_SLOW_DISK", 0);
    if (longest == 0) return;
    thread_local std::minstd_rand random(std::random_device{}());
    std::this_thread::sleep_for(std::chrono::milliseconds(random() % (longest + 1)));
}

extern "C" __attribute__((weak)) int fsync(int file) {
    WaitForDisk();
    return static_cast<int>(::syscall(SYS_fsync, file));
}

extern "C" __attribute__((weak)) int rename(const char* from, const char* to) noexcept {
    WaitForDisk();
    return ::renameat(AT_FDCWD, from, AT_FDCWD, to);
}
