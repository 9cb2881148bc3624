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

// Starts a real server on its own port. Its simulated players send requests over the network.
namespace Gushmere::Testing {

namespace Endpoints = Multiplayer::Endpoints;
namespace Models = Multiplayer::Models;

struct WebAnswer {
    int Status = 0;  // 0 if there was no answer
    std::string Body;
};
WebAnswer AskWeb(const std::string& method, const std::string& address, const std::string& token = "",
                 const std::string& body = "", const std::vector<std::string>& moreHeaders = {});

// The address from which this thread sends requests. If empty, the system chooses it. "127.0.0.2" simulates a player
// with another internet connection; an IPv6 address works for a server behind a proxy.
inline thread_local std::string AskingFrom;

struct Refused : std::runtime_error {
    Refused(std::string_view endpoint, const WebAnswer& answer)
        : std::runtime_error(std::string(endpoint) + ": " + std::to_string(answer.Status) + " " + answer.Body),
          Status(answer.Status),
          Key(answer.Body) {}
    int Status;
    std::string Key;
};

// A user who is logged in.
class Player {
public:
    // Sends a request: Ask(Endpoints::FindUser, {{"id", "12"}}). Some endpoints also need a body.
    template <class Request, class Answer>
    Answer Ask(const Multiplayer::Endpoint<Request, Answer>& endpoint, const Multiplayer::Parameters& parameters = {},
               const Request& request = {}) const {
        const WebAnswer answer = Try(endpoint, parameters, request);
        if (answer.Status != 200) throw Refused(endpoint.Name, answer);
        return Multiplayer::EndpointText<Answer>::Read(answer.Body);
    }
    // Returns the status and the reason, such as "400 already_in_use". Use it for requests that may be refused.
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
    int TimesSent = 1;  // if above 1, each request is repeated, as if earlier answers were lost
};

// A server without TLS, unless the settings ask for it. It uses SQLite in its own folder or, with
// GUSHMERE_STORE=postgresql, a new PostgreSQL database. It stops when the object is destroyed.
class TestServer {
public:
    explicit TestServer(const std::function<void(Server::Settings&)>& choose = {});
    // Starts a server with existing files. The function `layOut` creates them; its arguments are the server's folder
    // and the address of the database.
    TestServer(const std::function<void(Server::Settings&)>& choose,
               const std::function<void(const std::string& folder, const std::string& database)>& layOut);
    // Starts another process with the same database and another address.
    explicit TestServer(const TestServer& sibling);
    ~TestServer();

    Player Join(const std::string& name);  // logs in with a new account
    Player LogIn(const std::string& publisherID, const std::string& secret);
    Player LogInWithKey(const std::string& seed) const;  // logs in with a key, as the game does
    void Pass(std::chrono::seconds time);                // advances this server's clock while it is running
    void Sleep(std::chrono::seconds time);  // advances the clock as if the server or the machine had been off
    void RunBackgroundTasks();              // runs all background tasks that are due
    void MoveTo(int port);                  // moves the server to another port; 0 makes it unavailable
    Server::Database OpenStore() const { return Server::Database(Game->Options.Database); }

    std::string Address;
    std::unique_ptr<Server::GameServer> Game;
    std::vector<std::string> Journal;  // messages for the host; don't read them while players send requests

private:
    std::mutex journalMutex;
    void Start(Server::Options options);

    std::shared_ptr<std::atomic<int64_t>> ticks;
    std::string folder;
    std::unique_ptr<Server::WebServer> web;
};

// Returns the login message that a game would send if it were connected to this site.
Models::KeyLogin SignLogin(const std::string& seed, const std::string& site, const std::string& question);

// Plays the level of a match, as described by the server's message. Returns the message that clients send afterwards.
Models::SubmitSingleLevelModel PlayMatch(const TestServer& server, const Models::SingleGameLevelInfo& level,
                                         std::string_view style = "sound");

}  // namespace Gushmere::Testing
