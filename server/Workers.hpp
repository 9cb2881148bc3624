#pragma once
#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "server/GameServer.hpp"

namespace Gushmere::Server {

// Threads that answer requests, each with its own database connection. Replayed levels, stored saves and other changes
// have separate threads, so requests that only read never wait for them, even if another program has locked the
// database. One more thread runs the background tasks. Users and networks take turns, so nobody can delay the others by
// sending many requests.
class Workers {
public:
    explicit Workers(GameServer& server);
    ~Workers() { Stop(); }
    void Stop();  // answers all requests that have arrived, and refuses new ones

    // Processes the request and calls `done` with the response on another thread.
    void Answer(Request request, std::function<void(Response)> done);

private:
    struct Job {
        Gushmere::Server::Request Request;
        std::function<void(Response)> Done;
        std::unique_ptr<Limits::Taken> Place;  // reserves part of the user's limits until the request is destroyed
    };
    // The waiting requests of one user or network. The next request is taken from whoever has occupied the threads for
    // the shortest time recently, so that accounts with long levels don't delay everybody else.
    struct Turn {
        int Busy = 0;      // how many threads are working for this user
        double Spent = 0;  // how many seconds its recent requests took; halved at regular intervals
        std::deque<Job> Jobs{};
        std::map<std::string, Turn> Players{};  // the players of a network; always empty for a single player
        size_t Waiting = 0;                     // the number of waiting requests
        bool CanBeRemoved() const { return Busy == 0 && Waiting == 0 && Spent == 0; }
    };
    using Turns = std::map<std::string, Turn>;
    struct Queue {
        std::condition_variable Wakes;
        Turns Networks;
        size_t Waiting = 0;
        int MostForPlayer = 1, MostForNetwork = 1;  // how many threads one player and one network may occupy
        std::chrono::steady_clock::time_point LastHalved;
    };
    struct Chosen {
        std::string Network, Player;
    };
    static Turn* FindNext(Turns& turns, int most, std::string& name);
    static std::optional<Chosen> FindNext(Queue& queue);
    static void RecordTime(Queue& queue, const Chosen& who, std::chrono::steady_clock::time_point since);
    static void Forget(Turns& turns);
    void Work(Queue& queue);
    void RunBackgroundTasks();

    GameServer& server;
    std::mutex mutex;
    bool ends = false;
    Queue reads, changes, levels, saves;
    std::condition_variable choresWake;
    bool hasPlayerActed = false;  // whether a player has acted, so that AIs may have to react
    std::vector<std::thread> threads;
};

}  // namespace Gushmere::Server
