#pragma once
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/Handle.hpp"
#include "engine/async/Promise.hpp"

// Routines are functions that run over several frames:
//
//   Routine AuctionScroll::Slide(float target) {          // arguments by value
//       while (height < target) {
//           co_await NextFrame{};
//           height += speed * GetClock().RealDelta;
//       }
//       co_await Seconds{0.5f};
//       Routine glow = Glow();
//       co_await glow;                                    // waits for another routine
//       Promise<int> answer = server.AskPrice();
//       int price = co_await answer;                      // waits for a promise, throws its failure
//   }
//   RoutineHandle sliding = StartRoutine(Slide(100));     // in a component; runs up to the first wait at once
//   sliding.Stop();
//
// A routine ends when its component is destroyed, when its node is hidden, or by Stop(). Write routines as member
// functions, since the captures of a lambda are destroyed at the first wait.
namespace Engine {

class Component;
struct SceneClock;

struct NextFrame {};   // waits until the next frame; routines run after all updates
struct EndOfFrame {};  // waits until this frame is drawn
struct Seconds {
    float Time;
};  // `co_await Seconds{2}` waits two seconds by the scene's clock
struct RealSeconds {
    float Time;
};  // `co_await RealSeconds{2}` waits two real seconds, even in a paused scene
// Waits until the function returns true. The function is called at once and then in each frame, and may capture `this`,
// numbers and references (`[&]`).
template <class F>
struct Until {
    static_assert(std::is_trivially_copyable_v<F>, "capture by reference: see above");
    explicit Until(F test) : Test(test) {}
    F Test;
};

namespace Detail {

enum class WaitKind { Frame, EndOfFrame, Seconds, RealSeconds, Test };
struct RoutineWait {
    WaitKind Kind = WaitKind::Frame;
    double Left = 0;
    std::function<bool()> Test;
    uint64_t Frame = 0;  // the frame in which the wait began; the wait can't end in the same one
};

struct RoutineRun {
    std::coroutine_handle<> Root, Leaf;
    RoutineWait Wait;
    Base::Handle<const Component> Owner;
    bool Running = false, Stopped = false, Done = false;
    std::exception_ptr Failure;

    void Resume(uint64_t frame);
    void Stop();
    ~RoutineRun() {
        if (Root) Root.destroy();
    }
};

}  // namespace Detail

class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Coroutine = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : coroutine(std::exchange(other.coroutine, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (coroutine) coroutine.destroy();
    }
    Coroutine Release() { return std::exchange(coroutine, nullptr); }

private:
    explicit Routine(Coroutine coroutine) : coroutine(coroutine) {}
    Coroutine coroutine;
};

struct Routine::promise_type {
    Detail::RoutineRun* Run = nullptr;
    Coroutine Caller;  // the routine that waits for this one to end
    std::exception_ptr Failure;

    struct Pause {
        bool Ready = false;
        bool await_ready() const noexcept { return Ready; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const noexcept {}
    };
    struct Return {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Coroutine ended) const noexcept;
        void await_resume() const noexcept {}
    };
    struct Call {
        Coroutine Inner;
        Call(Coroutine inner) : Inner(inner) {}
        Call(const Call&) = delete;
        ~Call() { Inner.destroy(); }
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Coroutine caller) const noexcept;
        void await_resume() const {
            if (Inner.promise().Failure) std::rethrow_exception(Inner.promise().Failure);
        }
    };
    template <class T>
    struct Await {
        Promise<T> Awaited;
        bool await_ready() const noexcept { return Awaited.IsSettled(); }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        T await_resume() const { return Awaited.Take(); }
    };

    Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    Return final_suspend() const noexcept { return {}; }
    void return_void() const noexcept {}
    void unhandled_exception() noexcept { Failure = std::current_exception(); }

    Pause await_transform(NextFrame) { return Wait({Detail::WaitKind::Frame, 0, {}, 0}); }
    Pause await_transform(EndOfFrame) { return Wait({Detail::WaitKind::EndOfFrame, 0, {}, 0}); }
    Pause await_transform(Seconds time) { return Wait({Detail::WaitKind::Seconds, time.Time, {}, 0}); }
    Pause await_transform(RealSeconds time) { return Wait({Detail::WaitKind::RealSeconds, time.Time, {}, 0}); }
    template <class F>
    Pause await_transform(const Until<F>& until) {
        if (until.Test()) return {true};
        return Wait({Detail::WaitKind::Test, 0, until.Test, 0});
    }
    Call await_transform(Routine& inner) { return Call(inner.Release()); }
    // Refuses temporary objects in co_await, because g++ 12 destroys them twice by mistake.
    template <class T>
    requires((!std::is_lvalue_reference_v<T> && requires(T & named) { named.Release(); }) ||
             requires(T & named) { named.IsSettled(); }) Pause await_transform(T&&) {
        static_assert(!sizeof(T*), "name it first: `auto answer = Ask(); co_await answer;`");
        return {};
    }
    template <class T>
    Await<T> await_transform(Promise<T>& promise) {
        promise.Watch();
        if (!promise.IsSettled()) Wait({Detail::WaitKind::Test, 0, [promise] { return promise.IsSettled(); }, 0});
        return Await<T>{promise};
    }

private:
    Pause Wait(Detail::RoutineWait wait) {
        Run->Wait = std::move(wait);
        return {};
    }
};

// Refers to a started routine. The handle may exist longer than the routine.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<Detail::RoutineRun> run) : run(std::move(run)) {}
    bool IsRunning() const {
        const auto alive = run.lock();
        return alive && !alive->Stopped && !alive->Done;
    }
    void Stop() {
        if (const auto alive = run.lock()) alive->Stop();
    }

private:
    std::weak_ptr<Detail::RoutineRun> run;
};

// Runs the routines of one scene. Components start routines with Component::StartRoutine.
class Routines {
public:
    RoutineHandle Start(const Component& owner, Routine routine);
    void StopAllOf(const Component& owner);

    void StepFrame(const SceneClock& clock);
    void StepEndOfFrame() {
        Step(Detail::WaitKind::EndOfFrame);
        ++frame;
    }
    size_t Count() const { return runs.size(); }

private:
    void Step(Detail::WaitKind kind);
    void Sweep();
    std::vector<std::shared_ptr<Detail::RoutineRun>> runs;
    uint64_t frame = 1;
};

}  // namespace Engine
