#pragma once
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/Keys.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "core/multiplayer/Sites.hpp"
#include "core/records/Json.hpp"
#include "engine/app/App.hpp"
#include "engine/net/Http.hpp"

namespace Gallery {

// A server with prepared answers, for pictures and for tests of answers that no real server gives. A request gets the
// answer of the longest matching path prefix, or none if no prefix matches.
class FakeServer : public Engine::HttpTransport {
public:
    struct Answer {
        std::string Body{};
        int Status = 200;
        bool IsLate = false;  // while true, answers are held back
        int TimesAsked = 0;
        Engine::HttpFailure Failure = Engine::HttpFailure::None;
    };
    using Answers = std::map<std::string, Answer>;

    // Simulates the internal server, or the server at `address`, with the given answers. Returns the answers, so that
    // they can be changed at any time.
    static Answers& Open(Engine::App& app, Answers answers,
                         const std::string& address = Gushmere::Client::InternalServerAddress) {
        auto server = std::make_unique<FakeServer>(address);
        server->answers = std::move(answers);
        if (!server->answers.empty()) server->AnswerWithIdentity();
        Answers& said = server->answers;
        app.Http.SetTransport(address, std::move(server));
        auto& client = *Gushmere::Client::MultiplayerManager::Instance();
        client.BaseURL = address;
        // Sets the versions that the start screen would normally request from the server.
        auto& versions = *Gushmere::Client::Versions::Instance();
        versions.ServerGameVersion = versions.GameVersion;
        client.Session.Token = "token";
        client.Session.Expiration = {Gushmere::DateTime::MaxTicks};
        client.Session.Username = "Ada";
        client.Session.UserID = 1;
        client.Session.FriendCode = "K7PM2XQA";
        return said;
    }

    explicit FakeServer(std::string address) : address(std::move(address)) {}

    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        if (Answer* answer = Find(*call)) ++answer->TimesAsked;
        open.push_back(std::move(call));
        Step();
    }
    void Step() override {
        std::erase_if(open, [this](const auto& call) {
            const Answer* answer = Find(*call);
            if (answer && answer->IsLate) return !call->IsWanted();
            if (answer) {
                call->Answer({.Status = answer->Status, .Body = answer->Body, .Failure = answer->Failure});
            } else {
                call->Answer({.Body = "no answer", .Failure = Engine::HttpFailure::Refused});
            }
            return true;
        });
    }

private:
    void AnswerWithIdentity() {
        const Base::SigningKey key("made up");
        const std::string site = Gushmere::Multiplayer::NormalizeAddress(address);
        answers["/halvane/authenticate/question"] = {Gushmere::ToJson(Gushmere::Multiplayer::Models::LoginQuestion{
            key.Public, "who?", key.Sign(Gushmere::Multiplayer::MakeLoginText(site, "who?"))})};
        const int version = Gushmere::Client::Versions::Instance()->GameVersion;
        answers.try_emplace("/version",
                            Gushmere::ToJson(Gushmere::Multiplayer::Models::GameVersion{version, version, 1}));
    }
    Answer* Find(const Engine::HttpCall& call) {
        if (!call.IsWanted()) return nullptr;
        const std::string path = call.Request.Url.substr(address.size());
        Answer* best = nullptr;
        size_t length = 0;
        for (auto& [begin, answer] : answers) {
            if (!path.starts_with(begin) || begin.size() < length) continue;
            best = &answer;
            length = begin.size();
        }
        return best;
    }

    const std::string address;
    Answers answers;
    std::vector<std::shared_ptr<Engine::HttpCall>> open;
};

}  // namespace Gallery
