#pragma once
#include <map>
#include <string>
#include <utility>

#include "client/online/MultiplayerManager.hpp"
#include "engine/app/App.hpp"
#include "engine/net/Http.hpp"

namespace Gallery {

// A server whose answers are written down, for pictures and for tests of what no real one says. The longest path that
// a request begins with holds; without one it gets no answer at all.
class MadeUpServer : public Engine::HttpTransport {
public:
    struct Answer {
        std::string Body;
        int Status = 200;
    };
    using Answers = std::map<std::string, Answer>;

    // In place of the server inside, or at the address of another. Returns what it says, to be changed at any time.
    static Answers& Open(Engine::App& app, Answers answers,
                         const std::string& address = Gushmere::Client::ServerInside) {
        auto server = std::make_unique<MadeUpServer>(address);
        server->answers = std::move(answers);
        Answers& said = server->answers;
        app.Http.SetTransport(address, std::move(server));
        auto& client = *Gushmere::Client::MultiplayerManager::Instance();
        client.BaseURL = address;
        client.Session.Token = "token";
        client.Session.Expiration = {Gushmere::DateTime::MaxTicks};
        client.Session.Username = "Ada";
        client.Session.UserID = 1;
        client.Session.FriendCode = "K7PM2XQA";
        return said;
    }

    explicit MadeUpServer(std::string address) : address(std::move(address)) {}

    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        const std::string path = call->Request.Url.substr(address.size());
        const Answer* best = nullptr;
        size_t length = 0;
        for (const auto& [begin, answer] : answers) {
            if (!path.starts_with(begin) || begin.size() < length) continue;
            best = &answer;
            length = begin.size();
        }
        if (!best) return call->Answer({.Body = "no answer", .Failure = Engine::HttpFailure::Refused});
        call->Answer({.Status = best->Status, .Body = best->Body});
    }

private:
    const std::string address;
    Answers answers;
};

}  // namespace Gallery
