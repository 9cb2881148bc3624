#pragma once
#include "client/level/DragCover.hpp"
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
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, background), (Engine::Child<Engine::Image>, core),
                     (Engine::Child<Engine::Image>, fill), (Engine::Child<Engine::Image>, ring),
                     (Engine::Child<Engine::Image>, plus), (Engine::Child<Engine::Image>, cross),
                     (Engine::Child<Engine::Image>, planned), (Engine::Child<Engine::Particles>, finished),
                     (Engine::Child<Engine::Node>, wheel), (Engine::Child<Engine::Image>, wheelBack),
                     (Engine::Child<Engine::Image>, wheelFill), (Engine::Child<Engine::Label>, wheelPrice),
                     (Engine::Child<NoMoneyBar>, noMoneyBar),
                     (float, touchRadius, 3),     // at rest; as large on the screen in a nearer view
                     (float, wheelOffset, 6.5f),  // over the finger
                     (float, pulsateAmplitude, 0.12f), (float, pulsateSpeed, 10),
                     // Seconds before the wheel begins, so that taps and drags don't show it.
                     (float, confirmationDelay, 0.25f),
                     (float, confirmationTime, 0.8f))  // then held until the valve turns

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
    bool OwnsHand() const;  // else it still holds something that could be placed here
    void SayWhyNot();
    bool UsesHeat() const;

    bool isPressed = false;   // a finger came down here
    bool isDragged = false;   // and moves
    bool isPlanning = false;  // away from the joint: he drags a pipe
    bool isCanceled = false;  // or has done with it until it comes down again
    float heldSeconds = 0;
    float pulsatePhase = 0, amplitude = 0;
    Engine::PixelPoint finger;
    DragCover cover;
    GamePosition plannedEnd;
    Engine::Handle<Engine::Node> heatExpansionEffect;
};

}  // namespace Gushmere::Client
