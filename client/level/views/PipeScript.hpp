#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/pipes/DashedCourse.hpp"
#include "client/level/pipes/PipeGraphic.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/Particles.hpp"

namespace Gushmere::Client {

// Whether rigs are sold a drill here that gets through the rock at this place.
bool TakesRockDrill(const Level& level, GamePosition at);

// A pipe: drilled from one end or both, then with what flows through it, then growing wider as it is upgraded.
class PipeScript : public LevelView<Pipe> {
public:
    GUSHMERE_MEMBERS((Engine::Child<PipeGraphic>, pipe), (Engine::Child<DashedCourse>, course),
                     (Engine::Child<Engine::Particles>, dust), (float, displayFluxFactor, 0.85f),
                     (float, touchWidth, 2.6f), (float, fluxThreshold, 0.01f))

    void Update() override;
    void Disabled() override { StopSound(); }

    bool mouseOver = false;                    // the player looks at what its upgrade costs
    float GetDistance(Engine::Vec2 at) const;  // from its middle line, in the world

protected:
    void Bound() override;

private:
    void ListenToWork();
    void ListenToHits();
    void ShowDrilling(const EventArgs::PipeProgressedEventArgs& args);
    float GetFlow(Fluid fluid, Fix32 speed) const;
    float GetWaterFlow() const;
    void UpdateFlow(float& shown, float now);
    bool IsRingOut() const;
    void UpdateColors();
    void PlayLoop(std::string_view path);
    void StopSound();
    void SayOfRock(const EventArgs::PipeCollisionEventArgs& hit);
    void Say(const char* key, const EventArgs::PipeCollisionEventArgs& hit);

    Engine::VoiceId voice = 0;
    std::string playing;
};

}  // namespace Gushmere::Client
