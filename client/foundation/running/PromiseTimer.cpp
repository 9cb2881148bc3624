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
    PredicateWait wait{std::move(owner), std::move(predicate), {}, {}};
    return waiting.emplace_back(std::make_shared<PredicateWait>(std::move(wait)))->Pending;
}

Engine::Promise<> PromiseTimer::WaitWhile(Engine::PromiseOwner owner, Predicate predicate) {
    return WaitUntil(std::move(owner),
                     [predicate = std::move(predicate)](const TimeData& time) { return !predicate(time); });
}

bool PromiseTimer::Cancel(const Engine::Promise<>& promise) {
    const auto found = std::ranges::find(waiting, promise, &PredicateWait::Pending);
    if (found == waiting.end()) return false;
    const auto cancelled = *found;
    waiting.erase(found);
    cancelled->Pending.Reject(Cancelled());
    return true;
}

// Settles the promises of all waits that have ended. Goes through a copy of the list, because their callbacks may start
// and cancel other waits.
void PromiseTimer::Update(float seconds) {
    for (const auto& wait : std::vector(waiting)) {
        if (wait->Pending.IsSettled()) continue;  // cancelled in the meantime
        wait->Time = {wait->Time.elapsedTime + seconds, seconds, wait->Time.elapsedUpdates + 1};
        std::exception_ptr failure;
        try {
            if (wait->Owner.IsAlive() && !wait->Test(wait->Time)) continue;
        } catch (...) {
            failure = std::current_exception();
        }
        if (std::erase(waiting, wait) == 0 || !wait->Owner.IsAlive()) continue;
        failure ? wait->Pending.Reject(failure) : wait->Pending.Resolve();
    }
}

}  // namespace Gushmere::Client
