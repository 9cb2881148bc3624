#pragma once
#include <exception>
#include <type_traits>

#include "engine/async/Promise.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Covers the current scene while the player waits:
//
//   LoadingOverlay::During([&] { return server.LogIn(); }).Then(this, [this] { Enter(); });
class LoadingOverlay {
public:
    static Engine::Node& Display(float timeoutSeconds = 0);  // 0: until its caller destroys it

    // Until the promise is settled. A start that throws is a promise that failed: the cover goes in each case.
    template <class F>
    static std::invoke_result_t<F> During(F start) {
        const Engine::Handle<Engine::Node> overlay = Display();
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
