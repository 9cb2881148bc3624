#pragma once
#include "client/hud/GushmereButton.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Deep mode's goal in the HUD: opens the research report, and does so by itself when the run can't go on.
class DepthReached : public GushmereButton {
public:
#define DEPTH_REACHED_FIELDS(F) F(Engine::Child<Engine::Label>, depthText, {}) F(Engine::Child<Engine::Node>, tip, {})
    GUSHMERE_DERIVED_FIELDS(GushmereButton, DEPTH_REACHED_FIELDS)
#undef DEPTH_REACHED_FIELDS

    static DepthReached* Of(Engine::Scene& scene);
    bool triggeredDeepModeEnd = false;  // only the conclusion is left
    static bool IsRunOver(const Level& level);

    void Start() override;
    void Update() override;
    void OnClick() override;
};

// The research report: how deep the player is to go, what that and the gems are worth, and the way to conclude.
class DepthMenu : public LevelComponent {
public:
#define DEPTH_MENU_FIELDS(F)                              \
    F(Engine::Child<Engine::Label>, dialogText, {})       \
    F(Engine::Child<Engine::Label>, depthReachedText, {}) \
    F(Engine::Child<Engine::Label>, gemsText, {})         \
    F(Engine::Child<Engine::Label>, totalText, {})        \
    F(Engine::Child<Engine::Node>, reward, {})            \
    F(Engine::Child<Engine::Label>, rewardText, {})       \
    F(Engine::Child<Engine::Button>, exitButton, {})      \
    F(Engine::Child<Engine::Button>, concludeButton, {})
    GUSHMERE_FIELDS(DEPTH_MENU_FIELDS)
#undef DEPTH_MENU_FIELDS

    // Set by who speaks the closing words himself: the report concludes, but can still be left. Ends with it.
    bool SoftTriggeredEnd = false;

    void Created() override;
    void Enabled() override;
    void Disabled() override { SoftTriggeredEnd = false; }

private:
    void ShowReward();
    void ConcludeResearch();
};

}  // namespace Gushmere::Client
