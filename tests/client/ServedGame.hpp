#pragma once
#include <chrono>
#include <thread>

#include "client/online/MultiplayerManager.hpp"
#include "server/inside/InsideServer.hpp"
#include "tests/client/ClientGame.hpp"

// The game with the server that lives inside it.
struct ServedGame : ClientGame {
    explicit ServedGame(const std::string& language = "english", bool hasWindow = false)
        : ClientGame(language, hasWindow) {
        App.Http.SetTransport(
            Gushmere::Server::InsideAddress,
            Gushmere::Server::MakeInsideServer(App.Options.UserFolder / "server", App.Options.DataFolder));
    }

    // Plays on until this holds; false after 10 seconds. The server has threads of its own, so these are real ones.
    template <class Test>
    bool Until(Test test) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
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
