#include "client/hud/menus/MenuListener.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MenuListener);

// Returns whether the land is being cleared at the end of the level. The player can only watch then.
static bool IsEnding(const Level& level) {
    const auto& commands = level.Replay->Commands;
    if (std::ranges::count(commands, CommandIDs::ENDLEVEL, &LevelCommand::CommandID) > 0) return true;
    return !level.IsDeepMode() && level.CurrentTime() + level.Config().FogRemoverDuration >= level.LeaseEndTime();
}

void MenuListener::Created() {
    for (size_t i = 0; i < GetNode().ChildCount(); ++i) GetNode().GetChild(i).SetActive(false);
    Listen(GetApp().FocusLost, [this] {
        if (!AnyMenuOpen() && !GetLevel().Data().Done) OpenMenu("pauseMenu");
    });
    Listen(TimeManager::Of(GetScene()).PauseRequested, [this](TimeManager&, bool pauses) {
        if (!pauses) return CloseCurrentMenu();
        if (!AnyMenuOpen()) OpenMenu("pauseMenu");
    });
}

// Opens the pause menu when a level is continued, so that the player can look around before time passes.
void MenuListener::Start() {
    if (GetLevelScript().IsContinued() && !IsEnding(GetLevel())) OpenMenu("pauseMenu");
}

// Pauses a level that wasn't played for an hour. Deep levels and some lessons have no end, so their recordings would
// become too long to continue the level.
void MenuListener::PauseIdleLevel() {
    constexpr int MostIdleTicks = 72'000;
    const Level& level = GetLevel();
    if (!level.Replay || level.IsReplay) return;  // the level couldn't be loaded, or is a recording
    const int tick = level.Data().CurrentTick;
    const size_t commands = level.Replay->Commands.size();
    if (AnyMenuOpen() || commands != lastCommands) lastPlayed = tick;
    lastCommands = commands;
    if (tick - lastPlayed > MostIdleTicks) OpenMenu("pauseMenu");
}

void MenuListener::Update() {
    PauseIdleLevel();
    const Input& input = GetApp().Input;
    const bool isBack = input.WentDown(Key::Escape) && !wasBusy;
    if (wasOpen && AnyMenuOpen()) {
        auto* close = menusOpened.back()->Find<Button>("close");
        const bool isUnpaused = InputManager::Instance()->TogglePause.WasReleased && !InputNavigator::HasChoice();
        if (close && (isBack || isUnpaused)) close->ClickByKey();
    } else if (isBack && !AnyMenuOpen() && !TimeManager::Of(GetScene()).BlocksPointer()) {
        OpenMenu("pauseMenu");
    }
}

void MenuListener::LateUpdate() {
    wasOpen = AnyMenuOpen();
    // Escape first ends what the player is placing. In lessons that disable this, the tool stays selected behind a
    // menu.
    const bool isPlacing = PlacementMode::Of(GetScene()).IsActive() && !InputManager::Instance()->Cancel.IsSuspended();
    wasBusy =
        (isPlacing && !wasOpen) || UpgradeButtonUI::Of(GetScene()).IsShown() || DeactivateWithEscape::AnyInStack();
    // Hides the menus behind a question, so that they don't look like a part of it.
    GetNode().SetOpacity(GlobalPopup::IsAnyOpen() ? 0.f : 1.f);
}

void MenuListener::OpenMenu(std::string_view id) {
    Node* menu = GetNode().Find(id);
    if (!menu) {
        Base::Log("MenuListener")
            .Warn(
                "Opening an unregistered menu will not pause the game. Either register the menu or consider not using "
                "the MenuListener");
        throw std::runtime_error("there is no menu \"" + std::string(id) + "\"");
    }
    // A menu that is already open moves to the top.
    std::erase_if(menusOpened, [&](const Handle<Node>& one) { return one == menu; });
    menusOpened.emplace_back(menu);
    // In lessons, the player keeps the selected tool.
    if (!LessonLocks::Of(GetScene()).Any(&LessonLock::Saving)) PlacementMode::Of(GetScene()).End();
    PlaySound("interface/menu_open");
    Show();
}

void MenuListener::CloseCurrentMenu() {
    if (menusOpened.empty()) return;
    menusOpened.back()->SetActive(false);
    menusOpened.pop_back();
    Show();
}

void MenuListener::CloseAll() {
    menusOpened.clear();
    Show();
}

void MenuListener::Show() {
    for (size_t i = 0; i < GetNode().ChildCount(); ++i) {
        Node& menu = GetNode().GetChild(i);
        menu.SetActive(!menusOpened.empty() && menusOpened.back() == &menu);
    }
    if (menusOpened.empty()) {
        pause = {};
        TimeManager::Of(GetScene()).SetPause(false, false, true);
    } else if (!pause) {
        pause = TimeManager::Of(GetScene()).Hold();
    }
}

}  // namespace Gushmere::Client
