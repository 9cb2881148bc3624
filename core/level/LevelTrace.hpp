#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/level/LevelCommand.hpp"

// What recorded levels went through, to be kept beside the recordings: every 1000 ticks the state as a dump shows it,
// a hash of all of it and one a field, at the end the profit. A build that plays them otherwise is told where.
namespace Gushmere {

std::string TraceRecordings(const std::vector<TestData>& recordings);

// Names the first recording, tick and field that differ; empty where the traces agree. Where the state has only got or
// lost a field, it names that one, and says so.
std::string FirstTraceDifference(std::string_view expected, std::string_view actual);

}  // namespace Gushmere
