#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "server/GameServer.hpp"

namespace Gushmere::Server {

// Threads that answer requests, each with a database of its own. Levels that must be played again have threads apart,
// so that nobody who only asks how things stand waits for them; another one does the chores.
class Workers {
public:
    explicit Workers(GameServer& server);
    ~Workers() { Stop(); }
    void Stop();  // finishes what has begun; later requests are told that they come too late

    // The answer comes on another thread.
    void Answer(Request request, std::function<void(Response)> done);

private:
    struct Job {
        Gushmere::Server::Request Request;
        std::function<void(Response)> Done;
    };
    struct Queue {
        std::condition_variable Wakes;
        std::deque<Job> Jobs;
    };
    void Work(Queue& queue, int niceness);
    void DoChores();

    GameServer& server;
    std::mutex mutex;
    bool ends = false;
    Queue quick, levels;
    std::condition_variable choresWake;
    bool hasNews = false;  // somebody has decided something: machines may have to answer
    std::vector<std::thread> threads;
};

}  // namespace Gushmere::Server
