#include "client/hud/buttons/PauseButtons.hpp"

#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/menus/CalendarMenu.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/saves/UnsavedSign.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(PauseButton);
ENGINE_COMPONENT(ClosePauseButton);
ENGINE_COMPONENT(ResumeButton);
ENGINE_COMPONENT(SaveAndQuitButton);
ENGINE_COMPONENT(EndGameButton);
ENGINE_COMPONENT(ExitReplayButton);
ENGINE_COMPONENT(LandIsKeptNote);

void PauseButton::Update() {
    if (Hotkey->WasPressed) isKeyHandled = MenuListener::Of(GetScene()).WasBusy();
    if (!isKeyHandled) GushmereButton::Update();
}

void PauseButton::OnClick() {
    MenuListener& menus = MenuListener::Of(GetScene());
    if (menus.AnyMenuOpen()) {
        menus.CloseCurrentMenu();
    } else {
        menus.OpenMenu("pauseMenu");
    }
}

void ClosePauseButton::OnClick() { MenuListener::Of(GetScene()).CloseAll(); }

void ResumeButton::Enabled() {
    if (!GetLevel().IsReplay) return;
    auto& words = GetNode().Find("label")->Require<TextLocalizer>();
    words.localizationTag = "pause_resume_replay";
    words.Localize();
}

void SaveAndQuitButton::Enabled() {
    if (GetLevel().IsReplay) return GetNode().SetActive(false);
    auto& words = GetNode().Find("label")->Require<TextLocalizer>();
    words.localizationTag = IsSavingLocked() ? "pause_leave_lesson" : "pause_save_and_quit";
    words.Localize();
}

// Returns whether a lesson prevents saving. If the player leaves, the lesson and its land start again the next time.
bool SaveAndQuitButton::IsSavingLocked() const {
    return !GetLevel().ReplayRecordingEnabled || LessonLocks::Of(GetScene()).Any(&LessonLock::Saving);
}

void SaveAndQuitButton::OnClick() {
    if (!IsSavingLocked()) return Leave();
    GlobalPopupConfig config =
        GlobalPopupConfig::Question(Localization::GetString("pause_leave_lesson_question"), "leave_game_to_menu");
    config.HighlightsOk = true;
    config.OkButtonCallback = {this, [this] { Leave(); }};
    GlobalPopup::Display(std::move(config));
}

void SaveAndQuitButton::Leave() {
    const bool isSaved = IsSavingLocked() && GameKind::Now().IsCampaign()
                             ? CampaignManager::Instance()->SaveCurrentCampaign(true)
                             : GetLevelScript().SaveLevelProgress();
    if (!isSaved && !SavefileHelper::Instance()->HasFailedWrites()) {
        GlobalPopup::Display(Localization::GetString("level_save_failed"));
        return;
    }
    UnsavedSign::Leave([] { SceneSwitcher::Instance()->BackToMenu(); });
}

namespace {

// Returns the text key of the warning that is shown before the player ends a level. Challenges and deep levels have
// their own warnings.
std::string GetEndWarning(const Level& level) {
    if (GameKind::Now().IsChallenge()) return "pause_end_challenge";
    return level.IsDeepMode() ? "pause_end_deep" : "pause_end_level";
}

}  // namespace

void EndGameButton::Enabled() {
    if (GetLevel().IsReplay) return GetNode().SetActive(false);
    auto& words = GetNode().Find("label")->Require<TextLocalizer>();
    words.localizationTag = GetEndWarning(GetLevel());
    words.Localize();
}

// Asks for confirmation, because the button ends the year.
void EndGameButton::OnClick() {
    GlobalPopupConfig config = GlobalPopupConfig::Question(
        AppendAmounts(Localization::GetString(GetEndWarning(GetLevel()) + "_confirmation"),
                      DescribeReturn(GetLevel()) + DescribeBonuses(GetLevel()) + DescribeFine(GetLevel())),
        GetEndWarning(GetLevel()) == "pause_end_level" ? "give_back" : "research_report_conclude");
    config.HighlightsOk = true;
    config.OkButtonCallback = {this, [this] { ReturnLeaseAndEnd(); }};
    GlobalPopup::Display(std::move(config));
}

void EndGameButton::ReturnLeaseAndEnd() {
    GuyManager::Of(GetScene()).EmptyQueueAndClosePanel();
    // Gives back the remaining months of the lease under the same conditions as the calendar menu: only once, and only
    // future months.
    if (HasLeaseLeft(GetLevel())) GetLevel().RevokeLease();
    GetLevel().EndNow();
    MenuListener::Of(GetScene()).CloseAll();
}

void ExitReplayButton::Enabled() { GetNode().SetActive(GetLevel().IsReplay); }

void ExitReplayButton::OnClick() { SceneSwitcher::Instance()->CloseExcerpt(); }

void LandIsKeptNote::Enabled() { GetNode().SetActive(GameKind::Now().IsMpSingleGame() && !GetLevel().IsReplay); }

}  // namespace Gushmere::Client
