#pragma once
#include <string>
#include <vector>

#include "client/foundation/popups/GuyPanel.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

// The animals of the main street. Their positions are relative to the centre of their parent, in interface units.
namespace Gushmere::Client {

// A bird that flies in and lands on a roof. The player can click it on the way.
class Bird : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::ClipPlayer>, animator), (Engine::Vec2, landPosition),
                     (float, forwardSpeed, 260),    // units per second
                     (float, flightAmplitude, 60),  // the height of the wave-shaped flight path
                     // How quickly the flight path rises and falls, in radians per unit.
                     // presence: the probability that the bird appears.
                     (float, flightPeriod, 0.0085f), (float, presence, 0.5f))

    // The offset from the start of the landing animation to its end.
    static constexpr Engine::Vec2 LandingOffset{52, -29};

    void Created() override;
    void Start() override;
    void Update() override;

private:
    enum class BirdState { Fly, Land, Sit, Fall };
    void Land();
    void Shoot();
    void RestAgain(const std::string& clip);
    Engine::Routine ChooseIdle();

    BirdState doing = BirdState::Fly;
    Engine::Vec2 startLandPosition;
};

// A cat that walks through the street, washes itself, climbs a roof and reacts to clicks.
class Cat : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::ClipPlayer>, animator), (Engine::Child<Engine::Node>, speechAnchor),
                     // windows: the parent of the cat's speech panel. If it's empty, the cat's own canvas is used.
                     (Engine::Handle<Engine::Node>, windows), (Engine::Vec2, panelPosition, {0, 480}),
                     (float, walkSpeed, 70), (float, runSpeed, 260),
                     (float, crateAnimationStart, 520),  // the x position where the cat begins to climb the crates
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

// A vulture that sits in a random place during each visit.
class Vulture : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::vector<Engine::Vec2>, vultureSpots), (Engine::Child<Engine::Node>, vulture))

    void Start() override;
};

}  // namespace Gushmere::Client
