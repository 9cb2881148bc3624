#include "server/Workers.hpp"

#include <algorithm>
#include <chrono>

#include "base/Log.hpp"

namespace Gushmere::Server {
namespace {

constexpr size_t LongestQueue = 5000, MostWaitingForOne = 250;
constexpr std::chrono::milliseconds ShortestBreak{100}, LongestBreak{1000};  // between chores
constexpr std::chrono::seconds HalfLife{30};                                 // of time that somebody has taken
constexpr double ForgottenSeconds = 0.001;

}  // namespace

Workers::Workers(GameServer& server) : server(server) {
    const Settings& settings = server.Settings;
    quick.MostForOne = settings.Alone ? settings.Workers : std::max(1, settings.Workers / 4);
    levels.MostForOne = std::max(1, settings.LevelsAtOnce);
    levels.CountsTime = saves.CountsTime = true;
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
    const auto spent = [&](const std::string& name) {
        const auto known = queue.Spent.find(name);
        return known == queue.Spent.end() ? 0 : known->second;
    };
    auto next = queue.Turns.end();
    for (auto one = queue.Turns.begin(); one != queue.Turns.end(); ++one) {
        if (queue.Askers[*one].Busy >= queue.MostForOne) continue;
        if (next == queue.Turns.end() || spent(*one) < spent(*next)) next = one;
        if (!queue.CountsTime) break;
    }
    if (next == queue.Turns.end()) return std::nullopt;
    std::string name = *next;
    queue.Turns.erase(next);
    return name;
}

void Workers::NoteTime(Queue& queue, const std::string& sender, std::chrono::steady_clock::time_point since) {
    const auto now = std::chrono::steady_clock::now();
    queue.Spent[sender] += std::chrono::duration<double>(now - since).count();
    if (now - queue.Forgot < HalfLife) return;
    queue.Forgot = now;
    for (auto& [name, seconds] : queue.Spent) seconds /= 2;
    std::erase_if(queue.Spent, [](const auto& entry) { return entry.second < ForgottenSeconds; });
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
        const auto begun = std::chrono::steady_clock::now();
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
        if (queue.CountsTime) NoteTime(queue, *name, begun);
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
