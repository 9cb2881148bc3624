#pragma once
#include <chrono>
#include <thread>

#include "client/online/MultiplayerManager.hpp"
#include "engine/net/Http.hpp"
#include "tests/client/ClientGame.hpp"
#include "tests/client/PromptServer.hpp"

// A game that uses its own internal server.
struct ServedGame : ClientGame {
    explicit ServedGame(const std::string& language = "english", bool hasWindow = false)
        : ClientGame(language, hasWindow) {
        App.Http.SetTransport(Gushmere::Server::InsideAddress, std::make_unique<PromptServer>(App.Options));
    }

    // Runs the game until the condition holds. Gives up and returns false after a minute of real time.
    template <class Test>
    bool Until(Test test) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!test()) {
            if (std::chrono::steady_clock::now() > end) return false;
            Hand.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return true;
    }
    template <class T>
    bool Answers(const Engine::Promise<T>& promise) {
        return Until([&] { return promise.IsSettled(); });
    }

    Gushmere::Client::MultiplayerManager& Server = *Gushmere::Client::MultiplayerManager::Instance();
};
