#pragma once
#include <concepts>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <utility>
#include <variant>
#include <vector>

#include "base/Handle.hpp"

// Promises for the main thread. When one is settled, its continuations run synchronously in order of registration.
//
//   server.Fetch("/motd").Then(this, [this](const std::string& text) { label->Text = text; })
//                        .Catch(this, [](const std::exception& error) { ... });
//
// The first argument owns the continuation: once the owner is destroyed, the continuation is never called, and the rest
// of the chain is abandoned. Only Finally is still called in an abandoned chain, so it suits clean-up such as closing a
// waiting sign. Routines can wait for promises with co_await, see Routine.hpp.
namespace Engine {

template <class T = void>
class Promise;

// Returns a promise that succeeds when all promises have succeeded, and fails with the first failure.
Promise<> All(const std::vector<Promise<>>& promises);

struct NoOwnerTag {};
// Can be passed instead of an owner if a continuation only uses objects that exist until the program ends.
inline constexpr NoOwnerTag NoOwner;

class PromiseOwner {
public:
    PromiseOwner(const Base::Tracked* owner) : life(owner->Life()) {}
    PromiseOwner(const Base::Tracked& owner) : life(owner.Life()) {}
    PromiseOwner(NoOwnerTag) {}
    bool IsAlive() const { return !life || *life; }

private:
    std::shared_ptr<const bool> life;
};

// Sets a function for failures that no continuation handles. By default they are logged.
void SetUnhandledFailureHook(std::function<void(std::exception_ptr)> hook);

namespace Detail {

void ReportUnhandled(std::exception_ptr failure) noexcept;

template <class T>
using Stored = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

template <class T>
struct PromiseState {
    std::optional<Stored<T>> Value;
    std::exception_ptr Failure;
    std::vector<std::function<void(PromiseState&)>> Next;
    bool Watched = false;
    bool Abandoned = false;  // whether an earlier continuation wasn't called because its owner was destroyed

    bool IsSettled() const { return Value || Failure; }
    bool IsOver() const { return IsSettled() || Abandoned; }
    void Settle() {
        for (auto& next : std::exchange(Next, {})) next(*this);
    }
    ~PromiseState() {
        if (Failure && !Watched) ReportUnhandled(Failure);
    }
};

template <class R>
struct Unwrapped {
    using Type = R;
};
template <class R>
struct Unwrapped<Promise<R>> {
    using Type = R;
};

}  // namespace Detail

template <class T>
class Promise {
public:
    using Value = T;

    // Creates a pending promise. Copies refer to the same promise.
    Promise() : state(std::make_shared<Detail::PromiseState<T>>()) {}

    static Promise Resolved(Detail::Stored<T> value = {}) {
        Promise promise;
        promise.Settle(std::move(value));
        return promise;
    }
    template <class Failure>
    static Promise Rejected(Failure failure) {
        Promise promise;
        promise.Reject(std::move(failure));
        return promise;
    }

    void Resolve() requires std::is_void_v<T> { Settle({}); }
    template <class V>
    requires(!std::is_void_v<T> && std::convertible_to<V, Detail::Stored<T>>) void Resolve(V&& value) {
        Settle(std::forward<V>(value));
    }
    // Settles the promise with a failure: an exception or a std::exception_ptr.
    template <class Failure>
    void Reject(Failure failure) {
        ThrowIfSettled();
        if constexpr (std::is_same_v<Failure, std::exception_ptr>) {
            state->Failure = std::move(failure);
        } else {
            state->Failure = std::make_exception_ptr(std::move(failure));
        }
        const auto kept = state;
        kept->Settle();
    }

    bool IsSettled() const { return state->IsSettled(); }
    // Marks a failure as handled, for code that checks the promise itself instead of adding a continuation.
    void Watch() const { state->Watched = true; }

    // Calls `next` with the value. The returned promise gets the result of `next`, or its exception. If `next` returns
    // a promise, the returned promise waits for that one. A failure skips `next` and propagates.
    template <class F>
    auto Then(PromiseOwner owner, F next) const {
        using R = typename decltype(ResultOf(next))::type;
        Promise<typename Detail::Unwrapped<R>::Type> result;
        Follow([owner, next = std::move(next), result](Detail::PromiseState<T>& settled) mutable {
            if (settled.Abandoned || !owner.IsAlive()) return result.Abandon();
            if (settled.Failure) return result.Reject(settled.Failure);
            Continue<R>(result, [&]() -> R {
                if constexpr (std::is_void_v<T>) {
                    return next();
                } else {
                    return next(*settled.Value);
                }
            });
        });
        return result;
    }

