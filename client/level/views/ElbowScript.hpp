#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/NoMoneyBar.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Where a joint takes a finger: of several, the nearest to it does.
class ElbowTouch : public Engine::Touchable {
public:
    bool Contains(Engine::Vec2 point) const override;
};

// A joint of pipes. The player drags a pipe from it, or holds it to shut or open its valve.
class ElbowScript : public LevelView<Elbow> {
public:
#define ELBOW_SCRIPT_FIELDS(F)                                                                                     \
    F(Engine::Child<Engine::Image>, background, {})                                                                \
    F(Engine::Child<Engine::Image>, core, {})                                                                      \
    F(Engine::Child<Engine::Image>, fill, {})                                                                      \
    F(Engine::Child<Engine::Image>, ring, {})                                                                      \
    F(Engine::Child<Engine::Image>, plus, {})                                                                      \
    F(Engine::Child<Engine::Image>, cross, {})                                                                     \
    F(Engine::Child<Engine::Image>, planned, {})                                                                   \
    F(Engine::Child<Engine::Particles>, finished, {})                                                              \
    F(Engine::Child<Engine::Node>, wheel, {})                                                                      \
    F(Engine::Child<Engine::Image>, wheelBack, {})                                                                 \
    F(Engine::Child<Engine::Image>, wheelFill, {})                                                                 \
    F(Engine::Child<Engine::Label>, wheelPrice, {})                                                                \
    F(Engine::Child<NoMoneyBar>, noMoneyBar, {})                                                                   \
    F(float, touchRadius, 3)    /* at rest; as large on the screen in a nearer view */                             \
    F(float, wheelOffset, 6.5f) /* over the finger */                                                              \
    F(float, pulsateAmplitude, 0.12f)                                                                              \
    F(float, pulsateSpeed, 10)                                                                                     \
    F(float, confirmationDelay, 0.25f) /* seconds before the wheel begins, so that taps and drags don't show it */ \
    F(float, confirmationTime, 0.8f)   /* then held until the valve turns */
    GUSHMERE_FIELDS(ELBOW_SCRIPT_FIELDS)
#undef ELBOW_SCRIPT_FIELDS

    void Update() override;
    void Disabled() override { CancelConstruction(); }
    void CancelConstruction();
    void ToggleElbow();

protected:
    void Bound() override;

private:
    void EnableRenderers();
    void Press();
    void Drag(const Engine::PointerEvent& event);
    void Release(const Engine::PointerEvent& event);
    void UpdatePlan();
    void PointAt(Engine::PixelPoint point);
    void UpdateColors();
    void UpdateWheel();
    void UpdateHeatEffect();
    bool CanTouch() const;
    bool UsesHeat() const;

    bool isPressed = false;   // a finger came down here
    bool isPlanning = false;  // and drags a pipe
    bool isCanceled = false;  // or has done with it until it comes down again
    float heldSeconds = 0;
    float pulsatePhase = 0, amplitude = 0;
    Engine::PixelPoint finger;
    GamePosition plannedEnd;
    Engine::Handle<Engine::Node> heatExpansionEffect;
};

}  // namespace Gushmere::Client
