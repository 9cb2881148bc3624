#pragma once
#include <functional>

#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/async/Promise.hpp"

// Administrators' tools against cheating. The server checks whether the player is an administrator.
namespace Gushmere::Client {

// Offers to remove a score, or all scores of its player, and then calls `onBanned`.
void ShowReplayBanDialog(Engine::PromiseOwner owner, int rank, const Multiplayer::Models::PlayerScore& score,
                         std::function<void()> onBanned);

}  // namespace Gushmere::Client