    // Calls `handler` if the promise fails. The failure then counts as handled, unless `handler` throws again.
    template <class F>
    Promise<> Catch(PromiseOwner owner, F handler) const;

    // Calls `next` without arguments after success, after failure, and if an earlier continuation wasn't called because
    // its owner was destroyed. A failure still propagates.
    template <class F>
    Promise Finally(PromiseOwner owner, F next) const {
        Promise result;
        Follow([owner, next = std::move(next), result](Detail::PromiseState<T>& settled) mutable {
            if (!owner.IsAlive()) return result.Abandon();
            try {
                next();
            } catch (...) {
                return result.Reject(std::current_exception());
            }
            if (settled.Abandoned) return result.Abandon();
            if (settled.Failure) return result.Reject(settled.Failure);
            result.Settle(*settled.Value);
        });
        return result;
    }

    // Returns the value of a settled promise, or throws its failure. Used by `co_await promise`.
    T Take() const {
        state->Watched = true;
        if (state->Failure) std::rethrow_exception(state->Failure);
        if (!state->Value) throw std::logic_error("the promise is still pending");
        if constexpr (!std::is_void_v<T>) return *state->Value;
    }

    friend bool operator==(const Promise& a, const Promise& b) { return a.state == b.state; }
    friend Promise<> All(const std::vector<Promise<>>& promises);

private:
    template <class>
    friend class Promise;

    template <class F>
    static auto ResultOf(const F&) {
        if constexpr (std::is_void_v<T>) {
            return std::type_identity<std::invoke_result_t<F&>>{};
        } else {
            return std::type_identity<std::invoke_result_t<F&, const T&>>{};
        }
    }

    void ThrowIfSettled() const {
        if (state->IsOver()) throw std::logic_error("a promise was settled twice");
    }
    void Settle(Detail::Stored<T> value) {
        ThrowIfSettled();
        state->Value = std::move(value);
        const auto kept = state;
        kept->Settle();
    }
    void Abandon() {
        state->Abandoned = true;
        const auto kept = state;
        kept->Settle();
    }
    void Follow(std::function<void(Detail::PromiseState<T>&)> next) const {
        state->Watched = true;
        if (state->IsOver()) {
            next(*state);
        } else {
            state->Next.push_back(std::move(next));
        }
    }

    // Calls `call` and settles `result` with the value that it returns or the exception that it throws. Exceptions from
    // continuations of `result` aren't caught here.
    template <class R, class P, class Call>
    static void Continue(P& result, Call call) {
        using U = typename P::Value;
        std::optional<Detail::Stored<R>> value;
        try {
            if constexpr (std::is_void_v<R>) {
                call();
                value.emplace();
            } else {
                value.emplace(call());
            }
        } catch (...) {
            return result.Reject(std::current_exception());
        }
        if constexpr (std::is_same_v<R, Promise<U>>) {
            value->Follow([result](Detail::PromiseState<U>& inner) mutable {
                if (inner.Abandoned) return result.Abandon();
                if (inner.Failure) return result.Reject(inner.Failure);
                result.Settle(*inner.Value);
            });
        } else {
            result.Settle(std::move(*value));
        }
    }

    std::shared_ptr<Detail::PromiseState<T>> state;
};

template <class T>
template <class F>
Promise<> Promise<T>::Catch(PromiseOwner owner, F handler) const {
    Promise<> result;
    Follow([owner, handler = std::move(handler), result](Detail::PromiseState<T>& settled) mutable {
        if (settled.Abandoned || !owner.IsAlive()) return result.Abandon();
        if (!settled.Failure) return result.Resolve();
        Continue<void>(result, [&] {
            try {
                std::rethrow_exception(settled.Failure);
            } catch (const std::exception& error) {
                handler(error);
            }
        });
    });
    return result;
}

template <class T>
Promise<std::vector<T>> All(const std::vector<Promise<T>>& promises) {
    std::vector<Promise<>> settled;
    for (const auto& promise : promises) settled.push_back(promise.Then(NoOwner, [](const T&) {}));
    return All(settled).Then(NoOwner, [promises] {
        std::vector<T> values;
        for (const auto& promise : promises) values.push_back(promise.Take());
        return values;
    });
}

}  // namespace Engine
