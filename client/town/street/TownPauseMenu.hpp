#pragma once
#include <memory>

#include "client/app/TimeManager.hpp"
#include "client/foundation/widgets/MultiplayerLeaveMenu.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Stops the town, and leads out of it. Who leaves an online campaign hears first what the others wait for; he can also
// give it up for good.
class TownPauseMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, window), (Engine::Child<Engine::Button>, resume),
                     (Engine::Child<Engine::Button>, saveAndQuit),
                     (Engine::Child<Engine::Button>, closeGame),  // where only that keeps his seat
                     (Engine::Child<Engine::Button>, leaveGame),  // online
                     (Engine::Child<Engine::Button>, close), (Engine::Handle<Engine::Node>, mpLeavePanel),
                     (Engine::Handle<MultiplayerLeaveMenu>, mpLeaveMenu))

    void Created() override;
    void Enabled() override;
    void Disabled() override { pause = frozen = {}; }
    void Resume() { GetNode().SetActive(false); }
    void ReturnToMenu();
    // Forced: another game calls him, so only the loss of his seat is worth a question.
    void BackToMenu(bool forced);
    void LeaveGame();  // for good, once he has said so

private:
    void Warn(const std::string& text);
    TimeManager::Pause pause;
    std::shared_ptr<const void> frozen;  // smoke and clouds behind the menu would keep the machine busy
    bool kicks = false;
};

}  // namespace Gushmere::Client
