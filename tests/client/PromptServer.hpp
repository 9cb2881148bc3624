#pragma once
#include <chrono>
#include <memory>
#include <thread>
#include <utility>
#include <vector>

#include "engine/app/App.hpp"
#include "server/inside/InsideServer.hpp"

// The game's internal server for tests, in which the game's clock runs faster than real time. Each frame waits until
// all requests are answered, so that results don't depend on the speed of the machine.
class PromptServer : public Engine::HttpTransport {
public:
    explicit PromptServer(const Engine::AppOptions& options)
        : server(Gushmere::Server::MakeInsideServer(options.UserFolder / "server", options.DataFolder)) {}
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        asked.push_back(call);
        server->Send(std::move(call));
    }
    void Step() override {
        server->Step();
        while (std::erase_if(asked, [](const auto& call) { return !call->IsWanted(); }), !asked.empty()) {
            std::this_thread::sleep_for(std::chrono::microseconds(100));
            server->Step();
        }
    }

private:
    std::unique_ptr<Engine::HttpTransport> server;
    std::vector<std::shared_ptr<Engine::HttpCall>> asked;
};
