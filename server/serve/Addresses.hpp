#pragma once
#include <string>
#include <vector>

namespace Gushmere::Server {

// Returns the numeric addresses at which friends in the same network can reach this machine. Other machines usually
// can't resolve its host name.
std::vector<std::string> FindOwnAddresses();

}  // namespace Gushmere::Server
