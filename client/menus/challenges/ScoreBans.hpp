#pragma once
#include <functional>

#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"
#include "engine/ui/Button.hpp"

// Administrators' tools against cheating. The server checks whether the player is an administrator.
namespace Gushmere::Client {

// Offers to remove a score, or all scores of its player, and then calls `onBanned`.
void ShowReplayBanDialog(Engine::PromiseOwner owner, int rank, const Multiplayer::Models::PlayerScore& score,
                         std::function<void()> onBanned);

// Opens the recording of any score by the score's number. It can be watched, or saved as a text file with one command
// per line.
class AdminReplayButton : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, saves))
    void Created() override { Listen(GetNode().Require<Engine::Button>().Clicked, &AdminReplayButton::OnPress); }

private:
    void OnPress();
    void Load(int score);
    void Save(int score, const Multiplayer::Models::GetChallengeReplay& replay) const;
};

}  // namespace Gushmere::Client
