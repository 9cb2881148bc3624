#pragma once
#include <exception>
#include <string_view>

namespace Engine {

void LogFailure(std::string_view what, std::exception_ptr failure) noexcept;

// Runs a callback and logs any exception instead of passing it on, so that the rest of the frame still runs.
template <class F>
void CallGuarded(std::string_view what, F&& call) noexcept {
    try {
        call();
    } catch (...) {
        LogFailure(what, std::current_exception());
    }
}

}  // namespace Engine
