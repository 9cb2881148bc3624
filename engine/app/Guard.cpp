#include "engine/app/Guard.hpp"

#include "base/Log.hpp"

namespace Engine {

void LogFailure(std::string_view what, std::exception_ptr failure) noexcept {
    constexpr Base::Log log("Engine");
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        log.Error("{} failed: {}", what, error.what());
    } catch (...) {
        log.Error("{} failed with an unknown exception", what);
    }
}

}  // namespace Engine
