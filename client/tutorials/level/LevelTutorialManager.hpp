#pragma once
#include "client/hud/GushmereButton.hpp"

namespace Gushmere::Client {

// Decides, as a level begins, what its player is taught: by the kind of campaign, its year, and what was taught before.
// Only people who play a campaign of their own are taught.
class LevelTutorialManager : public LevelComponent {
public:
    static LevelTutorialManager& Of(Engine::Scene& scene);  // the level's layout has one, "lesson"

    // None of this campaign's lessons comes any more; the guided land is left.
    void SkipTutorials();

    void Start() override;

private:
    bool Teaches() const;
    void Prepare();
};

class SkipTutorialButton : public GushmereButton {
    void OnClick() override { LevelTutorialManager::Of(GetScene()).SkipTutorials(); }
};

}  // namespace Gushmere::Client
