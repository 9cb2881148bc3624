#pragma once
#include <functional>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Promises that are kept after a while, in real time: the game may be paused or change its scene. Inside a component a
// routine is simpler (engine/async/Routine.hpp).
//
//   PromiseTimer::Instance()->WaitFor(3).Then(this, [this] { AskAgain(); });
class PromiseTimer : public Singleton<PromiseTimer> {
public:
    struct TimeData {
        float elapsedTime = 0;  // seconds since the wait began
        float deltaTime = 0;    // since the last look
        int elapsedUpdates = 0;
    };
    using Predicate = std::function<bool(const TimeData&)>;

    PromiseTimer();
    Engine::Promise<> WaitFor(float seconds);
    // Looked at once a frame, as long as the owner lives. If the test throws, the promise fails with that.
    Engine::Promise<> WaitUntil(Engine::PromiseOwner owner, Predicate predicate);
    Engine::Promise<> WaitWhile(Engine::PromiseOwner owner, Predicate predicate);
    // The promise fails; false if it isn't waiting.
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
    std::vector<PredicateWait> waiting;
    Base::Subscription updating;
};

}  // namespace Gushmere::Client
