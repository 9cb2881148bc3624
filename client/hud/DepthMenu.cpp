#include "client/hud/DepthMenu.hpp"

#include <algorithm>
#include <cmath>

#include "base/Format.hpp"
#include "client/foundation/helpers/Money.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/hud/MenuListener.hpp"
#include "client/hud/PlacementMode.hpp"
#include "client/level/CameraController.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DepthReached);
ENGINE_COMPONENT(DepthMenu);
ENGINE_COMPONENT(DepthCheckpointDisplay);
ENGINE_COMPONENT(DeepModeScrollHint);

DepthReached* DepthReached::Of(Scene& scene) { return scene.Find<DepthReached>("hud/research"); }

void DepthReached::Start() {
    if (!GetLevel().IsDeepMode()) return GetNode().SetActive(false);
    depthText->Text = DepthMenu::FormatDepth(GetLevel().Config().DepthTarget.Double());
}

// No pipe can be finished any more, or none can be begun, or the goal is reached.
bool DepthReached::IsRunOver() const {
    const Level& level = GetLevel();
    const LevelData& data = level.Data();
    const LevelConfig& rules = level.Config();
    if (data.Done || data.CurrentTick == 0) return false;
    const bool isDrilling = std::any_of(data.Pipes.begin(), data.Pipes.end(),
                                        [](const Pipe& pipe) { return !pipe.Done && !pipe.Destroyed; });
    if (isDrilling) return data.Money <= 0;
    const Fix32 cheapest = rules.ElbowMinDistance * rules.PipeUnitPrice[0] + rules.ElbowPrice;
    return data.Money <= cheapest || data.DepthReached >= rules.DepthTarget * 10;
}

void DepthReached::Update() {
    GushmereButton::Update();
    if (GetLevel().IsReplay || GetLevel().Data().Done) return;
    triggeredDeepModeEnd = triggeredDeepModeEnd || IsRunOver();
    if (triggeredDeepModeEnd && !MenuListener::Of(GetScene()).AnyMenuOpen()) OnClick();
}

void DepthReached::OnClick() {
    PlacementMode::Of(GetScene()).End();
    if (!GetLevel().IsReplay) MenuListener::Of(GetScene()).OpenMenu("depthMenu");
}

std::string DepthMenu::FormatDepth(double metres) {
    const bool isFar = metres >= 1000;
    const double shown = isFar ? metres / 1000 : metres;
    const int decimals = isFar && std::floor(shown) != shown ? 1 : 0;
    return Localization::GetString(
        isFar ? "depth_kilometres" : "depth_display",
        {"depth", Base::FormatNumber(shown, {.Decimals = decimals, .Group = "'", .Point = "."})});
}

void DepthMenu::Created() {
    Listen(concludeButton->Clicked, &DepthMenu::ConcludeResearch);
    Listen(exitButton->Clicked, [this] { MenuListener::Of(GetScene()).CloseAll(); });
}

void DepthMenu::Enabled() {
    const LevelData& data = GetLevel().Data();
    const LevelConfig& rules = GetLevel().Config();
    const auto money = [](double amount) { return FormatCurrencyDisplayStringSymbol(amount); };
    const DepthReached* research = DepthReached::Of(GetScene());
    const bool isOver = research && research->triggeredDeepModeEnd;
    const double gem = rules.DeepModeGemReward.Double();
    dialogText->Text = isOver
                           ? Localization::GetString("research_report_dialog_conclusion")
                           : Localization::GetString("research_report_dialog",
                                                     {"depth", FormatDepth(rules.DepthTarget.Double()),
                                                      "checkpoint_reward", money(rules.DeepModeLayerReward.Double())});
    depthReachedText->Text = Localization::GetString(
        "research_report_depth", {"depth", FormatDepth(std::floor(data.DepthReached.Double() / 10))});
    gemsText->Text = Localization::GetString(
        "research_report_gems", {"gem_amount", std::to_string(data.PickedUpGems), "money_amount", money(gem)});
    totalText->Text = money(data.PickedUpGems * gem);
    exitButton->GetNode().SetActive(!isOver);
}

void DepthMenu::ConcludeResearch() {
    GetLevel().EndNow();
    MenuListener::Of(GetScene()).CloseAll();
}

void DepthCheckpointDisplay::Start() {
    const LevelConfig& rules = GetLevel().Config();
    if (!GetLevel().IsDeepMode() || rules.DeepModeCheckpointDist <= Fix32::Zero()) return GetNode().SetActive(false);
    count = static_cast<int>(std::ceil(rules.LevelHeight.Float() / rules.DeepModeCheckpointDist.Float()));
    for (int k = 1; k <= count; ++k) {
        const double metres = std::floor(rules.DeepModeCheckpointDist.Double() * k / 10);
        GetNode().AddTemplate("hud/checkpoint", std::to_string(k)).Find<Label>("depth")->Text =
            DepthMenu::FormatDepth(metres);
    }
}

void DepthCheckpointDisplay::LateUpdate() {
    if (count == 0) return;
    const Camera& camera = CameraController::Of(GetScene()).GetCamera();
    const float step = ToWorld(GetLevel().Config().DeepModeCheckpointDist);
    for (int k = 1; k <= count; ++k) {
        Node& mark = GetNode().GetChild(static_cast<size_t>(k - 1));
        const float y = GetNode().FromPixels(camera.ToPixels({0, -step * static_cast<float>(k)})).Y;
        mark.SetPosition({0, y - GetNode().GetRect().Min.Y});
    }
}

void DeepModeScrollHint::Start() {
    if (!GetLevel().IsDeepMode()) return GetNode().SetActive(false);
    startY = CameraController::Of(GetScene()).GetNode().GetPosition().Y;
}

void DeepModeScrollHint::Update() {
    if (!GetLevel().IsDeepMode()) return;
    if (time < 0 && CameraController::Of(GetScene()).GetNode().GetPosition().Y > startY - 2) return;
    time = std::max(0.f, time) + GetClock().Delta;
    const float part = (time - fadeOutDelay) / fadeOutDuration;
    if (part >= 1) return GetNode().SetActive(false);
    if (part > 0) GetNode().SetOpacity(1 - part * part * (3 - 2 * part));
}

}  // namespace Gushmere::Client
