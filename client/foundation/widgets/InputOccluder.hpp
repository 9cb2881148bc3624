#pragma once
#include "core/maths/GamePosition.hpp"
#include "engine/input/Closing.hpp"
#include "engine/input/TouchMask.hpp"

namespace Gushmere::Client {

// Blocks all touches, or all except those in a square, so that a lesson can enforce a certain action. Put it on a node
// that covers the screen, with a high order. It is invisible. When it becomes active, clicks that were decided on
// earlier still pass for a moment.
class InputOccluder : public Engine::Component {
public:
    // The square's centre and half its side, in interface units from this node's lower left corner.
    void HUDOccludeAllBut(Engine::Vec2 position, float size);
    // The same for a position in the level, in game units. The square follows the camera.
    void LevelOccludeAllBut(GamePosition position, float size);
    void OccludeAll();
    void StopOccluding();
    bool IsOccluding() const { return mode != Mode::Idle; }
    bool StopsTouches() const { return mask && mask->IsEnabled(); }  // also for clicks that were decided on earlier
    Engine::Rect GetHole() const { return mask ? mask->Hole : Engine::Rect{}; }  // in the coordinates of this node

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
