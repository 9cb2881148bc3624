#pragma once
#include <exception>
#include <string_view>

namespace Engine {

void LogFailure(std::string_view what, std::exception_ptr failure) noexcept;

// Runs one callback of the frame: an exception is logged and the others go on.
template <class F>
void Guarded(std::string_view what, F&& call) noexcept {
    try {
        call();
    } catch (...) {
        LogFailure(what, std::current_exception());
    }
}

}  // namespace Engine
