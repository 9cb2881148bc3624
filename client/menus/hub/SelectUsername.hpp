#pragma once
#include <functional>

#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// Asks for a user name if the player has none, or only a number, and then calls `next`. If the player closes the
// window, `next` isn't called.
void SelectMultiplayerUsername(Engine::PromiseOwner owner, std::function<void()> next);

// Checks all conditions for online games after the login: the server's version, the player's name and possible
// penalties. Calls `next` if they are met.
void CheckOnlineAccess(Engine::PromiseOwner owner, std::function<void()> next);

}  // namespace Gushmere::Client
