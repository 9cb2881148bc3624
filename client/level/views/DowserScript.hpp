#pragma once
#include "client/level/LevelView.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Particles.hpp"

namespace Gushmere::Client {

// Walks the surface with a rod, stops to feel for oil, and waves where it is. Goes once somebody has drilled there.
class DowserScript : public LevelView<Dowser> {
public:
#define DOWSER_SCRIPT_FIELDS(F)                                                               \
    F(Engine::Child<Engine::Figure>, figure, {})                                              \
    F(Engine::Child<Engine::Particles>, pulse, {})                                            \
    F(Engine::Child<Engine::Node>, balloon, {})                                               \
    F(Engine::Child<Engine::Node>, found, {}) /* over his head */                             \
    F(float, overHead, 4.2f)                                                                  \
    F(float, belowBar, 15) /* where the balloon hangs, in world units below the upper edge */ \
    F(float, dowserFadeTime, 5)
    GUSHMERE_FIELDS(DOWSER_SCRIPT_FIELDS)
#undef DOWSER_SCRIPT_FIELDS

    void Update() override;

protected:
    void Bound() override;

private:
    void Play(const char* clip);
    void ShowBalloon();
    void ShowFind();
    Engine::Routine FadeAway();
    float nextJump = 0;
    bool leaves = false;
};

}  // namespace Gushmere::Client
