#pragma once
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

    template <class T>
    bool Answers(const Engine::Promise<T>& promise) {
        return Until([&] { return promise.IsSettled(); });
    }

    Gushmere::Client::MultiplayerManager& Server = *Gushmere::Client::MultiplayerManager::Instance();
};
