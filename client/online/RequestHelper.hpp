#pragma once
#include <optional>

namespace Gushmere::Client {

// How one request to the server is made.
struct RequestHelper {
    bool ShowSpinner = false;      // the player sees that the game waits
    std::optional<int> Timeout{};  // seconds for each attempt
    int Retries = 0;
};

}  // namespace Gushmere::Client
