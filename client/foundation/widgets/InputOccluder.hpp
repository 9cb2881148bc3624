#pragma once
#include "core/maths/GamePosition.hpp"
#include "engine/input/Closing.hpp"
#include "engine/input/TouchMask.hpp"

namespace Gushmere::Client {

// Leaves the player one square to touch, or nothing at all: tutorials force a move with it. Put it on a node of a high
// order that covers the screen. It shows nothing; while idle it lets everything through, and late presses for a moment
// more.
class InputOccluder : public Engine::Component {
public:
    // Centre and half side of the square, in interface units from this node's lower left corner.
    void HUDOccludeAllBut(Engine::Vec2 position, float size);
    // The same around a place of the level, in game units. The square follows the camera.
    void LevelOccludeAllBut(GamePosition position, float size);
    void OccludeAll();
    void StopOccluding();
    bool IsOccluding() const { return mode != Mode::Idle; }
    bool StopsTouches() const { return mask && mask->IsEnabled(); }              // late ones, too
    Engine::Rect GetHole() const { return mask ? mask->Hole : Engine::Rect{}; }  // in this node's own space

    void LateUpdate() override;

private:
    enum class Mode { Idle, All, Hud, Level };
    void SetMode(Mode next);
    void StopTouches();
    void FollowLevel();

    Mode mode = Mode::Idle;
    Engine::Closing closing;
    Engine::Handle<Engine::TouchMask> mask;
    GamePosition target;
    float targetSize = 0;
};

}  // namespace Gushmere::Client
