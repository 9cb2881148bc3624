#pragma once
#include <chrono>
#include <memory>
#include <thread>
#include <utility>
#include <vector>

#include "engine/app/App.hpp"
#include "server/inside/InsideServer.hpp"

// The server inside, for games whose clock runs faster than the real one: a frame lasts until all is answered. So no
// answer comes too late, however busy the machine is, and each run goes as the last one did.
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
