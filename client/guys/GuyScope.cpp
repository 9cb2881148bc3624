#include "client/guys/GuyScope.hpp"

#include <algorithm>

#include "client/guys/GuyManager.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(GuyScope);

void GuyScope::LateUpdate() {
    const GuyManager& guys = GuyManager::Of(GetScene());
    const Node* guy = guys.GetGuyOnStage();
    const Camera* camera = GetScene().GetMainCamera();
    const bool isOutOfSight = guy && camera && camera->GetView().Max.Y < guy->GetWorldPosition().Y + guys.guyHeight / 2;
    scopedView->SetActive(isOutOfSight);
    if (!isOutOfSight) return;
    const Vec2 at = guy->GetWorldPosition();
    guyScopeCamera->Show(at + cameraOffset, HalfHeight);
    const Rect area = GetNode().GetRect();
    constexpr float Rim = 24;  // the width of the rim, which extends beyond the round window
    const float half = scopedView->GetSize().X / 2 + Rim, most = std::max(0.f, area.Width() / 2 - half);
    const float x = GetNode().FromPixels(camera->ToPixels(at)).X - area.Centre().X;
    scopedView->SetPosition({std::clamp(x, -most, most), scopedView->GetPosition().Y});
}

}  // namespace Gushmere::Client
