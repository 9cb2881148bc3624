#include "client/foundation/running/PromiseTimer.hpp"

#include <algorithm>

namespace Gushmere::Client {

PromiseTimer::PromiseTimer()
    : updating(GetRunningApp().FrameBegan.Subscribe([this](Engine::App&, float seconds) { Update(seconds); })) {}

Engine::Promise<> PromiseTimer::WaitFor(float seconds) {
    return WaitUntil(Engine::NoOwner, [seconds](const TimeData& time) { return time.elapsedTime >= seconds; });
}

Engine::Promise<> PromiseTimer::WaitAtMost(float seconds, const Engine::Promise<>& promise) {
    return WaitUntil(Engine::NoOwner, [seconds, promise](const TimeData& time) {
        return promise.IsSettled() || time.elapsedTime >= seconds;
    });
}

Engine::Promise<> PromiseTimer::WaitUntil(Engine::PromiseOwner owner, Predicate predicate) {
    return waiting.emplace_back(PredicateWait{std::move(owner), std::move(predicate), {}, {}}).Pending;
}

Engine::Promise<> PromiseTimer::WaitWhile(Engine::PromiseOwner owner, Predicate predicate) {
    return WaitUntil(std::move(owner),
                     [predicate = std::move(predicate)](const TimeData& time) { return !predicate(time); });
}

bool PromiseTimer::Cancel(const Engine::Promise<>& promise) {
    const auto found =
        std::find_if(waiting.begin(), waiting.end(), [&](const auto& w) { return w.Pending == promise; });
    if (found == waiting.end()) return false;
    Engine::Promise<> cancelled = found->Pending;
    waiting.erase(found);
    cancelled.Reject(Cancelled());
    return true;
}

// Settles the promises of all waits that have ended. Their callbacks may start and cancel other waits, so the list is
// never changed while one of its entries is in use.
void PromiseTimer::Update(float seconds) {
    std::vector<Engine::Promise<>> looked;
    for (const PredicateWait& wait : waiting) looked.push_back(wait.Pending);
    for (Engine::Promise<>& pending : looked) {
        const auto find = [&] {
            return std::find_if(waiting.begin(), waiting.end(), [&](const auto& w) { return w.Pending == pending; });
        };
        const auto found = find();
        if (found == waiting.end()) continue;  // cancelled in the meantime
        PredicateWait wait = *found;
        wait.Time.elapsedTime += seconds;
        wait.Time.deltaTime = seconds;
        ++wait.Time.elapsedUpdates;
        bool isOver = !wait.Owner.IsAlive();
        std::exception_ptr failure;
        try {
            isOver = isOver || wait.Test(wait.Time);
        } catch (...) {
            failure = std::current_exception();
        }
        const auto now = find();
        if (now == waiting.end()) continue;
        if (!isOver && !failure) {
            now->Time = wait.Time;
            continue;
        }
        waiting.erase(now);
        if (!wait.Owner.IsAlive()) continue;
        if (failure) {
            pending.Reject(failure);
        } else {
            pending.Resolve();
        }
    }
}

}  // namespace Gushmere::Client
