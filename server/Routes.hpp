#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/multiplayer/Endpoints.hpp"

namespace Gushmere::Server {

class Call;

// A row of the table of endpoints with the function that answers it.
struct Route {
    std::string_view Name, Method;
    std::vector<std::string_view> Path;
    Multiplayer::Who May;
    bool Changes, PlaysLevel;
    bool IsLarge;  // it carries so much that one player has few of them at once
    size_t MostBytes;
    // Takes the body apart before any transaction begins. What comes back works within one, also again if it must, and
    // returns what writes the answer when the transaction is over.
    using Writer = std::function<std::string()>;
    using Work = std::function<Writer(Call&)>;
    std::function<Work(const std::string& body)> Read;
};

// Null where there is none. Fills in the parameters of path and query. Slashes more or fewer don't matter.
const Route* FindRoute(std::string_view method, std::string_view target, Multiplayer::Parameters& parameters);

}  // namespace Gushmere::Server
