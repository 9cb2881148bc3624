#include "client/hud/buttons/PauseButtons.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/input/InputManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/level/LessonLocks.hpp"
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
    if (Hotkey->WasPressed) isKeySpent = MenuListener::Of(GetScene()).WasBusy();
    if (!isKeySpent) GushmereButton::Update();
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

// A single online game doesn't wait.
void SaveAndQuitButton::Enabled() {
    const SceneSwitcher& scenes = *SceneSwitcher::Instance();
    GetNode().SetActive(GetLevel().ReplayRecordingEnabled && !LessonLocks::Of(GetScene()).Any(&LessonLock::Saving) &&
                        (!scenes.IsMultiplayer || scenes.IsCampaign));
}

void SaveAndQuitButton::OnClick() {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    if (GetLevelScript().SaveLevelProgress()) {
        return scenes.LoadMenu(scenes.IsMultiplayer ? MenuState::MULTIPLAYER : MenuState::START);
    }
    GlobalPopup::Display(Localization::GetString("level_save_failed"));
}

void EndGameButton::Enabled() { GetNode().SetActive(!GetLevel().IsReplay); }

// It lies beside harmless buttons, and the year is over with it.
void EndGameButton::OnClick() {
    GlobalPopupConfig config = GlobalPopupConfig::Question(Localization::GetString("pause_end_level_confirmation"));
    config.OkButtonCallback = {this, [this] { GiveBack(); }};
    GlobalPopup::Display(std::move(config));
}

void EndGameButton::GiveBack() {
    GuyManager::Of(GetScene()).EmptyQueueAndClosePanel();
    GetLevel().RevokeLease();
    GetLevel().EndNow();
    MenuListener::Of(GetScene()).CloseAll();
}

void ExitReplayButton::Enabled() { GetNode().SetActive(GetLevel().IsReplay); }

void ExitReplayButton::OnClick() { SceneSwitcher::Instance()->CloseExcerpt(); }

void LandIsKeptNote::Enabled() {
    GetNode().SetActive(SceneSwitcher::Instance()->IsMpSingleGame() && !GetLevel().IsReplay);
}

}  // namespace Gushmere::Client
