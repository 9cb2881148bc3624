#pragma once
#include <string>
#include <vector>

namespace Gushmere::Server {

// By which friends in the same network reach this machine: numbers, since its name mostly means nothing to theirs.
std::vector<std::string> FindNearbyAddresses();

}  // namespace Gushmere::Server
