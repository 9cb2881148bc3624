/*
 * Distributes requests among threads so that no player or network can keep the others waiting.
 * Answer puts a request into one of four queues, sorted by network and player; a thread in Work
 * takes the one whose network and player have recently used the least time, handles it without the
 * lock, and records the time through RecordTime. A separate thread runs background tasks and is
 * woken early after a player's change. One mutex guards the queues and both flags. Stop lets the
 * threads finish all waiting requests before it joins them.
 */
#include "server/Workers.hpp"

#include <algorithm>
#include <chrono>

#include "base/Log.hpp"

namespace Gushmere::Server {
namespace {

constexpr std::chrono::milliseconds ShortestBreak{100}, LongestBreak{1000};  // the pauses between background tasks
constexpr std::chrono::seconds HalfLife{30};  // the time in which a user's recorded time is halved
// Halving alone would hardly ever reach 0. One second falls below this limit after 10 halvings
// (1/1024) and is set to 0 at the next one.
constexpr double NegligibleSeconds = 0.001;
constexpr size_t MostKnown = 1000;  // the maximum number of networks to remember

}  // namespace

Workers::Workers(GameServer& server) : server(server) {
    const Settings& settings = server.Settings;
    // Limits how many threads one user can occupy, so that others always find a free one.
    const auto share = [&](int all, int part) { return settings.Alone ? all : std::max(1, all / part); };
    for (Queue* queue : {&reads, &changes}) {
        // With 8 workers, a player gets at most 2 threads and a network 4. With 2 workers, 2 / 4
        // would be 0 and block everybody, hence the minimum of 1.
        queue->MostForPlayer = share(settings.Workers, 4);
        queue->MostForNetwork = share(settings.Workers, 2);
        for (int i = 0; i < settings.Workers; ++i) threads.emplace_back([this, queue] { Work(*queue); });
    }
    const int chosen = server.Settings.LevelWorkers;
    // hardware_concurrency returns 0 if the number of processors is unknown.
    const int levelWorkers = chosen > 0 ? chosen : static_cast<int>(std::max(1U, std::thread::hardware_concurrency()));
    constexpr int SaveWorkers = 2;  // the number of threads that store saves; a player may occupy only one of them
    for (int i = 0; i < SaveWorkers; ++i) threads.emplace_back([this] { Work(saves); });
    levels.MostForPlayer = std::max(1, settings.LevelsAtOnce);
    // The network's limit may not be lower than the player's: with 2 level workers, the share is
    // 1, but LevelsAtOnce = 2 raises it to 2.
    levels.MostForNetwork = std::max(levels.MostForPlayer, share(levelWorkers, 2));
    for (int i = 0; i < levelWorkers; ++i) threads.emplace_back([this] { Work(levels); });
    if (server.Settings.Chores) threads.emplace_back([this] { RunBackgroundTasks(); });
}

void Workers::Stop() {
    {
        // The flag is set under the lock, because a thread that has just checked it but isn't
        // asleep yet would otherwise miss the notification.
        const std::lock_guard lock(mutex);
        ends = true;
    }
    for (Queue* queue : {&reads, &changes, &levels, &saves}) queue->Wakes.notify_all();
    choresWake.notify_all();
    for (std::thread& thread : threads) thread.join();
    threads.clear();
}

void Workers::Answer(Request request, std::function<void(Response)> done) {
    const GameServer::Kind kind = server.Look(request);
    // The order decides: a request that plays a level goes to levels even if it changes data, and
    // IsLarge matters only for changes.
    Queue& queue = kind.PlaysLevel ? levels : !kind.Changes ? reads : kind.IsLarge ? saves : changes;
    auto place = std::make_unique<Limits::Taken>(server.Limits, Limits::Use::Requests, kind.ClientOwner);
    // The place moves into the job and is held while the request waits. If none is free, the
    // request is refused at once instead of being queued.
    const bool isFree = place->Take();
    {
        const std::lock_guard lock(mutex);
        if (!ends && isFree) {
            Turn& network = queue.Networks[kind.ClientOwner.Network];
            Turn& player = network.Players[kind.ClientOwner.Player];
            player.Jobs.push_back({std::move(request), std::move(done), std::move(place)});
            ++player.Waiting, ++network.Waiting, ++queue.Waiting;
            queue.Wakes.notify_one();
            return;
        }
    }
    // The lock is already released here, so the callback can't hold up the workers.
    done({503, ""});
}

// Among the entries with waiting requests and a free thread, finds the one with the least recorded
// time. If times are equal, the first one in the map wins.
Workers::Turn* Workers::FindNext(Turns& turns, int most, std::string& name) {
    Turn* next = nullptr;
    for (auto& [one, turn] : turns) {
        if (turn.Waiting == 0 || turn.Busy >= most || (next && turn.Spent >= next->Spent)) continue;
        next = &turn;
        name = one;
    }
    return next;
}

// Chooses the next request. Skips networks whose waiting players have all reached their limit.
std::optional<Workers::Chosen> Workers::FindNext(Queue& queue) {
    Chosen chosen;
    Turn* next = nullptr;
    for (auto& [name, network] : queue.Networks) {
        if (network.Waiting == 0 || network.Busy >= queue.MostForNetwork) continue;
        if (next && network.Spent >= next->Spent) continue;
        std::string player;
        // A network counts only if one of its players can be served. Otherwise a network with
        // little recorded time would block the queue although nothing of it can start.
        if (!FindNext(network.Players, queue.MostForPlayer, player)) continue;
        next = &network;
        chosen = {name, std::move(player)};
    }
    return next ? std::optional(std::move(chosen)) : std::nullopt;
}

// The caller must hold the mutex. The time includes the callback that sends the answer.
void Workers::RecordTime(Queue& queue, const Chosen& who, std::chrono::steady_clock::time_point since) {
    const auto now = std::chrono::steady_clock::now();
    const double seconds = std::chrono::duration<double>(now - since).count();
    Turn& network = queue.Networks[who.Network];
    for (Turn* turn : {&network, &network.Players[who.Player]}) {
        turn->Spent += seconds;
        --turn->Busy;
    }
    // Beyond the maximum, idle networks are dropped together with their recorded time. Those with
    // waiting or running requests must stay, since their counters are still needed.
    if (queue.Networks.size() > MostKnown) {
        std::erase_if(queue.Networks, [](const auto& one) { return one.second.Waiting == 0 && one.second.Busy == 0; });
    }
    // Times are halved only when a request ends, and only once per call, however long the queue
    // was idle.
    if (now - queue.LastHalved < HalfLife) return;
    queue.LastHalved = now;
    Forget(queue.Networks);
}

void Workers::Forget(Turns& turns) {
    for (auto& [name, turn] : turns) {
        // Players come first, so that a network is judged after its removable players are gone.
        Forget(turn.Players);
        turn.Spent = turn.Spent < NegligibleSeconds ? 0 : turn.Spent / 2;
    }
    std::erase_if(turns, [](const auto& one) { return one.second.CanBeRemoved(); });
}

void Workers::Work(Queue& queue) {
    std::unique_ptr<Database> db;
    std::unique_lock lock(mutex);
    while (true) {
        std::optional<Chosen> who;
        // The condition runs under the lock and stores its choice in who, so no other thread can
        // take the same request. When the server stops, a thread stays while requests wait, even
        // if limits block them for now.
        queue.Wakes.wait(lock, [&] { return (who = FindNext(queue)) || (ends && queue.Waiting == 0); });
        if (!who) return;
        Turn& network = queue.Networks[who->Network];
        Turn& player = network.Players[who->Player];
        // The job is moved out because other threads may change the queue as soon as the lock is
        // released.
        Job job = std::move(player.Jobs.front());
        player.Jobs.pop_front();
        --player.Waiting, --network.Waiting, --queue.Waiting;
        ++player.Busy, ++network.Busy;
        lock.unlock();
        // Frees the place taken in Answer, so that this limit counts waiting requests but not
        // running ones.
        job.Place.reset();
        const auto begun = std::chrono::steady_clock::now();
        // This answer is sent if opening the database or handling the request throws. The
        // connection is then discarded, and the thread's next request opens a new one.
        Response response{503, ""};
        try {
            if (!db) db = std::make_unique<Database>(server.Options.Database);
            response = server.Answer(*db, job.Request);
        } catch (const std::exception& error) {
            Base::Log("Server").Error("{}", error.what());
            db.reset();
        }
        // Must be determined before the response is moved away. Only successful requests other
        // than GET can give the background tasks new work.
        const bool isNews = response.Status == 200 && job.Request.Method != "GET";
        job.Done(std::move(response));
        lock.lock();
        RecordTime(queue, *who, begun);
        queue.Wakes.notify_all();  // the player's next request may now be processed
        if (!isNews || hasPlayerActed) continue;
        hasPlayerActed = true;
        choresWake.notify_all();
    }
}

void Workers::RunBackgroundTasks() {
    std::unique_ptr<Database> db;
    std::unique_lock lock(mutex);
    while (!ends) {
        lock.unlock();
        bool hasMore = false;
        try {
            if (!db) db = std::make_unique<Database>(server.Options.Database);
            hasMore = server.RunBackgroundTask(*db);
            // Done only when no task is left, so it doesn't delay a series of tasks.
            if (!hasMore) db->CheckpointLog();
        } catch (const std::exception& error) {
            Base::Log("Server").Error("{}", error.what());
            db.reset();
        }
        lock.lock();
        if (hasMore) continue;
        // The first pause ignores players' actions, so busy players can't make the tasks run
        // without a break. The second ends early if someone has acted, even during the task or the
        // first pause. Without any action, the two last 1.1 seconds together.
        choresWake.wait_for(lock, ShortestBreak, [this] { return ends; });
        choresWake.wait_for(lock, LongestBreak, [this] { return ends || hasPlayerActed; });
        hasPlayerActed = false;
    }
}

}  // namespace Gushmere::Server
