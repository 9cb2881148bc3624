#pragma once
#include <ctime>

// What was worked so far by CLOCK_THREAD_CPUTIME_ID or CLOCK_PROCESS_CPUTIME_ID. Other programs don't change what a
// test reads here, however busy they keep the machine.
inline double ProcessorSeconds(clockid_t clock) {
    timespec time{};
    ::clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}
