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

// Threads that answer requests, each with a database of its own. Levels that must be played again, whole saves and what
// changes something have threads apart, so that a player who only asks how things stand never waits for them, even if
// another program has locked the database. One more thread does the chores. Those who ask take turns, however much each
// of them wants, and so do their networks.
class Workers {
public:
    explicit Workers(GameServer& server);
    ~Workers() { Stop(); }
    void Stop();  // finishes requests that have begun and refuses later ones

    // Calls `done` on another thread.
    void Answer(Request request, std::function<void(Response)> done);

private:
    struct Job {
        Gushmere::Server::Request Request;
        std::function<void(Response)> Done;
        std::unique_ptr<Limits::Taken> Place;  // occupied while the request is waiting
    };
    // The waiting requests of a user or a network. Those who have used the least processor time recently are next.
    // Otherwise, sixty accounts with long levels would make everybody else wait.
    struct Turn {
        int Busy = 0;      // how many threads are working for this user
        double Spent = 0;  // in seconds; halved at regular intervals
        std::deque<Job> Jobs{};
        std::map<std::string, Turn> Players{};  // only for networks
        size_t Waiting = 0;                     // the number of waiting requests
        bool CanBeRemoved() const { return Busy == 0 && Waiting == 0 && Spent == 0; }
    };
    using Turns = std::map<std::string, Turn>;
    struct Queue {
        std::condition_variable Wakes;
        Turns Networks;
        size_t Waiting = 0;
        int MostForPlayer = 1, MostForNetwork = 1;  // how many threads each may occupy
        std::chrono::steady_clock::time_point Forgot;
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
    bool hasNews = false;  // a player has made a decision to which AIs may have to react
    std::vector<std::thread> threads;
};

}  // namespace Gushmere::Server
