#include "engine/app/Guard.hpp"

#include "base/Log.hpp"

namespace Engine {

void LogFailure(std::string_view what, std::exception_ptr failure) noexcept {
    static const auto log = Base::GetLog("Engine");
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        log->error("{} failed: {}", what, error.what());
    } catch (...) {
        log->error("{} failed with an unknown exception", what);
    }
}

}  // namespace Engine
