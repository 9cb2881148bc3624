#pragma once
#include <string>

#include "engine/app/App.hpp"

namespace Gushmere::Client {

struct StartOptions {
    std::string Language{};                      // from --language
    bool IsDeveloper = false;                    // from --developer: enables the developer tools
    std::vector<std::string> SystemLanguages{};  // from the operating system; used until the player chooses a language
};
// Reads the options that it knows and removes them from `words`.
StartOptions ReadStartOptions(std::vector<std::string>& words);

// Initialises what every screen needs: the running app, its language, the input actions and the volumes. Call it
// directly after creating the app:
//
//   Engine::App app(options);
//   Client::Begin(app, ReadStartOptions(words));
void Begin(Engine::App& app, const StartOptions& options = {});

}  // namespace Gushmere::Client
