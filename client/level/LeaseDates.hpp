#pragma once
#include <string>

#include "core/level/Level.hpp"

namespace Gushmere::Client {

// Returns a date such as "14 May"; `day` is counted from the start of the year.
std::string FormatDay(const Level& level, int day);
// Returns the last day of the lease, including extra days.
std::string FormatLastDay(const Level& level);
// Returns the first day on which the player can build and explore at this depth.
std::string FormatOpeningDay(const Level& level, Fix32 depth);
// Returns whether the ground at this depth opens before the lease ends.
bool OpensDuringLease(const Level& level, Fix32 depth);

}  // namespace Gushmere::Client
