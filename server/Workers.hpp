#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "server/GameServer.hpp"

namespace Gushmere::Server {

// Threads that answer requests, each with a database of its own. Levels that must be played again and whole saves have
// threads apart, so that nobody who only asks how things stand waits for them; another one does the chores. Those who
// ask take turns, however much each of them wants.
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
    struct Asker {
        std::deque<Job> Jobs;
        int Busy = 0;  // so many threads answer him
    };
    struct Queue {
        std::condition_variable Wakes;
        std::map<std::string, Asker> Askers;
        std::deque<std::string> Turns;  // those of them who have something waiting
        size_t Waiting = 0;             // jobs of them all
        int MostForOne = 1;             // threads
    };
    static std::optional<std::string> FindNext(Queue& queue);  // whose turn it is
    void Work(Queue& queue);
    void DoChores();

    GameServer& server;
    std::mutex mutex;
    bool ends = false;
    Queue quick, levels, saves;
    std::condition_variable choresWake;
    bool hasNews = false;  // somebody has decided something: machines may have to answer
    std::vector<std::thread> threads;
};

}  // namespace Gushmere::Server
