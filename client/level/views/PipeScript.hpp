#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/pipes/DashedCourse.hpp"
#include "client/level/pipes/PipeGraphic.hpp"
#include "engine/motion/Particles.hpp"

namespace Gushmere::Client {

// Returns whether the level offers a drill that can pass the rock at this position.
bool TakesRockDrill(const Level& level, GamePosition at);

// Shows a pipe: how it is drilled from one or both ends, what flows through it, and its upgrades.
class PipeScript : public LevelView<Pipe> {
public:
    GUSHMERE_MEMBERS((Engine::Child<PipeGraphic>, pipe), (Engine::Child<DashedCourse>, course),
                     (Engine::Child<Engine::Particles>, dust), (float, displayFluxFactor, 0.85f),
                     (float, touchWidth, 2.6f), (float, fluxThreshold, 0.01f))

    void Update() override;
    void Disabled() override { StopSound(); }

    bool mouseOver = false;                    // whether the pointer is over the pipe, so that its upgrade is offered
    float GetDistance(Engine::Vec2 at) const;  // the position's distance from the pipe's centre line, in world units

protected:
    void Bound() override;

private:
    void SubscribeToProgress();
    void SubscribeToCollisions();
    void ShowDrilling(const EventArgs::PipeProgressedEventArgs& args);
    float GetFlow(Fluid fluid, Fix32 speed) const;
    float GetWaterFlow() const;
    void UpdateFlow(float& shown, float now);
    bool IsRingDone() const;
    void UpdateColors();
    void PlayLoop(std::string_view path);
    void StopSound();
    void ExplainRock(const EventArgs::PipeCollisionEventArgs& hit);
    void Say(const char* key, const EventArgs::PipeCollisionEventArgs& hit);

    Engine::VoiceId voice = 0;
    std::string playing;
};

}  // namespace Gushmere::Client
