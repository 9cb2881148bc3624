#include "engine/async/Promise.hpp"

#include "base/Log.hpp"

namespace Engine {
namespace {

std::function<void(std::exception_ptr)>& Hook() {
    static std::function<void(std::exception_ptr)> hook;
    return hook;
}

}  // namespace

void SetUnhandledFailureHook(std::function<void(std::exception_ptr)> hook) { Hook() = std::move(hook); }

void Detail::ReportUnhandled(std::exception_ptr failure) noexcept {
    constexpr Base::Log log("Promise");
    try {
        if (Hook()) return Hook()(failure);
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        log.Error("Unhandled failure: {}", error.what());
    } catch (...) {
        log.Error("Unhandled failure of an unknown kind");
    }
}

Promise<> All(const std::vector<Promise<>>& promises) {
    if (promises.empty()) return Promise<>::Resolved();
    struct Count {
        size_t Left;
        Promise<> Result;
    };
    auto count = std::make_shared<Count>(Count{promises.size(), {}});
    for (const auto& promise : promises) {
        promise.Follow([count](Detail::PromiseState<void>& settled) {
            if (count->Result.state->IsOver()) return;
            if (settled.Abandoned) return count->Result.Abandon();
            if (settled.Failure) return count->Result.Reject(settled.Failure);
            if (--count->Left == 0) count->Result.Resolve();
        });
    }
    return count->Result;
}

}  // namespace Engine
