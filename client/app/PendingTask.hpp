#pragma once
#include <optional>
#include <utility>

namespace Gushmere::Client {

// A task that one scene leaves for the next. Taking it also removes it, so that it can't be done twice.
//
//   if (const auto year = arrival.Recap.Take()) Tell(*year);
template <class T>
class PendingTask {
public:
    PendingTask() = default;
    PendingTask(T what) : what(std::move(what)) {}
    PendingTask(std::optional<T> what) : what(std::move(what)) {}
    PendingTask(PendingTask&& other) noexcept : what(other.Take()) {}
    PendingTask& operator=(PendingTask&& other) noexcept {
        what = other.Take();
        return *this;
    }

    explicit operator bool() const { return what.has_value(); }  // returns whether a task is waiting
    std::optional<T> Take() { return std::exchange(what, std::nullopt); }
    // Removes and returns the waiting task if `isMine` accepts it. Use this if several scenes could handle the task.
    template <class Test>
    std::optional<T> TakeIf(Test isMine) {
        return what && isMine(std::as_const(*what)) ? Take() : std::nullopt;
    }

private:
    std::optional<T> what;
};

}  // namespace Gushmere::Client
