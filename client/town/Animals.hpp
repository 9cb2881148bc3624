#pragma once
#include <string>
#include <vector>

#include "client/foundation/speech/GuyPanel.hpp"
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
#define BIRD_FIELDS(F)                                                   \
    F(Engine::Child<Engine::ClipPlayer>, animator, {})                   \
    F(Engine::Vec2, landPosition, {})                                    \
    F(float, forwardSpeed, 260)     /* units a second */                 \
    F(float, flightAmplitude, 60)   /* of the waves in which it flies */ \
    F(float, flightPeriod, 0.0085f) /* radians a unit */                 \
    F(float, presence, 0.5f)        /* how likely it is there */
    GUSHMERE_FIELDS(BIRD_FIELDS)
#undef BIRD_FIELDS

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
#define CAT_FIELDS(F)                                                                          \
    F(Engine::Child<Engine::ClipPlayer>, animator, {})                                         \
    F(Engine::Child<Engine::Node>, speechAnchor, {})                                           \
    F(Engine::Handle<Engine::Node>, windows, {}) /* where its panel opens; none: its canvas */ \
    F(Engine::Vec2, panelPosition, {0, 480})                                                   \
    F(float, walkSpeed, 70)                                                                    \
    F(float, runSpeed, 260)                                                                    \
    F(float, crateAnimationStart, 520) /* x where the crates begin */                          \
    F(float, minWalkTime, 3)                                                                   \
    F(float, maxWalkTime, 7)                                                                   \
    F(int, minNumActions, 2)                                                                   \
    F(int, maxNumActions, 5)                                                                   \
    F(float, presence, 0.5f)
    GUSHMERE_FIELDS(CAT_FIELDS)
#undef CAT_FIELDS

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
#define VANTREL_STABLE_HORSE_FIELDS(F)                 \
    F(Engine::Child<Engine::ClipPlayer>, animator, {}) \
    F(Engine::Vec2, idleTime, {2, 6}) /* seconds, least and most */
    GUSHMERE_FIELDS(VANTREL_STABLE_HORSE_FIELDS)
#undef VANTREL_STABLE_HORSE_FIELDS

    void Created() override;
    void Enabled() override { StartRoutine(SelectNewRandomIdleAnimation()); }

private:
    Engine::Routine SelectNewRandomIdleAnimation();
};

// Sits on one of its spots, each time perhaps on another.
class Vulture : public Engine::Component {
public:
#define VULTURE_FIELDS(F)                          \
    F(std::vector<Engine::Vec2>, vultureSpots, {}) \
    F(Engine::Child<Engine::Node>, vulture, {})
    GUSHMERE_FIELDS(VULTURE_FIELDS)
#undef VULTURE_FIELDS

    void Start() override;
};

}  // namespace Gushmere::Client
