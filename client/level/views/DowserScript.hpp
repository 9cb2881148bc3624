#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/ground/OpeningSign.hpp"
#include "client/level/pipes/DashedCourse.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Particles.hpp"

namespace Gushmere::Client {

// A dowser, who walks along the surface, stops to search for oil, and waves at the best place. Leaves when somebody has
// drilled there.
class DowserScript : public LevelView<Dowser> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Particles>, pulse),
                     // balloon and found are signs above the dowser.
                     (Engine::Child<Engine::Node>, balloon), (Engine::Child<Engine::Node>, found),
                     // The two signs that mark a find. The lower one is for guided lands.
                     (Engine::Child<Engine::Node>, upperSign), (Engine::Child<Engine::Node>, lowerSign),
                     (Engine::Child<DashedCourse>, depth),  // shows the depth of the discovered oil
                     (Engine::Child<OpeningSign>, opening), (float, overHead, 4.2f),
                     (float, belowBar, 15),  // the balloon's distance from the upper edge, in world units
                     (float, dowserFadeTime, 5))

    void Update() override;

protected:
    void Bound() override;

private:
    void Play(const char* clip) { figure->GetPlayer().Play(clip, 1, 0.2f); }
    void StepAside();
    void ShowBalloon();
    void ShowFind();
    void ShowDepth(const Well& oil);
    void ShowOpening(const Well& oil);
    Engine::Routine FadeAway();
    static constexpr float JumpSeconds = 1.5f;
    float nextJump = -JumpSeconds;  // the seconds until the next jump; negative during a jump
    bool leaves = false, hasRigForOil = false;
};

}  // namespace Gushmere::Client
