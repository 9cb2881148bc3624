#include "client/level/LeaseDates.hpp"

#include <algorithm>
#include <cmath>

#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {

// Returns how many days of the year pass before the ground opens at this depth.
static int CountClosedDays(const Level& level, Fix32 depth) {
    const LevelConfig& rules = level.Config();
    const float start = rules.GroundVisibilityStartFactor.Float();
    const float part = (depth.Float() / rules.LevelHeight.Float() - start) / std::max(1 - start, 1e-3f);
    int days = 0;
    for (int i = 0; i < Fix32::FloorToInt(rules.GroundVisibilityFullMonth); ++i) days += rules.Calendar[i];
    return static_cast<int>(std::ceil(std::clamp(part, 0.f, 1.f) * static_cast<float>(days)));
}

// Returns the length of the lease, including the extra days that were bought with a diamond.
static int CountLeaseDays(const Level& level) {
    return static_cast<int>(std::lround(level.LeaseEndTime().Double() / level.DayDuration().Double()));
}

bool OpensDuringLease(const Level& level, Fix32 depth) { return CountClosedDays(level, depth) < CountLeaseDays(level); }

std::string FormatOpeningDay(const Level& level, Fix32 depth) {
    return FormatDay(level, CountClosedDays(level, depth));
}

// Returns the date of a day, counted from the start of the year. Days after December continue with January.
std::string FormatDay(const Level& level, int day) {
    const LevelConfig& rules = level.Config();
    int month = 0;
    for (; day >= rules.Calendar[month]; month = (month + 1) % rules.Calendar.Count()) day -= rules.Calendar[month];
    return Localization::FormatDate(month + 1, day + 1);
}

std::string FormatLastDay(const Level& level) { return FormatDay(level, CountLeaseDays(level) - 1); }

}  // namespace Gushmere::Client
