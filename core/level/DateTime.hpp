#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace Gushmere {

// A moment in UTC, as saves and servers store it: 100-nanosecond ticks since the start of year 1.
struct DateTime {
    static constexpr int64_t MaxTicks = 3155378975999999999;  // the end of year 9999
    static constexpr int64_t TicksPerSecond = 10'000'000;
    static constexpr int64_t UnixEpochTicks = 621355968000000000;

    int64_t Ticks = 0;

    friend constexpr auto operator<=>(DateTime, DateTime) = default;
    static constexpr DateTime FromUnixSeconds(int64_t seconds) { return {UnixEpochTicks + seconds * TicksPerSecond}; }
    static DateTime Now();
    constexpr int64_t UnixSeconds() const { return (Ticks - UnixEpochTicks) / TicksPerSecond; }

    // As JSON texts hold it: "2026-03-01T12:30:00.25Z". Reading accepts other time zones and a missing one, which is
    // UTC; it throws std::runtime_error on what isn't a moment.
    std::string ToText() const;
    static DateTime FromText(std::string_view text);
};

}  // namespace Gushmere
