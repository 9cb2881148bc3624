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
    size_t MostBytes;
    std::function<std::string(Call&, const std::string& body)> Run;
};

// Null where there is none. Fills in the parameters of path and query. Slashes more or fewer don't matter.
const Route* FindRoute(std::string_view method, std::string_view target, Multiplayer::Parameters& parameters);

}  // namespace Gushmere::Server
