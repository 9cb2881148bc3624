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

template <class T>
Engine::Promise<> BadRequestPopup(const Engine::Promise<T>& promise) {
    return promise.Catch(Engine::NoOwner, [](const std::exception& e) { DisplayPopupOnRequestException(e, false); });
}
template <class T>
Engine::Promise<> BadRequestPopupDebug(const Engine::Promise<T>& promise) {
    return promise.Catch(Engine::NoOwner, [](const std::exception& e) { DisplayPopupOnRequestException(e, true); });
}
template <class T>
Engine::Promise<> OnNotFound(const Engine::Promise<T>& promise, Engine::PromiseOwner owner,
                             std::function<void()> action) {
    return promise.Catch(std::move(owner), ContinueOnNotFound(std::move(action)));
}

}  // namespace Gushmere::Client
