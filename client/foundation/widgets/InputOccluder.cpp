#include "client/foundation/widgets/InputOccluder.hpp"

#include "client/foundation/looks/GushmereHelper.hpp"
#include "engine/render/Camera.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(InputOccluder);

void InputOccluder::SetMode(Mode next) {
    if (!mask) {
        mask = GetNode().Add<Engine::TouchMask>();
        interruption = GetNode().Add<Engine::Interruption>();
    }
    if (mode == Mode::Idle) interruption->Begin();
    mode = next;
    mask->Hole = {};
    mask->SetEnabled(IsBlocking());
}

void InputOccluder::LetTouchesPass(bool passes) {
    if (isTransparent && !passes && interruption) interruption->Begin();
    isTransparent = passes;
    if (mask) mask->SetEnabled(IsBlocking());
}

void InputOccluder::HUDOccludeAllBut(Engine::Vec2 position, float size) {
    SetMode(Mode::Hud);
    mask->Hole = Engine::Rect::Around(GetNode().GetRect().Min + position, {2 * size, 2 * size});
}

void InputOccluder::LevelOccludeAllBut(GamePosition position, float size) {
    SetMode(Mode::Level);
    target = position;
    targetSize = size;
    FollowLevel();
}

void InputOccluder::LateUpdate() {
    if (mode == Mode::Level) FollowLevel();
}

void InputOccluder::FollowLevel() {
    const Engine::Camera* camera = GetScene().GetMainCamera();
    if (!camera) return;
    const GushmereHelper& place = GushmereHelper::Of(GetScene());
    const Engine::Vec2 world = place.ToWorldPosition(target);
    const Engine::Vec2 centre = GetNode().FromPixels(camera->ToPixels(world));
    const Engine::Vec2 side =
        GetNode().FromPixels(camera->ToPixels(world + Engine::Vec2{targetSize * place.WorldScale(), 0}));
    const float width = 2 * (side.X - centre.X);
    mask->Hole = Engine::Rect::Around(centre, {width, width});
}

}  // namespace Gushmere::Client
