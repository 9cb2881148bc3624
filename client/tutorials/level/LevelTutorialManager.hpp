#pragma once
#include "client/hud/GushmereButton.hpp"

namespace Gushmere::Client {

// Chooses the lessons for a level, depending on the kind of campaign, its year, and what was taught before. Only
// single-player campaigns have lessons.
class LevelTutorialManager : public LevelComponent {
public:
    static LevelTutorialManager& Of(Engine::Scene& scene);  // the component "lesson" in the level's layout

    // Disables all lessons of this campaign and leaves the guided land.
    void SkipTutorials();

    // Returns the time since the last speech in seconds of the level, which stand still during lessons and pass faster
    // while fast-forwarding.
    double GetSecondsSinceSpeech() const;

    void Start() override;
    void Update() override;

private:
    bool Teaches() const;
    void Prepare();
    int lastWords = -1;  // the tick of the last speech
};

class SkipTutorialButton : public GushmereButton {
    void OnClick() override { LevelTutorialManager::Of(GetScene()).SkipTutorials(); }
};

}  // namespace Gushmere::Client
