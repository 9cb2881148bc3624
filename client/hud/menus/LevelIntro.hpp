#pragma once
#include "client/app/TimeManager.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Describes the land of a challenge or an online game, and keeps the level paused until the player begins.
class LevelIntro : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, TitleText), (Engine::Child<Engine::Label>, SubTitleText),
                     (Engine::Child<Engine::Button>, startButton), (Engine::Child<Engine::Button>, LeaveGameButton),
                     (Engine::Child<Engine::Button>, backButton), (Engine::Child<Engine::Button>, close),
                     (Engine::Child<Engine::Image>, AreaImage), (Engine::Child<Engine::Node>, contents))

    // The component "intro" in the interface's layout.
    static LevelIntro& Of(Engine::Scene& scene) { return RequireInScene<LevelIntro>(scene, "hud/intro"); }

    void ShowMpSingleGame();
    void ShowChallenge();
    void StartLevel();

    void Created() override;
    void Start() override;

private:
    void Show(const char* title, const char* subtitle, bool canLeave, bool showsAmounts);
    void LeaveGame();
    void GoBack();
    void SetupLevelContents(bool showsAmounts);
    void AddContent(const std::string& kind, const std::string& amount = {});
    TimeManager::Pause pause;
};

}  // namespace Gushmere::Client
