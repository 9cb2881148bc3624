#pragma once
#include <atomic>
#include <chrono>
#include <ctime>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/multiplayer/EndpointTexts.hpp"
#include "server/web/WebServer.hpp"

// A real server on a port of its own, and players who ask it over the network.
namespace Gushmere::Testing {

namespace Endpoints = Multiplayer::Endpoints;
namespace Models = Multiplayer::Models;

struct WebAnswer {
    int Status = 0;  // 0: none came
    std::string Body;
};
WebAnswer AskWeb(const std::string& method, const std::string& address, const std::string& token = "",
                 const std::string& body = "", const std::vector<std::string>& moreHeaders = {});

// Where this thread's questions come from, as "127.0.0.2": somebody else's home. Of IPv6, to a server behind a proxy.
// Empty: as the system chooses.
inline thread_local std::string AskingFrom;

struct Refused : std::runtime_error {
    Refused(std::string_view endpoint, const WebAnswer& answer)
        : std::runtime_error(std::string(endpoint) + ": " + std::to_string(answer.Status) + " " + answer.Body),
          Status(answer.Status),
          Key(answer.Body) {}
    int Status;
    std::string Key;
};

// Somebody who is logged in.
class Player {
public:
    // Ask(Endpoints::FindUser, {{"id", "12"}}), and with a body where the endpoint wants one.
    template <class Request, class Answer>
    Answer Ask(const Multiplayer::Endpoint<Request, Answer>& endpoint, const Multiplayer::Parameters& parameters = {},
               const Request& request = {}) const {
        const WebAnswer answer = Try(endpoint, parameters, request);
        if (answer.Status != 200) throw Refused(endpoint.Name, answer);
        return Multiplayer::EndpointText<Answer>::Read(answer.Body);
    }
    // Also for what should be refused: "400 already_in_use".
    template <class Request, class Answer>
    std::string Refusal(const Multiplayer::Endpoint<Request, Answer>& endpoint,
                        const Multiplayer::Parameters& parameters = {}, const Request& request = {}) const {
        const WebAnswer answer = Try(endpoint, parameters, request);
        return std::to_string(answer.Status) + (answer.Body.empty() || answer.Status == 200 ? "" : " " + answer.Body);
    }
    template <class Request, class Answer>
    WebAnswer Try(const Multiplayer::Endpoint<Request, Answer>& endpoint, const Multiplayer::Parameters& parameters,
                  const Request& request) const {
        using Multiplayer::Verb;
        const char* method = endpoint.Method == Verb::Post ? "POST" : endpoint.Method == Verb::Patch ? "PATCH" : "GET";
        const std::string address = Address + Multiplayer::EndpointAddress(endpoint.Path, parameters);
        const std::string body = Multiplayer::EndpointText<Request>::Write(request);
        for (int i = 1; i < TimesSent; ++i) AskWeb(method, address, Token, body);
        return AskWeb(method, address, Token, body);
    }

    std::string Address{}, Token{};
    int ID = 0;
    std::string Name{}, FriendCode{};
    int TimesSent = 1;  // above 1 all answers but the last get lost
};

// Without TLS, unless the settings want it. SQLite in a folder of its own; where the environment says
// GUSHMERE_STORE=postgresql a new database there. Ends with the test.
class TestServer {
public:
    explicit TestServer(const std::function<void(Server::Settings&)>& choose = {});
    // With files that are there already: `layOut` gets its folder and its database's address.
    TestServer(const std::function<void(Server::Settings&)>& choose,
               const std::function<void(const std::string& folder, const std::string& database)>& layOut);
    // Another process on the same database, each with an address of its own.
    explicit TestServer(const TestServer& sibling);
    ~TestServer();

    Player Join(const std::string& name);  // by an account made for him
    Player LogIn(const std::string& publisherID, const std::string& secret);
    Player LogInWithKey(const std::string& seed) const;  // as the game does
    void Pass(std::chrono::seconds time);                // for this server's clock, while it runs
    void Sleep(std::chrono::seconds time);               // while no server runs, or its machine sleeps
    void DoChores();                                     // until nothing is left to do
    void MoveTo(int port);                               // 0: it is away
    Server::Database OpenStore() const { return Server::Database(Game->Options.Database); }

    std::string Address;
    std::unique_ptr<Server::GameServer> Game;
    std::vector<std::string> Journal;  // what the host has read; not while others play

private:
    std::mutex journalMutex;
    void Start(Server::Options options);

    std::shared_ptr<std::atomic<int64_t>> ticks;
    std::string folder;
    std::unique_ptr<Server::WebServer> web;
};

// What a game signs that believes to speak with this site.
Models::KeyLogin SignLogin(const std::string& seed, const std::string& site, const std::string& question);

// What a player sends after a level that he really played, as clients make it from the server's message.
Models::SubmitSingleLevelModel PlayMatch(const TestServer& server, const Models::SingleGameLevelInfo& level,
                                         std::string_view style = "sound");

}  // namespace Gushmere::Testing
