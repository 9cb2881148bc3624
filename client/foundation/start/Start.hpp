#pragma once
#include <string>

#include "engine/app/App.hpp"

namespace Gushmere::Client {

struct StartOptions {
    std::string Language{};                      // --language
    bool IsDeveloper = false;                    // --developer: shows the tools that tune the game
    std::vector<std::string> SystemLanguages{};  // the device's; they hold until the player chooses one
};
// What is known is taken out of the words.
StartOptions ReadStartOptions(std::vector<std::string>& words);

// What every screen relies on: the running game, its language, its input actions and volumes. Right after the app:
//
//   Engine::App app(options);
//   Client::Begin(app, ReadStartOptions(words));
void Begin(Engine::App& app, const StartOptions& options = {});

}  // namespace Gushmere::Client
