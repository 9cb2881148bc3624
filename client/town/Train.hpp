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
#define LOCOMOTIVE_FIELDS(F)                                                         \
    F(float, acceleration, 50) /* units a second, a second */                        \
    F(float, speed, 500)                                                             \
    F(Engine::Child<Engine::Particles>, smokeParticle, {})                           \
    F(Smoke, cartsSmokeParticles, {})      /* while it stands */                     \
    F(Nodes, objectsToDisableOnArrive, {}) /* seen only while it comes in */         \
    F(const Engine::Sound*, driveSound, nullptr)                                     \
    F(const Engine::Sound*, brakeSound, nullptr)                                     \
    F(const Engine::Sound*, leaveSound, nullptr)                                     \
    F(Engine::Handle<Engine::Node>, guySpawn, {}) /* who sits in it gets out here */ \
    F(Engine::Handle<Engine::Node>, guyWalkPosition, {})
    GUSHMERE_FIELDS(LOCOMOTIVE_FIELDS)
#undef LOCOMOTIVE_FIELDS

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
