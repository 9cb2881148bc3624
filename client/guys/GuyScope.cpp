#include <algorithm>

#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/widgets/ScopeGlass.hpp"
#include "client/guys/GuyManager.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Shows the speaker in a round window at the upper edge of the screen while the player looks underground. The speech
// arrow points at it.
class GuyScope : public Component {
public:
    GUSHMERE_MEMBERS(  // The round window with the speaker; its origin is at the lower edge.
        (Child<Node>, scopedView), (Child<ScopeGlass>, guyScopeCamera),
        (float, HalfHeight, 5.5f),  // half the height of the visible area, in world units
        (Vec2, cameraOffset, {0, 4.5f}))

    void Start() override {
        for (GuyPanel* panel : GetNode().GetAllBelow<GuyPanel>()) panel->scopedView = *scopedView;
    }

    void LateUpdate() override {
        const GuyManager& guys = GuyManager::Of(GetScene());
        const Node* guy = guys.GetGuyOnStage();
        const Camera* camera = GetScene().GetMainCamera();
        const bool isOutOfSight =
            guy && camera && camera->GetView().Max.Y < guy->GetWorldPosition().Y + guys.guyHeight / 2;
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

    void Disabled() override { scopedView->SetActive(false); }
};
ENGINE_COMPONENT(GuyScope);

}  // namespace Gushmere::Client
