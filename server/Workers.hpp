#pragma once
#include <chrono>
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
        // For whom threads have worked lately, in seconds. Where it counts, whoever has had the least is next: else
        // sixty with long levels would make everybody wait for sixty of them.
        bool CountsTime = false;
        std::map<std::string, double> Spent;
        std::chrono::steady_clock::time_point Forgot;  // the half of it
    };
    static void NoteTime(Queue& queue, const std::string& sender, std::chrono::steady_clock::time_point since);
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
