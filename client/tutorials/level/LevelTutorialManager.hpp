#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// Chooses the lessons for a level, depending on the kind of campaign, its year, and what was taught before. Only
// single-player campaigns have lessons.
class LevelTutorialManager : public LevelComponent {
public:
    static LevelTutorialManager& Of(Engine::Scene& scene);  // returns the component of the node "lesson" in the level

    // Disables all lessons of this campaign and leaves the guided land.
    void SkipTutorials();

    // Returns how much time of the level has passed since the last speech, in seconds. This time stands still during
    // lessons and runs faster while fast-forwarding.
    double GetSecondsSinceSpeech() const;

    void Start() override;
    void Update() override;

private:
    bool Teaches() const;
    void Prepare();
    int lastWords = -1;  // the tick of the last speech
};

}  // namespace Gushmere::Client
