#pragma once
#include <exception>
#include <functional>
#include <utility>

#include "engine/async/Promise.hpp"

// Helpers for requests that a server may refuse:
//
//   BadRequestPopup(server.Join(game)).Then(this, [this] { Refresh(); });
//   OnNotFound(server.AskProfile(id), this, [this] { ShowEmpty(); });
namespace Gushmere::Client {

// Shows the reason why the server refused a request (status 400), if its answer is the key of a text. With `debug`,
// other answers are shown unchanged. Other statuses are only logged. Errors that don't come from a request are thrown
// again.
void DisplayPopupOnRequestException(const std::exception& error, bool debug);

// Returns a handler that calls the action if something wasn't found (status 404), and throws all other errors again.
std::function<void(const std::exception&)> ContinueOnNotFound(std::function<void()> action = {});

// Returns a promise with the value of `promise`. If that one fails, `handler` is called with the error and returns
// another promise in its place, or throws. The returned promise never settles if the owner is destroyed before, so a
// later Finally isn't called either.
template <class T, class F>
Engine::Promise<T> Recover(const Engine::Promise<T>& promise, const Engine::PromiseOwner& owner, F handler) {
    Engine::Promise<T> result;
    const auto succeed = [result](const auto&... value) mutable { result.Resolve(value...); };
    const auto fail = [result](const std::exception&) mutable { result.Reject(std::current_exception()); };
    promise.Then(owner, succeed).Catch(owner, [=](const std::exception& error) mutable {
        const auto other = Engine::Promise<>::Resolved().Then(owner, [&] { return handler(error); });
        other.Then(owner, succeed).Catch(owner, fail);
    });
    return result;
}

// Returns a function that wraps continuations, so that they are only called while `counter` has its present value. A
// component that counts its requests thereby ignores outdated answers:
//
//   const auto ifLatest = IfUnchanged(requests);
//   server.Ask(...).Then(this, ifLatest([this](const Models::FindUser& user) { Show(user); }));
inline auto IfUnchanged(const int& counter) {
    return [&counter, request = counter](auto act) {
        return [&counter, request, act](const auto&... given) mutable {
            if (counter == request) act(given...);
        };
    };
}

template <class T>
Engine::Promise<> BadRequestPopup(const Engine::Promise<T>& promise) {
    return promise.Catch(Engine::NoOwner, [](const std::exception& e) { DisplayPopupOnRequestException(e, false); });
}
template <class T>
Engine::Promise<> BadRequestPopupDebug(const Engine::Promise<T>& promise) {  // for other editions
    return promise.Catch(Engine::NoOwner, [](const std::exception& e) { DisplayPopupOnRequestException(e, true); });
}
template <class T>
Engine::Promise<> OnNotFound(const Engine::Promise<T>& promise, Engine::PromiseOwner owner,
                             std::function<void()> action) {
    return promise.Catch(std::move(owner), ContinueOnNotFound(std::move(action)));
}

}  // namespace Gushmere::Client
