#pragma once
#include <string>

#include "engine/net/Http.hpp"

namespace Gushmere::Client::MiniGame {

// Asks the publisher's servers, by https only. Bodies are secret: the log knows their length.
class HttpHelper {
public:
    static constexpr float TIMEOUT_SECONDS = 5;

    static Engine::Promise<std::string> PostAsync(const std::string& url, const std::string& data);
    static Engine::Promise<std::string> GetAsync(const std::string& url);
    static void SetDefaultHeader(const std::string& key, const std::string& value);  // replaces one of this name
    static void Dispose();  // forgets what was set; the connections are the game's own
};

}  // namespace Gushmere::Client::MiniGame
