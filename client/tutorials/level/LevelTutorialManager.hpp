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

    // Since somebody last spoke. Of the level's seconds: they stand while he is taught, and fly if he lets them.
    double GetSecondsOfSilence() const;

    void Start() override;
    void Update() override;

private:
    bool Teaches() const;
    void Prepare();
    int lastWords = -1;  // at which tick
};

class SkipTutorialButton : public GushmereButton {
    void OnClick() override { LevelTutorialManager::Of(GetScene()).SkipTutorials(); }
};

}  // namespace Gushmere::Client
