#pragma once
#include <optional>
#include <string>

namespace Gushmere::Client {

// How one request to the server is made.
struct RequestHelper {
    bool ShowSpinner = true;          // the player sees that the game waits
    std::optional<int> Timeout = 20;  // seconds for each attempt
    int Retries = 2;                  // only of what can't happen twice by it
    std::string Server{};             // a game's own server, as the chosen one has named it; empty: the chosen one
};

}  // namespace Gushmere::Client
