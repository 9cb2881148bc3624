#pragma once
#include <string>
#include <vector>

namespace Gushmere::Server {

// Returns the numeric addresses at which friends in the same network can reach this machine, since its name is usually
// unknown to their machines.
std::vector<std::string> FindNearbyAddresses();

}  // namespace Gushmere::Server
