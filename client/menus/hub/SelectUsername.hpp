#pragma once
#include <functional>

#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Others must know him by something: asks a player without a name, or with a mere number, for one. Then goes on; who
// closes the window doesn't.
void SelectMultiplayerUsername(Engine::PromiseOwner owner, std::function<void()> next);

// For who is logged in: all else that stands before online play. Goes on if the server plays this version and lets him.
void EnterOnlinePlay(Engine::PromiseOwner owner, std::function<void()> next);

}  // namespace Gushmere::Client
