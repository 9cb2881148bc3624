#pragma once
#include <optional>
#include <string>

namespace Gushmere::Client {

// Options for a request to the server.
struct RequestHelper {
    bool ShowSpinner = true;          // shows an indicator while waiting
    std::optional<int> Timeout = 20;  // the time limit for each attempt, in seconds
    int Retries = 2;                  // ignored for requests that can't be repeated safely
    std::string Server{};             // the server to ask; if empty, the one that the player has chosen
};

// For requests for which the player doesn't wait. A slow server has time to answer them.
inline const RequestHelper InBackground{.ShowSpinner = false, .Timeout = 90, .Retries = 1};

// The number of seconds after which the player can go on even if such requests are still running.
inline constexpr float LongestWait = 60;

}  // namespace Gushmere::Client
