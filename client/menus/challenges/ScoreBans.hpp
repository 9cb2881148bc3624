#pragma once
#include <functional>

#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"
#include "engine/ui/Button.hpp"

// What administrators do about cheats. The server looks whether they may.
namespace Gushmere::Client {

// Takes one score from the board, or its player with all of his, and then does this.
void ShowReplayBanDialog(Engine::PromiseOwner owner, int rank, const Multiplayer::Models::PlayerScore& score,
                         std::function<void()> onBanned);

// Any recording by its score's number: to be watched, or as a text in the player's folder, a command a line.
class AdminReplayButton : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, saves))
    void Created() override;

private:
    void OnPress();
    void Load(int score);
    void Save(int score);
};

}  // namespace Gushmere::Client
