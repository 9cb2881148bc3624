#pragma once
#include "client/hud/GushmereButton.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows the goal of deep mode on the toolbar and opens the research report. When the player can't continue, the report
// opens by itself.
class DepthReached : public GushmereButton {
public:
    GUSHMERE_DERIVED_MEMBERS(GushmereButton, (Engine::Child<Engine::Label>, depthText),
                             (Engine::Child<Engine::Node>, tip))

    static DepthReached* Of(Engine::Scene& scene) { return scene.Find<DepthReached>("hud/research"); }
    bool triggeredDeepModeEnd = false;  // true when the player can't do anything except end the level
    bool IsConcluded = false;           // the level ends with its next tick
    static bool HasRunEnded(const Level& level);

    void Start() override;
    void Update() override;
    void OnClick() override;

private:
    void WarnOfLastPipe();
    bool isGoalPassed = false;
};

// The research report: the target depth, its reward, the value of the gems, and the button to conclude the level.
class DepthMenu : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, dialogText), (Engine::Child<Engine::Label>, depthReachedText),
                     (Engine::Child<Engine::Label>, gemsText), (Engine::Child<Engine::Label>, gemsExplanationText),
                     (Engine::Child<Engine::Label>, totalText), (Engine::Child<Engine::Node>, reward),
                     (Engine::Child<Engine::Label>, rewardCaption), (Engine::Child<Engine::Label>, rewardText),
                     (Engine::Child<Engine::Button>, exitButton), (Engine::Child<Engine::Button>, concludeButton))

    // For other editions: whether a lesson comments on the level's end itself. The report then invites the player to
    // conclude the level, but can still be closed. Reset when the report closes.
    bool SoftTriggeredEnd = false;

    void Created() override;
    void Enabled() override;
    void Disabled() override { SoftTriggeredEnd = false; }

private:
    bool IsOver() const;
    // Whether the target depth hasn't been reached yet.
    bool HasMissedGoal() const { return !IsDepthTargetReached(GetLevel().Data(), GetLevel().Config()); }
    void ShowReward();
    void AskToConclude();
    void ConcludeResearch();
};

}  // namespace Gushmere::Client
