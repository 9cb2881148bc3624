#pragma once
#include <memory>

#include "client/app/TimeManager.hpp"
#include "client/foundation/widgets/MultiplayerLeaveMenu.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// The pause menu in town. When the player leaves an online campaign, it first shows what the other players are waiting
// for. The player can also give up the game permanently.
class TownPauseMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, window), (Engine::Child<Engine::Button>, resume),
                     (Engine::Child<Engine::Button>, saveAndQuit),
                     // Quits the whole game. Only visible if returning to the menu would cost the player their seat.
                     (Engine::Child<Engine::Button>, closeGame),
                     (Engine::Child<Engine::Button>, leaveGame),  // only visible in online campaigns
                     (Engine::Child<Engine::Button>, close), (Engine::Handle<Engine::Node>, mpLeavePanel),
                     (Engine::Handle<MultiplayerLeaveMenu>, mpLeaveMenu))

    void Created() override;
    void Enabled() override;
    void Disabled() override { pause = frozen = {}; }
    void Resume() { GetNode().SetActive(false); }
    void ReturnToMenu();
    // Returns to the menu, after a warning if other players are waiting. If `forced` is true because another game was
    // opened, only warns players who would lose their seat (for other editions).
    void BackToMenu(bool forced);
    void LeaveGame();  // gives up the game permanently, after a confirmation

private:
    void Warn(const std::string& text);
    TimeManager::Pause pause;
    std::shared_ptr<const void> frozen;  // stops animations behind the menu to save energy
    bool kicks = false;
};

}  // namespace Gushmere::Client
