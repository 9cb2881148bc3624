#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/ground/OpeningSign.hpp"
#include "client/level/pipes/DashedCourse.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Particles.hpp"

namespace Gushmere::Client {

// Walks the surface with a rod, stops to feel for oil, and waves where it is. Goes once somebody has drilled there.
class DowserScript : public LevelView<Dowser> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Particles>, pulse),
                     (Engine::Child<Engine::Node>, balloon), (Engine::Child<Engine::Node>, found),  // over his head
                     (Engine::Child<Engine::Node>, upperSign),  // of the two signs of a find, the upper one
                     (Engine::Child<DashedCourse>, depth),      // of his find
                     (Engine::Child<OpeningSign>, opening), (float, overHead, 4.2f),
                     (float, belowBar, 15),  // where the balloon hangs, in world units below the upper edge
                     (float, dowserFadeTime, 5))

    void Update() override;

protected:
    void Bound() override;

private:
    void Play(const char* clip);
    void StepAside();
    void ShowBalloon();
    void ShowFind();
    void ShowDepth(const Well& oil);
    void ShowOpening(const Well& oil);
    Engine::Routine FadeAway();
    float nextJump = 0;
    bool leaves = false, isLedThere = false;
};

}  // namespace Gushmere::Client
