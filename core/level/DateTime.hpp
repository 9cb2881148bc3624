#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace Gushmere {

// A point in time in UTC, in the form that saves and servers store: 100-nanosecond ticks since the start of year 1.
struct DateTime {
    static constexpr int64_t MaxTicks = 3155378975999999999;  // the end of year 9999
    static constexpr int64_t TicksPerSecond = 10'000'000;
    static constexpr int64_t UnixEpochTicks = 621355968000000000;

    int64_t Ticks = 0;

    friend constexpr auto operator<=>(DateTime, DateTime) = default;
    static constexpr DateTime FromUnixSeconds(int64_t seconds) { return {UnixEpochTicks + seconds * TicksPerSecond}; }
    static DateTime Now();
    constexpr int64_t UnixSeconds() const { return (Ticks - UnixEpochTicks) / TicksPerSecond; }

    // Converts to and from the form that JSON texts use, "2026-03-01T12:30:00.25Z". The reader also accepts other time
    // zones, treats a missing one as UTC, and throws std::runtime_error for an invalid text.
    std::string ToText() const;
    static DateTime FromText(std::string_view text);
};

}  // namespace Gushmere
