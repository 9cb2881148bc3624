#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/level/LevelCommand.hpp"

// Traces of recorded levels, which are stored beside the recordings. A trace contains the state, a hash of the whole
// state and a hash per field for every 1000th tick, and finally the profit. Comparing traces shows where a new build
// replays a recording differently.
namespace Gushmere {

std::string TraceRecordings(const std::vector<TestData>& recordings);

// Returns the first recording, tick and field that differ; empty if the traces are equal. If the state only gained or
// lost fields, the result says so and names them.
std::string FirstTraceDifference(std::string_view expected, std::string_view actual);

}  // namespace Gushmere
