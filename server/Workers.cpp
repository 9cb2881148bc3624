#include "server/Workers.hpp"

#include <algorithm>
#include <chrono>

#include "base/Log.hpp"

namespace Gushmere::Server {
namespace {

constexpr size_t LongestQueue = 5000, MostWaitingForOne = 250;
constexpr std::chrono::milliseconds ShortestBreak{100}, LongestBreak{1000};  // between chores

}  // namespace

Workers::Workers(GameServer& server) : server(server) {
    const Settings& settings = server.Settings;
    quick.MostForOne = settings.Alone ? settings.Workers : std::max(1, settings.Workers / 4);
    levels.MostForOne = std::max(1, settings.LevelsAtOnce);
    for (int i = 0; i < server.Settings.Workers; ++i) threads.emplace_back([this] { Work(quick); });
    const int chosen = server.Settings.LevelWorkers;
    const int levelWorkers = chosen > 0 ? chosen : static_cast<int>(std::max(1U, std::thread::hardware_concurrency()));
    constexpr int SaveWorkers = 2;  // each of them writes for so long that one player must not have both
    for (int i = 0; i < SaveWorkers; ++i) threads.emplace_back([this] { Work(saves); });
    for (int i = 0; i < levelWorkers; ++i) threads.emplace_back([this] { Work(levels); });
    if (server.Settings.Chores) threads.emplace_back([this] { DoChores(); });
}

void Workers::Stop() {
    {
        const std::lock_guard lock(mutex);
        ends = true;
    }
    for (Queue* queue : {&quick, &levels, &saves}) queue->Wakes.notify_all();
    choresWake.notify_all();
    for (std::thread& thread : threads) thread.join();
    threads.clear();
}

void Workers::Answer(Request request, std::function<void(Response)> done) {
    const GameServer::Kind kind = server.Look(request);
    Queue& queue = kind.PlaysLevel ? levels : kind.IsLarge ? saves : quick;
    {
        const std::lock_guard lock(mutex);
        Asker& asker = queue.Askers[kind.Sender];
        if (!ends && queue.Waiting < LongestQueue && asker.Jobs.size() < MostWaitingForOne) {
            if (asker.Jobs.empty()) queue.Turns.push_back(kind.Sender);
            asker.Jobs.push_back({std::move(request), std::move(done)});
            ++queue.Waiting;
            queue.Wakes.notify_one();
            return;
        }
        if (asker.Jobs.empty() && asker.Busy == 0) queue.Askers.erase(kind.Sender);
    }
    done({503, ""});
}

std::optional<std::string> Workers::FindNext(Queue& queue) {
    const auto next = std::ranges::find_if(
        queue.Turns, [&](const std::string& name) { return queue.Askers[name].Busy < queue.MostForOne; });
    if (next == queue.Turns.end()) return std::nullopt;
    std::string name = *next;
    queue.Turns.erase(next);
    return name;
}

void Workers::Work(Queue& queue) {
    std::unique_ptr<Database> db;
    std::unique_lock lock(mutex);
    while (true) {
        std::optional<std::string> name;
        queue.Wakes.wait(lock, [&] { return (name = FindNext(queue)) || (ends && queue.Waiting == 0); });
        if (!name) return;
        Asker& asker = queue.Askers[*name];
        const Job job = std::move(asker.Jobs.front());
        asker.Jobs.pop_front();
        --queue.Waiting;
        ++asker.Busy;
        if (!asker.Jobs.empty()) queue.Turns.push_back(*name);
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
        if (--asker.Busy == 0 && asker.Jobs.empty()) queue.Askers.erase(*name);
        queue.Wakes.notify_all();  // his next one may have its turn now
        if (!isNews || hasNews) continue;
        hasNews = true;
        choresWake.notify_all();
    }
}

void Workers::DoChores() {
    std::unique_ptr<Database> db;
    std::unique_lock lock(mutex);
    while (!ends) {
        lock.unlock();
        bool hasMore = false;
        try {
            if (!db) db = std::make_unique<Database>(server.Options.Database);
            hasMore = server.DoChore(*db);
            if (!hasMore) db->Tidy();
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
