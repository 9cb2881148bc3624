#include "client/level/pipes/PipePlanner.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/foundation/looks/Palettes.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/UITooltip.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LessonLocks.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(PipePlanner);

void PipePlanner::Show(const PipePlan& plan, const Elbow& from) {
    GetNode().SetActive(true);
    const Vec2 start = ToWorld(from.Position), stop = ToWorld(plan.End);
    course->Show(start, stop, plan.Refusal);
    end->SetPosition(stop);
    MarkWell(plan);
    const bool isAllowed = !plan.Refusal;
    isRefused = !isAllowed || GetLevel().Data().Money < plan.Price;
    price->Text = isAllowed ? FormatPrice(plan.Price) : Localization::GetString(plan.Refusal);
    SetReadableTint(*price,
                    isRefused ? Palettes::Instance()->Get("level", "ErrorColor") : GetLevelScript().IngameTextColor());
    price->GetNode().SetActive(plan.Price > 0);
    noMoneyBar->Show(isAllowed ? plan.Price : 0);
    extraCost->GetNode().SetActive(isAllowed && plan.RockCost > 0);
    extraCost->Text = "+" + FormatMoney(plan.RockCost);
    savedCost->GetNode().SetActive(isAllowed && plan.WaterSavings > 0);
    savedCost->Text = "-" + FormatMoney(plan.WaterSavings);
    const char* remark = !isAllowed      ? nullptr  // the price label shows the reason
                         : plan.Remark   ? plan.Remark
                         : plan.MustWait ? "pipe_waits"
                                         : DescribePipeEnds(plan);
    note->GetNode().SetActive(remark);
    if (remark) note->Text = Localization::GetString(remark);
    note->Tint =
        plan.IsUseless ? Palettes::Instance()->Get("level", "ErrorColor") : GetApp().Resources.GetColor("cream");
    const Vec2 beside = GetLevelScript().isDeepMode() ? stop : (start + stop) / 2;
    const CameraController& camera = CameraController::Of(GetScene());
    const float scale = camera.GetTextScale();
    words->SetActive(true);
    words->SetScale(scale);
    const float width = std::max(price->GetPreferredSize().X, remark ? note->GetPreferredSize().X : 0);
    words->SetPosition(camera.KeepInView(beside + Vec2{0, 40 * scale}, width * scale));
}

// Returns a hint for beginners that pipes only extract oil at their ends. Returns null after the first lands, or once a
// pipe has reached a well.
const char* PipePlanner::DescribePipeEnds(const PipePlan& plan) {
    constexpr const char* Told = "Hints.PipeEnds";
    constexpr int Lands = 3;
    LevelData& land = GetLevel().Data();
    const auto drinks = [](const Elbow& joint) { return joint.Well() && !joint.Company(); };
    if (GetLevel().IsDeepMode() || plan.Target || !land.Ground.FogAt(plan.End) ||
        LessonLocks::Of(GetScene()).Any(&LessonLock::Hints) || std::ranges::any_of(land.Elbows, drinks))
        return nullptr;
    Preferences& preferences = GetApp().Preferences;
    const int told = preferences.GetInt(Told);
    if (!hasExplainedPipeEnds && told >= Lands) return nullptr;
    if (!std::exchange(hasExplainedPipeEnds, true)) preferences.SetInt(Told, told + 1);
    return "pipe_into_the_dark";
}

// Highlights the well that the pipe will reach, or in red the one that it misses.
void PipePlanner::MarkWell(const PipePlan& plan) {
    const Well* marked = plan.Missed ? plan.Missed : plan.Reached;
    well->GetNode().SetActive(marked);
    if (!marked) return;
    std::vector<Vec2> rim;
    for (const GamePosition& corner : marked->Corners) rim.push_back(ToWorld(corner));
    constexpr float Width = 0.5f, Breath = 0.2f, Speed = 6;
    const float width = Width + Breath * static_cast<float>(std::sin(GetClock().RealTime * Speed));
    well->Mesh.Clear();
    well->Mesh.AddLine(rim, width + 0.2f, GetApp().Resources.GetColor("ink"), true);
    well->Mesh.AddLine(rim, width,
                       Palettes::Instance()->Get("level", plan.Missed ? "PipeInvalid" : "ElbowMouseoverFill"), true);
}

std::string PipePlanner::GetWords() const {
    std::string all = price->Text;
    if (extraCost->GetNode().IsActive()) all += " <color=red>" + extraCost->Text + "</color>";
    if (savedCost->GetNode().IsActive()) all += " <color=teal>" + savedCost->Text + "</color>";
    if (note->GetNode().IsActive()) all += "<br>" + note->Text;
    return all;
}

}  // namespace Gushmere::Client
