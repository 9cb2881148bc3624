#include "server/Workers.hpp"

#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>

#include "base/Log.hpp"

namespace Gushmere::Server {
namespace {

constexpr size_t LongestQueue = 5000;
constexpr int LevelNiceness = 10;
constexpr std::chrono::milliseconds ShortestBreak{100}, LongestBreak{1000};  // between chores

}  // namespace

Workers::Workers(GameServer& server) : server(server) {
    for (int i = 0; i < server.Settings.Workers; ++i) threads.emplace_back([this] { Work(quick, 0); });
    const int chosen = server.Settings.LevelWorkers;
    const int levelWorkers = chosen > 0 ? chosen : static_cast<int>(std::max(1U, std::thread::hardware_concurrency()));
    for (int i = 0; i < levelWorkers; ++i) {
        threads.emplace_back([this] { Work(levels, LevelNiceness); });
    }
    if (server.Settings.Chores) threads.emplace_back([this] { DoChores(); });
}

void Workers::Stop() {
    {
        const std::lock_guard lock(mutex);
        ends = true;
    }
    for (Queue* queue : {&quick, &levels}) queue->Wakes.notify_all();
    choresWake.notify_all();
    for (std::thread& thread : threads) thread.join();
    threads.clear();
}

void Workers::Answer(Request request, std::function<void(Response)> done) {
    Queue& queue = GameServer::GetKind(request.Method, request.Target).PlaysLevel ? levels : quick;
    {
        const std::lock_guard lock(mutex);
        if (!ends && queue.Jobs.size() < LongestQueue) {
            queue.Jobs.push_back({std::move(request), std::move(done)});
            queue.Wakes.notify_one();
            return;
        }
    }
    done({503, ""});
}

void Workers::Work(Queue& queue, int niceness) {
    if (niceness > 0) setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), niceness);  // Linux: of this thread
    std::unique_ptr<Database> db;
    std::unique_lock lock(mutex);
    while (true) {
        queue.Wakes.wait(lock, [&] { return ends || !queue.Jobs.empty(); });
        if (queue.Jobs.empty()) return;
        const Job job = std::move(queue.Jobs.front());
        queue.Jobs.pop_front();
        lock.unlock();
        Response response{503, ""};
        try {
            if (!db) db = std::make_unique<Database>(server.Options.Database);
            response = server.Answer(*db, job.Request);
        } catch (const std::exception& error) {
            Base::Log("Server").Error("{}", error.what());
            db.reset();
        }
        const bool isNews = response.Status == 200 && job.Request.Method != "GET";
        job.Done(std::move(response));
        lock.lock();
        if (!isNews || hasNews) continue;
        hasNews = true;
        choresWake.notify_all();
    }
}

void Workers::DoChores() {
    setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), LevelNiceness);
    std::unique_ptr<Database> db;
    std::unique_lock lock(mutex);
    while (!ends) {
        lock.unlock();
        bool hasMore = false;
        try {
            if (!db) db = std::make_unique<Database>(server.Options.Database);
            hasMore = server.DoChore(*db);
        } catch (const std::exception& error) {
            Base::Log("Server").Error("{}", error.what());
            db.reset();
        }
        lock.lock();
        if (hasMore) continue;
        choresWake.wait_for(lock, ShortestBreak, [this] { return ends; });
        choresWake.wait_for(lock, LongestBreak, [this] { return ends || hasNews; });
        hasNews = false;
    }
}

}  // namespace Gushmere::Server
