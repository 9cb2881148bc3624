#pragma once
#include <exception>
#include <functional>
#include <utility>

#include "engine/async/Promise.hpp"

// What to do when a server refuses:
//
//   BadRequestPopup(server.Join(game)).Then(this, [this] { Refresh(); });
//   OnNotFound(server.AskProfile(id), this, [this] { ShowEmpty(); });
namespace Gushmere::Client {

// Tells the player why the server refused (status 400), if its answer is the key of a text. `debug` shows other answers
// as they are. Other statuses are only logged. What is no request's failure is thrown again.
void DisplayPopupOnRequestException(const std::exception& error, bool debug);

// Calls the action for a request that found nothing (status 404); throws again all other failures.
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
