#pragma once
#include <exception>
#include <type_traits>

#include "engine/async/Promise.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Covers the current scene while the player has to wait:
//
//   LoadingOverlay::During([&] { return server.LogIn(); }).Then(this, [this] { Enter(); });
class LoadingOverlay {
public:
    static Engine::Node& Display(float timeoutSeconds = 0);  // 0: the overlay stays until the caller destroys it

    // Shows the overlay until the promise is settled, or until the time limit if there is one. If `start` throws, the
    // result is a rejected promise.
    template <class F>
    static std::invoke_result_t<F> During(F start, float timeoutSeconds = 0) {
        const Engine::Handle<Engine::Node> overlay = Display(timeoutSeconds);
        std::invoke_result_t<F> started;
        try {
            started = start();
        } catch (...) {
            started = std::invoke_result_t<F>::Rejected(std::current_exception());
        }
        return started.Finally(Engine::NoOwner, [overlay] {
            if (overlay) overlay->Destroy();
        });
    }
};

}  // namespace Gushmere::Client
