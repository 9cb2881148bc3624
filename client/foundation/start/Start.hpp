#pragma once
#include <string>

#include "engine/app/App.hpp"

namespace Gushmere::Client {

struct StartOptions {
    std::string Language{};                      // the language from the option --language
    bool IsDeveloper = false;                    // whether --developer was given, which enables the developer tools
    std::vector<std::string> SystemLanguages{};  // the system's languages; used until the player chooses one
};
// Reads the options in StartOptions and removes them from `words`.
StartOptions ReadStartOptions(std::vector<std::string>& words);

// Initialises what every screen needs: the running app, its language, the input actions and the volumes. Call it
// directly after creating the app:
//
//   Engine::App app(options);
//   Client::Begin(app, ReadStartOptions(words));
void Begin(Engine::App& app, const StartOptions& options = {});

}  // namespace Gushmere::Client
