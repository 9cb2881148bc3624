#pragma once
#include <ctime>

// Returns the processor time used so far, for CLOCK_THREAD_CPUTIME_ID or CLOCK_PROCESS_CPUTIME_ID. Unlike real time, it
// doesn't depend on what else the machine is doing.
inline double ProcessorSeconds(clockid_t clock) {
    timespec time{};
    ::clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}
