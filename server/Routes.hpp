#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/multiplayer/Endpoints.hpp"

namespace Gushmere::Server {

class Call;

// An endpoint with the function that answers it.
struct Route {
    std::string_view Name, Method;
    std::vector<std::string_view> Path;
    Multiplayer::Who RequiredRole;
    bool Changes, PlaysLevel;
    bool IsLarge;  // the request's body is large, so each player may send only a few at once
    size_t MostBytes;
    // A request is handled in three steps: Read parses the body, Work runs in the transaction, possibly several times,
    // and Writer writes the answer afterwards.
    using Writer = std::function<std::string()>;
    using Work = std::function<Writer(Call&)>;
    std::function<Work(const std::string& body)> Read;
};

// Returns the route for a path and fills in the parameters, or returns null. Additional and missing slashes are
// ignored.
const Route* FindRoute(std::string_view method, std::string_view target, Multiplayer::Parameters& parameters);

}  // namespace Gushmere::Server
