#pragma once
#include <string>
#include <vector>

#include "client/foundation/popups/GuyPanel.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

// The animals of the main street. Their places count from the middle of what they stand in, in interface units.
namespace Gushmere::Client {

// What the animals must know of the town: it says so in the scene's members before they start.
struct Street {
    bool UndergroundIsOpen = true;  // the building that the bird lands on and the cat climbs
};

// Flies in and lands on a roof. Who is quick hits it on the way.
class Bird : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::ClipPlayer>, animator), (Engine::Vec2, landPosition),
                     (float, forwardSpeed, 260),      // units a second
                     (float, flightAmplitude, 60),    // of the waves in which it flies
                     (float, flightPeriod, 0.0085f),  // radians a unit
                     (float, presence, 0.5f))         // how likely it is there

    // The last stretch, which it comes down with the landing.
    static constexpr Engine::Vec2 LandingOffset{52, -29};

    void Created() override;
    void Start() override;
    void Update() override;

private:
    enum class Doing { Fly, Land, Sit, Fall };
    void Land();
    void Shoot();
    void RestAgain(const std::string& clip);
    Engine::Routine ChooseIdle();

    Doing doing = Doing::Fly;
    Engine::Vec2 startLandPosition;
};

// Strolls through the street, washes, climbs a roof where it can, and has something to say.
class Cat : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::ClipPlayer>, animator), (Engine::Child<Engine::Node>, speechAnchor),
                     (Engine::Handle<Engine::Node>, windows),  // where its panel opens; none: its canvas
                     (Engine::Vec2, panelPosition, {0, 480}), (float, walkSpeed, 70), (float, runSpeed, 260),
                     (float, crateAnimationStart, 520),  // x where the crates begin
                     (float, minWalkTime, 3), (float, maxWalkTime, 7), (int, minNumActions, 2), (int, maxNumActions, 5),
                     (float, presence, 0.5f))

    void Created() override;
    void Start() override;
    void Update() override;
    void Enter(bool isFromLeft, bool runs);
    bool IsOnRoof() const { return onRoof; }

private:
    void Walk();
    void OnFinishCurrentState();
    Engine::Routine Climb();
    Engine::Routine Jump(Engine::Vec2 way);
    void Speak();

    Engine::Handle<GuyPanel> panel;
    bool running = false, fromLeft = false, moving = false, onRoof = false, climbing = false, canJumpOnBuilding = false;
    double stateEnd = 0;
    int numActions = 0;
};

// Waits at the stable, and now and then paws, eats or prances.
class VantrelStableHorse : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::ClipPlayer>, animator),
                     (Engine::Vec2, idleTime, {2, 6}))  // seconds, least and most

    void Created() override;
    void Enabled() override { StartRoutine(SelectNewRandomIdleAnimation()); }

private:
    Engine::Routine SelectNewRandomIdleAnimation();
};

// Sits on one of its spots, each time perhaps on another.
class Vulture : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::vector<Engine::Vec2>, vultureSpots), (Engine::Child<Engine::Node>, vulture))

    void Start() override;
};

}  // namespace Gushmere::Client
