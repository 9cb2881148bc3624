#pragma once
#include <string>
#include <vector>

namespace Gushmere::Server {

// What friends in the same network type to reach this machine: numbers, since its name mostly means nothing to theirs.
// The game takes no others without HTTPS.
std::vector<std::string> FindNearbyAddresses(int port);

}  // namespace Gushmere::Server
