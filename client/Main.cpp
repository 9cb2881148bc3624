#include <cstdio>
#include <exception>
#include <random>

#include "base/Log.hpp"
#include "client/app/Game.hpp"
#include "client/app/LevelWords.hpp"
#include "client/app/RuntimeInitialization.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/running/Logging.hpp"
#include "client/foundation/running/Start.hpp"

using namespace Gushmere;

// gushmere [--language NAME] [--seed N] [--province NAME]: goes on with the level that was left, unless one is asked
// for.
int main(int count, char** arguments) {
    Base::ConfigureLogging(Client::EngineLogTarget("engine"));
    try {
        std::vector<std::string> words(arguments + 1, arguments + count);
        const Client::StartOptions start = Client::ReadStartOptions(words);
        Engine::App app(Client::GameOptions());
        Client::Begin(app, start);
        Client::RuntimeInitialization::Run();
        const bool asksForLevel = Client::ReadLevelWords(words, std::random_device{}() % 100000);
        if (!words.empty()) throw std::runtime_error("What does " + words.front() + " mean?");
        Client::SceneSwitcher& scenes = *Client::SceneSwitcher::Instance();
        if (asksForLevel || !scenes.ContinueSingleGame()) scenes.LoadLevel();
        app.Run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
