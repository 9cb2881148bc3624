#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/NoMoneyBar.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A joint. The player can drag a pipe from it, or hold it to open or close its valve.
class ElbowScript : public LevelView<Elbow> {
public:
    Base::Event<ElbowScript, int> PipeConstructionStarted;  // raised when a press lands on this joint
    Base::Event<ElbowScript, bool> PipeConstructionEnded;   // passes whether the planned pipe was bought

    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, background), (Engine::Child<Engine::Image>, core),
                     (Engine::Child<Engine::Image>, fill), (Engine::Child<Engine::Image>, ring),
                     (Engine::Child<Engine::Image>, plus), (Engine::Child<Engine::Image>, cross),
                     (Engine::Child<Engine::Image>, planned), (Engine::Child<Engine::Particles>, finished),
                     (Engine::Child<Engine::Node>, wheel), (Engine::Child<Engine::Image>, wheelBack),
                     (Engine::Child<Engine::Image>, confirmationFill),
                     (Engine::Child<Engine::Image>, confirmationWheel), (Engine::Child<Engine::Label>, wheelPrice),
                     (Engine::Child<NoMoneyBar>, noMoneyBar),
                     (float, touchRadius, 3),     // in world units at the default zoom; constant on the screen
                     (float, wheelOffset, 6.5f),  // the progress wheel's distance above the finger
                     (float, pulsateAmplitude, 0.12f), (float, pulsateSpeed, 10),
                     (float, confirmationTime, 1),  // how long the wheel fills until the valve turns, in seconds
                     // How far the finger may move in a frame without leaving the valve alone, in 1/96 inch.
                     (float, maxDeviationForInputConfirmation, 12))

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
    void BuyPlanned(Engine::Vec2 place, bool isCovered);
    void Tap(Engine::Vec2 place);
    void UpdatePlan();
    void PointAt(Engine::PixelPoint point);
    void UpdateColors();
    void UpdateWheel();
    void UpdateHeatEffect();
    bool CanTouch() const;
    bool MayUsePointer() const;  // whether the pointer controls this joint instead of a selected tool
    void ExplainBlockedJoint();
    bool UsesHeat() const;

    bool isPressed = false;   // a finger has touched this joint
    bool isDragged = false;   // the finger that touched this joint is moving
    bool isPlanning = false;  // the finger has left the joint, so a pipe is being dragged
    bool isCanceled = false;  // the touch is ignored until the finger is lifted
    bool turnsValve = false;  // the wheel fills as long as the finger rests
    double pressedAt = 0;
    float heldSeconds = 0;  // how long the wheel has been filling
    float pulsatePhase = 0, amplitude = 0;
    Engine::PixelPoint finger;
    GamePosition plannedEnd;
    Engine::Handle<Engine::Node> heatExpansionEffect;
};

}  // namespace Gushmere::Client
