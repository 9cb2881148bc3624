#pragma once
#include <vector>

#include "base/Event.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// A train, or a car: comes in from the right, waits where its layout put it, and leaves to the left.
class Locomotive : public Engine::Component {
public:
    using Smoke = std::vector<Engine::Handle<Engine::Particles>>;
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((float, acceleration, 50),  // units a second, a second
                     (float, speed, 500), (Engine::Child<Engine::Particles>, smokeParticle),
                     (Smoke, cartsSmokeParticles),       // while it stands
                     (Nodes, objectsToDisableOnArrive),  // seen only while it comes in
                     (const Engine::Sound*, driveSound), (const Engine::Sound*, brakeSound),
                     (const Engine::Sound*, leaveSound),
                     (Engine::Handle<Engine::Node>, guySpawn),  // who sits in it gets out here
                     (Engine::Handle<Engine::Node>, guyWalkPosition))

    Base::Event<Locomotive, int> ArrivedEvent;
    bool driving = false, departing = false;  // who waits for it sets `driving` before it comes

    void StartEntrance();
    void StartDeparture(bool isOnline = false);  // others hear it whistle

    void Created() override;
    void Disabled() override { Hush(); }

private:
    Engine::Routine Enter();
    Engine::Routine Leave();
    void Drive(bool leaves);
    void ShowWhileComing(bool shown);
    void SmokeFromCarts(bool smokes);
    void Hush();
    float GetHalfOfParent() const;

    Engine::Vec2 finalPosition;
    Engine::VoiceId sound = 0;
};

// Rolls with what it is fixed to. Its node is as wide as its radius.
class LocomotiveWheel : public Engine::Component {
public:
    void Start() override;
    void Update() override;

private:
    float circumference = 1;
};

}  // namespace Gushmere::Client
