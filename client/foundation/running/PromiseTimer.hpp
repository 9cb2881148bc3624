#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Promises that are resolved after some real time, even if the game is paused or the scene changes. Within a component,
// a routine is simpler (engine/async/Routine.hpp).
//
//   PromiseTimer::Instance()->WaitFor(3).Then(this, [this] { AskAgain(); });
class PromiseTimer : public Singleton<PromiseTimer> {
public:
    struct TimeData {
        float elapsedTime = 0;  // seconds since the wait began
        float deltaTime = 0;    // seconds since the predicate was last called
        int elapsedUpdates = 0;
    };
    using Predicate = std::function<bool(const TimeData&)>;

    PromiseTimer();
    Engine::Promise<> WaitFor(float seconds);
    // Waits until the promise is settled in any way, but no longer than this.
    Engine::Promise<> WaitAtMost(float seconds, const Engine::Promise<>& promise);
    // Calls the predicate in each frame while the owner exists. If it throws, the promise is rejected with that
    // exception.
    Engine::Promise<> WaitUntil(Engine::PromiseOwner owner, Predicate predicate);
    Engine::Promise<> WaitWhile(Engine::PromiseOwner owner, Predicate predicate);
    // Rejects a waiting promise. Returns false if the promise isn't waiting.
    bool Cancel(const Engine::Promise<>& promise);

    struct Cancelled : std::runtime_error {
        Cancelled() : runtime_error("The wait was cancelled.") {}
    };

private:
    struct PredicateWait {
        Engine::PromiseOwner Owner;
        Predicate Test;
        Engine::Promise<> Pending;
        TimeData Time;
    };
    void Update(float seconds);
    std::vector<std::shared_ptr<PredicateWait>> waiting;
    Base::Subscription updating;
};

}  // namespace Gushmere::Client
