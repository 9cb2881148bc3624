#include "engine/async/Routine.hpp"

#include "engine/app/Guard.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/Component.hpp"

namespace Engine {

using Detail::RoutineRun;
using Detail::WaitKind;

std::coroutine_handle<> Routine::promise_type::Return::await_suspend(Coroutine ended) const noexcept {
    promise_type& promise = ended.promise();
    if (promise.Caller) {
        promise.Run->Leaf = promise.Caller;
        return promise.Caller;
    }
    promise.Run->Done = true;
    promise.Run->Failure = promise.Failure;
    return std::noop_coroutine();
}

std::coroutine_handle<> Routine::promise_type::Call::await_suspend(Coroutine caller) const noexcept {
    promise_type& inner = Inner.promise();
    inner.Caller = caller;
    inner.Run = caller.promise().Run;
    inner.Run->Leaf = Inner;
    return Inner;
}

void RoutineRun::Resume(uint64_t frame) {
    if (Stopped || Done || Running) return;
    Running = true;
    Leaf.resume();
    Running = false;
    Wait.Frame = frame;
    if (Done && Failure) LogFailure("a routine", Failure);
    if (Stopped || Done) std::exchange(Root, nullptr).destroy();
}

void RoutineRun::Stop() {
    if (Stopped || Done) return;
    Stopped = true;
    // A routine that stops itself can't be destroyed here, since its own stack frame is still in use. It continues to
    // its next wait.
    if (!Running && Root) std::exchange(Root, nullptr).destroy();
}

RoutineHandle Routines::Start(const Component& owner, Routine routine) {
    auto run = std::make_shared<RoutineRun>();
    const Routine::Coroutine coroutine = routine.Release();
    coroutine.promise().Run = run.get();
    run->Root = run->Leaf = coroutine;
    run->Owner = owner;
    runs.push_back(run);
    run->Resume(frame);
    return RoutineHandle(run);
}

void Routines::StopAllOf(const Component& owner) {
    for (size_t i = 0; i < runs.size(); ++i) {
        const auto run = runs[i];
        if (run->Owner == &owner) run->Stop();
    }
}

void Routines::StepFrame(const SceneClock& clock) {
    const size_t count = runs.size();
    for (size_t i = 0; i < count; ++i) {
        const auto run = runs[i];
        Detail::RoutineWait& wait = run->Wait;
        if (run->Stopped || run->Done || wait.Frame == frame) continue;
        switch (wait.Kind) {
            case WaitKind::Frame:
                break;
            case WaitKind::Seconds:
                if ((wait.Left -= clock.Delta) > 0) continue;
                break;
            case WaitKind::RealSeconds:
                if ((wait.Left -= clock.RealDelta) > 0) continue;
                break;
            case WaitKind::Test: {
                bool over = false;
                bool failed = true;
                CallGuarded("a routine's test", [&] {
                    over = wait.Test();
                    failed = false;
                });
                if (failed) run->Stop();
                if (!over) continue;
                break;
            }
            default:
                continue;
        }
        run->Resume(frame);
    }
    Sweep();
}

void Routines::Step(WaitKind kind) {
    const size_t count = runs.size();
    for (size_t i = 0; i < count; ++i) {
        const auto run = runs[i];
        if (run->Wait.Kind == kind) run->Resume(frame);
    }
    Sweep();
}

void Routines::Sweep() {
    std::erase_if(runs, [](const auto& run) { return (run->Stopped || run->Done) && !run->Running; });
}

}  // namespace Engine
