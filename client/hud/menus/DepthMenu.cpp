#include "client/hud/menus/DepthMenu.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Format.hpp"
#include "client/app/GameKind.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DepthReached);
ENGINE_COMPONENT(DepthMenu);

static std::string Write(double number) {
    return Base::FormatNumber(number, {.Decimals = 2, .DropsZeros = true, .Group = {}});
}

// Writes the depth of the goal, such as "800m" or "1.5 km".
static std::string WriteGoal(const LevelConfig& rules) {
    const double metres = rules.DepthTarget.Double();
    return metres < 1000 ? Localization::GetString("research_report_metres", {"depth", Write(metres)})
                         : Localization::GetString("research_report_kilometres", {"depth", Write(metres / 1000)});
}

void DepthReached::Start() {
    if (!GetLevel().IsDeepMode()) return GetNode().SetActive(false);
    const LevelConfig& rules = GetLevel().Config();
    depthText->Text = Localization::GetString("show_depth", {"depth", Write(rules.DepthTarget.Double())});
    tip->Find<Label>("label")->Text = Localization::GetString(
        "tooltip_hud_research", {"checkpoint", Write(rules.DeepModeCheckpointDist.Double() / UnitsPerMetre), "depth",
                                 Write(std::floor(rules.DepthTarget.Double()))});
}

// Returns whether the player has reached the goal, or can't pay for another pipe. The run isn't over while a pipe is
// being drilled, or while a mole may still find a gem.
bool DepthReached::HasRunEnded(const Level& level) {
    const LevelData& data = level.Data();
    const LevelConfig& rules = level.Config();
    if (data.Done || data.CurrentTick == 0) return false;
    const bool isDrilling = std::any_of(data.Pipes.begin(), data.Pipes.end(),
                                        [](const Pipe& pipe) { return !pipe.Done && !pipe.Destroyed; });
    if (isDrilling) return false;
    const Fix32 cheapest = rules.ElbowMinDistance * rules.PipeUnitPrice[0] + rules.ElbowPrice;
    const bool mayFindGem = rules.MolePickupGem > 0 && std::any_of(data.Moles.begin(), data.Moles.end(),
                                                                   [](const Mole& mole) { return !mole.Done; });
    return (data.Money <= cheapest && !mayFindGem) || IsDepthTargetReached(data, rules);
}

// Tells the player that the goal is passed, and that the level ends as soon as no pipe is being drilled any more.
void DepthReached::WarnOfLastPipe() {
    const bool isPassed = IsDepthTargetReached(GetLevel().Data(), GetLevel().Config());
    if (!isPassed || std::exchange(isGoalPassed, true) || HasRunEnded(GetLevel())) return;
    HintBalloon::Of(GetScene()).ShowHintBelow("hint_goal_passed", GetNode());
}

void DepthReached::Update() {
    GushmereButton::Update();
    if (GetLevel().IsReplay || GetLevel().Data().Done || IsConcluded) return;
    WarnOfLastPipe();
    // Opens the report one frame after the end of the level, because a speaker may want to comment on the end first.
    const bool wasOver = std::exchange(triggeredDeepModeEnd, triggeredDeepModeEnd || HasRunEnded(GetLevel()));
    const GuyManager& guys = GuyManager::Of(GetScene());
    const bool isSpeaking = guys.HasActivePanel() || guys.QueueActive();
    if (wasOver && !isSpeaking && !MenuListener::Of(GetScene()).AnyMenuOpen()) OnClick();
}

void DepthReached::OnClick() {
    PlacementMode::Of(GetScene()).End();
    if (!GetLevel().IsReplay) MenuListener::Of(GetScene()).OpenMenu("depthMenu");
}

void DepthMenu::Created() {
    Listen(concludeButton->Clicked, &DepthMenu::AskToConclude);
    Listen(exitButton->Clicked, [this] { MenuListener::Of(GetScene()).CloseAll(); });
}

void DepthMenu::Enabled() {
    const LevelData& data = GetLevel().Data();
    const LevelConfig& rules = GetLevel().Config();
    const auto money = [](double amount) { return FormatMoney(amount); };
    const DepthReached* research = DepthReached::Of(GetScene());
    const double gem = rules.DeepModeGemReward.Double();
    dialogText->Text =
        IsOver() ? Localization::GetString("research_report_dialog_conclusion")
                 : Localization::GetString("research_report_dialog", {"depth", WriteGoal(rules), "checkpoint_reward",
                                                                      money(rules.DeepModeLayerReward.Double())});
    depthReachedText->Text = Localization::GetString(
        "research_report_depth", {"depth", FormatDepth(std::floor(data.DepthReached.Double() / UnitsPerMetre))});
    gemsText->Text = Localization::GetString(
        "research_report_gems", {"gem_amount", std::to_string(data.PickedUpGems), "money_amount", money(gem)});
    gemsExplanationText->Text =
        Localization::GetString("research_report_gems_explanation", {"money_amount", money(gem)});
    totalText->Text = money(data.PickedUpGems * gem);
    exitButton->GetNode().SetActive(!research || !research->triggeredDeepModeEnd);
    if (IsOver()) GetNode().Require<InputNavigator>().answer = *concludeButton;
    ShowReward();
}

bool DepthMenu::IsOver() const {
    const DepthReached* research = DepthReached::Of(GetScene());
    return SoftTriggeredEnd || (research && research->triggeredDeepModeEnd);
}

// Shows the reward for reaching the goal, which is money or, in some campaigns, shares. Shows nothing if the goal was
// missed.
void DepthMenu::ShowReward() {
    const LevelConfig& rules = GetLevel().Config();
    const bool isMissed = IsOver() && HasMissedGoal();
    const char* caption = isMissed          ? "research_report_missed"
                          : HasMissedGoal() ? "research_report_reward_from"
                                            : "research_report_reward";
    reward->SetActive(GameKind::Now().IsCampaign());
    rewardCaption->Text = Localization::GetString(caption, {"depth", WriteGoal(rules)});
    rewardText->GetNode().SetActive(!isMissed);
    rewardText->Text = rules.DepthTargetMoneyReward > Fix32::Zero()
                           ? FormatMoney(rules.DepthTargetMoneyReward.Double())
                           : Localization::GetString("research_report_stock_reward",
                                                     {"stock_amount", std::to_string(rules.DepthTargetStockReward)});
}

// Asks for confirmation if the goal isn't reached yet, because concluding then forfeits its reward.
void DepthMenu::AskToConclude() {
    if (IsOver()) return ConcludeResearch();
    std::string question = Localization::GetString("pause_end_deep_confirmation");
    if (HasMissedGoal() && GameKind::Now().IsCampaign()) {
        question +=
            "<br>" + Localization::GetString("research_report_missed", {"depth", WriteGoal(GetLevel().Config())});
    }
    GlobalPopup::Ask(GlobalPopupConfig::Question(question, "research_report_conclude"),
                     {this, [this] { ConcludeResearch(); }});
}

void DepthMenu::ConcludeResearch() {
    GetLevel().EndNow();
    if (DepthReached* research = DepthReached::Of(GetScene())) research->IsConcluded = true;
    MenuListener::Of(GetScene()).CloseAll();
}

}  // namespace Gushmere::Client
