#include <utility>

#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/GushmereButton.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/hud/menus/YearEndTerms.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/saves/UnsavedSign.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

// Returns the text key of the warning that is shown before the player ends a level. Challenges and deep levels have
// their own warnings.
static std::string GetEndWarning(const Level& level) {
    if (GameKind::Now().IsChallenge()) return "pause_end_challenge";
    return level.IsDeepMode() ? "pause_end_deep" : "pause_end_level";
}

// Opens the pause menu, or closes any open menu.
class PauseButton : public GushmereButton {
public:
    void Update() override {
        if (Hotkey->WasPressed) isKeyHandled = MenuListener::Of(GetScene()).WasBusy();
        if (!isKeyHandled) GushmereButton::Update();
    }

protected:
    void OnClick() override {
        MenuListener& menus = MenuListener::Of(GetScene());
        if (menus.AnyMenuOpen()) {
            menus.CloseCurrentMenu();
        } else {
            menus.OpenMenu("pauseMenu");
        }
    }

private:
    bool isKeyHandled = false;  // whether the current key press has already closed something else
};
ENGINE_COMPONENT(PauseButton);

// The button inside the pause menu that closes it.
class ClosePauseButton : public GushmereButton {
protected:
    void OnClick() override { MenuListener::Of(GetScene()).CloseAll(); }
};
ENGINE_COMPONENT(ClosePauseButton);

class ResumeButton : public ClosePauseButton {
public:
    void Enabled() override {
        if (GetLevel().IsReplay) GetNode().Find<TextLocalizer>("label")->Show("pause_resume_replay");
    }
};
ENGINE_COMPONENT(ResumeButton);

class SaveAndQuitButton : public GushmereButton {
public:
    void Enabled() override {
        if (GetLevel().IsReplay) return GetNode().SetActive(false);
        GetNode().Find<TextLocalizer>("label")->Show(IsSavingLocked() ? "pause_leave_lesson" : "pause_save_and_quit");
    }

protected:
    void OnClick() override {
        if (!IsSavingLocked()) return Leave();
        GlobalPopup::Ask(
            GlobalPopupConfig::Question(Localization::GetString("pause_leave_lesson_question"), "leave_game_to_menu"),
            {this, [this] { Leave(); }});
    }

private:
    // Returns whether a lesson prevents saving. If the player leaves, the lesson and its land start again the next
    // time.
    bool IsSavingLocked() const {
        return !GetLevel().ReplayRecordingEnabled || LessonLocks::Of(GetScene()).Any(&LessonLock::Saving);
    }

    void Leave() {
        const bool isSaved = IsSavingLocked() && GameKind::Now().IsCampaign()
                                 ? CampaignManager::Instance()->SaveCurrentCampaign(true)
                                 : GetLevelScript().SaveLevelProgress();
        if (!isSaved && !SavefileHelper::Instance()->HasFailedWrites()) {
            GlobalPopup::Display(Localization::GetString("level_save_failed"));
            return;
        }
        UnsavedSign::Leave([] { SceneSwitcher::Instance()->BackToMenu(); });
    }
};
ENGINE_COMPONENT(SaveAndQuitButton);

class EndGameButton : public GushmereButton {
public:
    void Enabled() override {
        if (GetLevel().IsReplay) return GetNode().SetActive(false);
        GetNode().Find<TextLocalizer>("label")->Show(GetEndWarning(GetLevel()));
    }

protected:
    // Asks for confirmation, because the button ends the year.
    void OnClick() override {
        const std::string warning = GetEndWarning(GetLevel());
        const std::string question = AppendYearEndTerms(Localization::GetString(warning + "_confirmation"), GetLevel());
        GlobalPopup::Ask(GlobalPopupConfig::Question(
                             question, warning == "pause_end_level" ? "give_back" : "research_report_conclude"),
                         {this, [this] { ReturnLeaseAndEnd(); }});
    }

    void ReturnLeaseAndEnd() {
        GuyManager::Of(GetScene()).EmptyQueueAndClosePanel();
        // Gives back the remaining months of the lease under the same conditions as the calendar menu: only once, and
        // only future months.
        if (HasLeaseLeft(GetLevel())) GetLevel().RevokeLease();
        GetLevel().EndNow();
        MenuListener::Of(GetScene()).CloseAll();
    }
};
ENGINE_COMPONENT(EndGameButton);

// Leaves a recording after the level's finale, without its report. A second press doesn't wait for the finale.
class ExitReplayButton : public EndGameButton {
public:
    void Enabled() override { GetNode().SetActive(GetLevel().IsReplay); }

protected:
    void OnClick() override {
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        if (std::exchange(scenes.HandOver.SkipLevelExcerpt, true)) return scenes.CloseExcerpt();
        ReturnLeaseAndEnd();
    }
};
ENGINE_COMPONENT(ExitReplayButton);

// A note in the pause menu of online games with a single level. It says that the player can continue this land later.
class LandIsKeptNote : public LevelComponent {
public:
    void Enabled() override { GetNode().SetActive(GameKind::Now().IsMpSingleGame() && !GetLevel().IsReplay); }
};
ENGINE_COMPONENT(LandIsKeptNote);

}  // namespace Gushmere::Client
