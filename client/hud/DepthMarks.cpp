#include "client/hud/DepthMarks.hpp"

#include <algorithm>
#include <cmath>

#include "client/app/GameKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/level/CameraController.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DepthCheckpointDisplay);

Node& DepthCheckpointDisplay::AddMark(Fix32 depth) {
    Node& mark = GetNode().AddTemplate("hud/checkpoint");
    mark.Find<Label>("depth")->Text = FormatDepth(std::floor(depth.Double() / UnitsPerMetre));
    heights.push_back(-ToWorld(depth));
    return mark;
}

void DepthCheckpointDisplay::Start() {
    const LevelConfig& rules = GetLevel().Config();
    if (!GetLevel().IsDeepMode() || rules.DeepModeCheckpointDist <= Fix32::Zero()) return GetNode().SetActive(false);
    const int count = static_cast<int>(std::ceil(rules.LevelHeight.Float() / rules.DeepModeCheckpointDist.Float()));
    for (int k = 1; k <= count; ++k) AddMark(rules.DeepModeCheckpointDist * k);
    const auto* campaign = GameKind::Now().IsCampaign() ? CampaignManager::Instance()->CampaignData() : nullptr;
    if (!campaign || campaign->LastDeepModeOccasion <= 0) return;
    record = &AddMark(campaign->ActivePlayer().MaxDepthReached * UnitsPerMetre);
    Label& text = *record->Find<Label>("depth");
    text.Text = Localization::GetString("depth_display_record", {"depth", text.Text});
    record->SetAnchors({1, 0}, {1, 0});
    record->SetPivot({1, 0.5f});
    record->SetSize({270, record->GetSize().Y});
}

void DepthCheckpointDisplay::LateUpdate() {
    const Camera& camera = CameraController::Of(GetScene()).GetCamera();
    for (size_t i = 0; i < heights.size(); ++i) {
        const float y = GetNode().FromPixels(camera.ToPixels({0, heights[i]})).Y;
        GetNode().GetChild(i).SetPosition({0, y - GetNode().GetRect().Min.Y});
    }
    // The mark of the record depth is invisible below ValveHeight, where it would cover the water control. It fades in
    // over the next `Fading` units.
    constexpr float ValveHeight = 160, Fading = 40;
    if (record) record->SetOpacity(std::clamp((record->GetPosition().Y - ValveHeight) / Fading, 0.f, 1.f));
}

// A hint that disappears when the player has scrolled down.
class DeepModeScrollHint : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, fadeOutDelay, 1), (float, fadeOutDuration, 2.5f))

    void Start() override {
        if (!GetLevel().IsDeepMode()) return GetNode().SetActive(false);
        startY = CameraController::Of(GetScene()).GetNode().GetPosition().Y;
    }

    void Update() override {
        if (!GetLevel().IsDeepMode()) return;
        if (time < 0 && CameraController::Of(GetScene()).GetNode().GetPosition().Y > startY - 2) return;
        time = std::max(0.f, time) + GetClock().Delta;
        const float part = (time - fadeOutDelay) / fadeOutDuration;
        if (part >= 1) return GetNode().SetActive(false);
        if (part > 0) GetNode().SetOpacity(1 - part * part * (3 - 2 * part));
    }

private:
    float startY = 0, time = -1;
};
ENGINE_COMPONENT(DeepModeScrollHint);

}  // namespace Gushmere::Client
