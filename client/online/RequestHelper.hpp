#pragma once
#include <optional>
#include <string>

namespace Gushmere::Client {

// Options for a request to the server.
struct RequestHelper {
    bool ShowSpinner = true;          // shows an indicator while waiting
    std::optional<int> Timeout = 20;  // in seconds, for each attempt
    int Retries = 2;                  // only for requests that can be repeated safely
    std::string Server{};             // the server that plays a game; empty: the one that the player has chosen
};

}  // namespace Gushmere::Client
