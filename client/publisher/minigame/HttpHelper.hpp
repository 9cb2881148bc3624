#pragma once
#include <string>

#include "engine/net/Http.hpp"

namespace Gushmere::Client::MiniGame {

// Sends requests to the publisher's servers, only by https. Bodies are secret, so only their length is logged.
class HttpHelper {
public:
    static constexpr float TIMEOUT_SECONDS = 5;

    static Engine::Promise<std::string> PostAsync(const std::string& url, const std::string& data);
    static Engine::Promise<std::string> GetAsync(const std::string& url);  // for other editions
    // Adds a header to all requests, or replaces the header with the same name.
    static void SetDefaultHeader(const std::string& key, const std::string& value);  // for other editions
    static void Dispose();  // removes the default headers, for other editions
};

}  // namespace Gushmere::Client::MiniGame
