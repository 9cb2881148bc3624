#pragma once
#include <functional>
#include <string>

#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// A person on the stage: walks to a place, and there talks and rests by turns.
class GuyAnimation : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure),
                     (Engine::Child<Engine::Node>, speechAnchor),  // where speech arrows point
                     (float, minRand, 2),  // seconds of one turn of talk and rest, least and most
                     (float, maxRand, 6), (bool, flipWalkAnimation, true))

    enum class GuyState { Idle, Walk, Talk, TalkWaving, TalkPointing };

    std::string guyID;
    bool IsWalking() const { return doing == GuyState::Walk; }
    // `arrived` is called once; another walk takes its place. Speed is in world units a second.
    void MoveToPoint(Engine::Vec2 point, std::function<void()> arrived, float speed);

    void Update() override;

private:
    void SetState(GuyState next);
    void Step();
    GuyState doing = GuyState::Idle, oldState = GuyState::Idle;
    Engine::Vec2 target;
    float speed = 0;
    std::function<void()> arrived;
    double steppedAt = 0;                 // on the clock on the wall
    double randomTime = 0, halfTime = 0;  // when he begins to talk, and to rest
};

}  // namespace Gushmere::Client
