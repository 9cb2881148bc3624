#include "client/level/pipes/PipePlanner.hpp"

#include <algorithm>

#include "client/foundation/looks/Palettes.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/UITooltip.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/RequireInScene.hpp"
#include "client/level/ground/ClosedGround.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(PipePlanner);

namespace {

// What an inlet at the surface takes, for whoever would lead oil there; null for other joints.
const char* FindInletNote(const Elbow* joint) {
    return !joint ? nullptr : joint->Company() ? "pipe_to_company" : joint->Refinery() ? "pipe_to_refinery" : nullptr;
}

}  // namespace

PipePlanner& PipePlanner::Of(Scene& scene) { return RequireInScene<PipePlanner>(scene, "plannedPipe"); }

void PipePlanner::Show(const PipePlan& plan, const Elbow& from) {
    GetNode().SetActive(true);
    const Vec2 start = ToWorld(from.Position), stop = ToWorld(plan.End);
    course->Show(start, stop, plan.Refusal);
    end->SetPosition(stop);
    const bool isTooDear = GetLevel().Data().Money < plan.Price;
    const bool isAllowed = !plan.Refusal;
    price->Text =
        isAllowed ? FormatPrice(plan.Price)
                  : Localization::GetStringWithAnyOf(plan.Refusal, {"date", FormatOpeningDay(GetLevel(), plan.End.J)});
    SetReadableTint(*price, isAllowed && !isTooDear ? GetLevelScript().IngameTextColor()
                                                    : Palettes::Instance()->Get("level", "ErrorColor"));
    price->GetNode().SetActive(plan.Price > 0);
    noMoneyBar->Show(isAllowed ? plan.Price : 0);
    extraCost->GetNode().SetActive(isAllowed && plan.RockCost > 0);
    extraCost->Text = "+" + FormatPrice(plan.RockCost);
    savedCost->GetNode().SetActive(isAllowed && plan.WaterSavings > 0);
    savedCost->Text = "-" + FormatPrice(plan.WaterSavings);
    const char* inlet = FindInletNote(plan.Target) ? FindInletNote(plan.Target) : FindInletNote(&from);
    if (!isAllowed) inlet = nullptr;  // the reason comes first
    note->GetNode().SetActive(inlet);
    if (inlet) note->Text = Localization::GetString(inlet);
    const Vec2 beside = GetLevelScript().isDeepMode() ? stop : (start + stop) / 2;
    // As large on the screen in a nearer view.
    const CameraController& camera = CameraController::Of(GetScene());
    const float scale = 0.05f * camera.zoomFactor();
    words->SetActive(true);
    words->SetScale(scale);
    const float width = std::max(price->GetPreferredSize().X, inlet ? note->GetPreferredSize().X : 0);
    words->SetPosition(camera.KeepInView(beside + Vec2{0, 40 * scale}, width * scale));
}

std::string PipePlanner::GetWords() const {
    std::string all = price->Text;
    if (extraCost->GetNode().IsActive()) all += " <color=#f0705a>" + extraCost->Text + "</color>";
    if (savedCost->GetNode().IsActive()) all += " <color=#9fd9a4>" + savedCost->Text + "</color>";
    if (note->GetNode().IsActive()) all += "<br>" + note->Text;
    return all;
}

}  // namespace Gushmere::Client
