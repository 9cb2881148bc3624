#pragma once
#include "client/hud/GushmereButton.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Deep mode's goal in the HUD: opens the research report, and does so by itself when the run can't go on.
class DepthReached : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton, (Engine::Child<Engine::Label>, depthText),
                             (Engine::Child<Engine::Node>, tip))

    static DepthReached* Of(Engine::Scene& scene);
    bool triggeredDeepModeEnd = false;  // only the conclusion is left
    bool IsConcluded = false;           // the level ends with its next tick
    static bool IsRunOver(const Level& level);

    void Start() override;
    void Update() override;
    void OnClick() override;

private:
    void TellOfLastPipe();
    bool isGoalPassed = false;
};

// The research report: how deep the player is to go, what that and the gems are worth, and the way to conclude.
class DepthMenu : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, dialogText), (Engine::Child<Engine::Label>, depthReachedText),
                     (Engine::Child<Engine::Label>, gemsText), (Engine::Child<Engine::Label>, totalText),
                     (Engine::Child<Engine::Node>, reward), (Engine::Child<Engine::Label>, rewardCaption),
                     (Engine::Child<Engine::Label>, rewardText), (Engine::Child<Engine::Button>, exitButton),
                     (Engine::Child<Engine::Button>, concludeButton))

    // Set by who speaks the closing words himself: the report concludes, but can still be left. Ends with it.
    bool SoftTriggeredEnd = false;

    void Created() override;
    void Enabled() override;
    void Disabled() override { SoftTriggeredEnd = false; }

private:
    bool IsOver() const;
    bool HasMissedGoal() const;  // so far
    void ShowReward();
    void AskToConclude();
    void ConcludeResearch();
};

}  // namespace Gushmere::Client
