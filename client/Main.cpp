#include <cstdio>
#include <exception>
#include <random>

#include "client/app/Game.hpp"
#include "client/app/LevelWords.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/running/Start.hpp"

using namespace Gushmere;

// gushmere [--language NAME] [--seed N] [--province NAME]
int main(int count, char** arguments) {
    try {
        std::vector<std::string> words(arguments + 1, arguments + count);
        const Client::StartOptions start = Client::ReadStartOptions(words);
        const LevelGenInput input = Client::ReadLevelWords(words, std::random_device{}() % 100000);
        if (!words.empty()) throw std::runtime_error("What does " + words.front() + " mean?");
        Engine::App app(Client::GameOptions());
        Client::Begin(app, start);
        Client::SceneSwitcher::Instance()->LevelGenInput = input;
        Client::SceneSwitcher::Instance()->LoadLevel();
        app.Run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
