#pragma once
#include <vector>

#include "base/Event.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// A train or a car that arrives from the right, stops at the position in its layout, and departs to the left.
class Locomotive : public Engine::Component {
public:
    using Smoke = std::vector<Engine::Handle<Engine::Particles>>;
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((float, acceleration, 50),  // units per second squared
                     (float, speed, 500), (Engine::Child<Engine::Particles>, smokeParticle),
                     (Smoke, cartsSmokeParticles),       // the wagons' smoke, visible while the train stands still
                     (Nodes, objectsToDisableOnArrive),  // objects that are hidden when the train has arrived
                     (const Engine::Sound*, driveSound), (const Engine::Sound*, brakeSound),
                     (const Engine::Sound*, leaveSound),
                     (Engine::Handle<Engine::Node>, guySpawn),  // where passengers get out
                     (Engine::Handle<Engine::Node>, guyWalkPosition))

    Base::Event<Locomotive, int> ArrivedEvent;
    bool driving = false, departing = false;  // driving: the train is moving; departing: it is leaving or has left

    void StartEntrance();
    void StartDeparture(bool whistles = false);

    void Created() override;
    void Disabled() override { StopSounds(); }

private:
    Engine::Routine Enter();
    Engine::Routine Leave();
    void Drive(bool leaves);
    void ShowDuringArrival(bool shown);
    void SmokeFromCarts(bool smokes);
    void StopSounds();
    float GetHalfOfParent() const { return GetNode().GetParent()->GetRect().Width() / 2; }

    Engine::Vec2 finalPosition;
    Engine::VoiceId sound = 0;
};

}  // namespace Gushmere::Client
