/*
 * Converts between tick counts and ISO 8601 style texts. TextReader consumes a text from the left,
 * and the helpers for the fraction and the time zone continue where FromText has stopped, so the
 * calls must follow the order of the format. Errors found on the way end in Fail, which quotes the
 * whole text.
 */
#include "core/level/DateTime.hpp"

#include <chrono>
#include <cstdio>
#include <stdexcept>

namespace Gushmere {
namespace {

using namespace std::chrono;

constexpr int64_t TicksPerDay = 86400 * DateTime::TicksPerSecond;
constexpr int FractionDigits = 7;

class TextReader {
public:
    explicit TextReader(std::string_view text) : whole(text), left(text) {}

    int Digits(size_t count) {
        int number = 0;
        for (; count > 0; --count) {
            if (!AtDigit()) Fail();
            number = number * 10 + (left.front() - '0');
            left.remove_prefix(1);
        }
        return number;
    }
    bool Skip(char expected) {
        if (left.empty() || left.front() != expected) return false;
        left.remove_prefix(1);
        return true;
    }
    void Expect(char expected) {
        if (!Skip(expected)) Fail();
    }
    bool AtDigit() const { return !left.empty() && left.front() >= '0' && left.front() <= '9'; }
    bool AtEnd() const { return left.empty(); }
    [[noreturn]] void Fail() const {
        throw std::runtime_error("'" + std::string(whole) + "' isn't a valid date and time.");
    }

private:
    std::string_view whole;
    std::string_view left;
};

// Scales the fraction to exactly seven digits: "25" is read as 25 and padded to 2500000 ticks.
// Digits after the seventh are dropped without rounding, but still consumed so that the zone can
// follow.
int64_t ReadFraction(TextReader& reader) {
    int64_t ticks = 0;
    int digits = 0;
    for (; reader.AtDigit(); ++digits) {
        const int digit = reader.Digits(1);
        if (digits < FractionDigits) ticks = ticks * 10 + digit;
    }
    if (digits == 0) reader.Fail();
    for (; digits < FractionDigits; ++digits) ticks *= 10;
    return ticks;
}

// Returns how far the zone is ahead of UTC, which FromText subtracts: "+02:00" gives 72000000000
// ticks, so 12:00 there becomes 10:00 UTC.
int64_t ReadZone(TextReader& reader) {
    if (reader.AtEnd() || reader.Skip('Z')) return 0;
    const int sign = reader.Skip('-') ? -1 : 1;
    if (sign == 1) reader.Expect('+');
    const int hours = reader.Digits(2);
    reader.Expect(':');
    return sign * int64_t{hours * 60 + reader.Digits(2)} * 60 * DateTime::TicksPerSecond;
}

}  // namespace

DateTime DateTime::Now() {
    const auto sinceEpoch = duration_cast<nanoseconds>(system_clock::now().time_since_epoch());
    return {UnixEpochTicks + sinceEpoch.count() / 100};
}

std::string DateTime::ToText() const {
    const int64_t sinceEpoch = Ticks - UnixEpochTicks;
    // Unlike duration_cast, floor keeps the time of day from becoming negative before 1970: one
    // tick before the epoch is day -1 at 23:59:59.9999999.
    const auto day = floor<days>(duration<int64_t, std::ratio<1, TicksPerSecond>>(sinceEpoch));
    const year_month_day date{sys_days(day)};
    const int64_t ofDay = sinceEpoch - day.count() * TicksPerDay;
    const auto seconds = static_cast<int>(ofDay / TicksPerSecond);
    char text[40];
    std::snprintf(text, sizeof text, "%04d-%02u-%02uT%02d:%02d:%02d.%07d", static_cast<int>(date.year()),
                  static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()), seconds / 3600,
                  seconds / 60 % 60, seconds % 60, static_cast<int>(ofDay % TicksPerSecond));
    std::string result = text;
    // The point stops the trimming, so the zeros of the seconds survive: "12:30:00.0000000"
    // becomes "12:30:00." and then loses the point.
    result.resize(result.find_last_not_of('0') + 1);
    if (result.back() == '.') result.pop_back();
    return Ticks == 0 ? result : result + 'Z';  // a date that was never set has no time zone
}

DateTime DateTime::FromText(std::string_view text) {
    TextReader reader(text);
    const year year{reader.Digits(4)};
    reader.Expect('-');
    const month month{static_cast<unsigned>(reader.Digits(2))};
    reader.Expect('-');
    const year_month_day date{year, month, day{static_cast<unsigned>(reader.Digits(2))}};
    reader.Expect('T');
    const int hour = reader.Digits(2);
    reader.Expect(':');
    const int minute = reader.Digits(2);
    reader.Expect(':');
    const int second = reader.Digits(2);
    const int64_t fraction = reader.Skip('.') ? ReadFraction(reader) : 0;
    const int64_t zone = ReadZone(reader);
    // Digits checks only that there are digits, so the ranges are tested here, before the date is
    // converted. A leap second, written as 60, is refused.
    if (!date.ok() || hour > 23 || minute > 59 || second > 59 || !reader.AtEnd()) reader.Fail();
    const int64_t seconds = (hour * 60 + minute) * 60 + second;
    const DateTime result{UnixEpochTicks + sys_days(date).time_since_epoch().count() * TicksPerDay +
                          seconds * TicksPerSecond + fraction - zone};
    // The zone can push a valid date out of range: 0001-01-01T00:00:00+01:00 would lie an hour
    // before tick 0.
    if (result.Ticks < 0 || result.Ticks > MaxTicks) reader.Fail();
    return result;
}

}  // namespace Gushmere
