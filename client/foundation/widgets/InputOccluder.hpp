#pragma once
#include "core/maths/GamePosition.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/TouchMask.hpp"

namespace Gushmere::Client {

// Blocks all touches, or all except those in a square, so that a tutorial can enforce a certain action. Put this
// invisible component on a node that covers the screen, with a high drawing order. Clicks still pass for a moment after
// it becomes active, because the player may have aimed them before.
class InputOccluder : public Engine::Component {
public:
    // Blocks touches outside a square, given by its centre and half its side, in interface units from this node's lower
    // left corner.
    void HUDOccludeAllBut(Engine::Vec2 position, float size);
    // Blocks touches outside a square around a position in the level, in game units. The square follows the camera.
    void LevelOccludeAllBut(GamePosition position, float size);
    void OccludeAll() { SetMode(Mode::All); }
    void StopOccluding() { SetMode(Mode::Idle); }
    bool IsOccluding() const { return mode != Mode::Idle; }
    // Returns whether touches are blocked. Blocking begins after a short delay, so that clicks that the player had
    // already aimed still count.
    bool StopsTouches() const { return IsBlocking() && interruption->IsNoticed(); }
    // If true, no touches are blocked, although GetHole still returns the square. The setting is kept until the next
    // call.
    void LetTouchesPass(bool passes);
    // Returns the square that lets touches pass, in this node's coordinates.
    Engine::Rect GetHole() const { return mask ? mask->Hole : Engine::Rect{}; }

    void LateUpdate() override;

private:
    enum class Mode { Idle, All, Hud, Level };
    bool IsBlocking() const { return IsOccluding() && !isTransparent; }
    void SetMode(Mode next);
    void FollowLevel();

    Mode mode = Mode::Idle;
    bool isTransparent = false;
    Engine::Handle<Engine::Interruption> interruption;
    Engine::Handle<Engine::TouchMask> mask;
    GamePosition target;
    float targetSize = 0;
};

}  // namespace Gushmere::Client
