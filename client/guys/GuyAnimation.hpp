#pragma once
#include <functional>
#include <string>

#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// A figure that walks to a place and alternates between talking and resting there.
class GuyAnimation : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure),
                     (Engine::Child<Engine::Node>, speechAnchor),  // the target of speech arrows
                     (float, minRand, 2),  // the shortest time that the figure talks or rests, in seconds
                     (float, maxRand, 6), (bool, flipWalkAnimation, true))

    enum class GuyState { Idle, Walk, Talk, TalkWaving, TalkPointing };

    std::string guyID;
    bool IsWalking() const { return doing == GuyState::Walk; }
    // Walks to a point and calls `arrived` once. A new call replaces the previous one. Speed is in world units per
    // second.
    void MoveToPoint(Engine::Vec2 point, std::function<void()> arrived, float speed);

    void Update() override;

private:
    void SetState(GuyState next);
    void Step();
    GuyState doing = GuyState::Idle, oldState = GuyState::Idle;
    Engine::Vec2 target;
    float speed = 0;
    std::function<void()> arrived;
    double steppedAt = 0;                 // the real time of the last step
    double randomTime = 0, halfTime = 0;  // randomTime: when the figure begins to talk; halfTime: when it rests
};

}  // namespace Gushmere::Client
