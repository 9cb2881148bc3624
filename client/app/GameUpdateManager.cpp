#include "client/app/GameUpdateManager.hpp"

#include <fmt/format.h>

#include <array>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/net/Http.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

constexpr float AskSeconds = 300;
constexpr std::array WarnSeconds{1800, 900, 300};
constexpr Base::Log UpdateLog("GameUpdateManager");

static std::string GetCountdown(int64_t seconds) {
    const auto digits = [](int64_t value) { return fmt::format("{:02}", value); };
    return Localization::GetString(
        "update_in_30_minutes",
        {"hours", digits(seconds / 3600), "minutes", digits(seconds / 60 % 60), "seconds", digits(seconds % 60)});
}

static bool IsPlayingAlone() {
    const auto isOpen = [](const char* scene) { return GetRunningApp().FindScene(scene) != nullptr; };
    return !GameKind::Now().NeedsServer() && (isOpen(SceneNames::LevelSceneName) || isOpen(SceneNames::TownSceneName));
}

GameUpdateManager::GameUpdateManager() { UpdateLog.Info("[StartupScreen] Create GameUpdateManager"); }

void GameUpdateManager::StartUpdateChecker() {
    UpdateLog.Info("StartUpdateChecker");
    const std::string& chosen = MultiplayerManager::Instance()->BaseURL;
    if (server == chosen) return;
    server = chosen;
    nextGameUpdateTime = {DateTime::MaxTicks};
    warnings = 0;
    watching.End();
    Ask(++rounds);
}

int64_t GameUpdateManager::SecondsTillUpdate() const {
    return (nextGameUpdateTime.Ticks - DateTime::Now().Ticks) / DateTime::TicksPerSecond;
}

void GameUpdateManager::Ask(int round) {
    if (round != rounds) return;
    MultiplayerManager::Instance()
        ->Ask(Endpoints::GetNextUpdate, {{"platform", Versions::Instance()->Platform}}, {}, {.ShowSpinner = false})
        .Then(Engine::NoOwner,
              [this, round](const Models::GameUpdate& update) {
                  if (!update.HasUpdate || round != rounds) return;
                  const bool isOver = update.UpdateTime <= DateTime::Now().Ticks;
                  if (isOver || update.UpdateVersion <= Versions::Instance()->GameVersion) return;
                  nextGameUpdateTime = update.updateTime();
                  UpdateLog.Info("Found new update, it will happen at: {}", nextGameUpdateTime.ToText());
                  watching = GetRunningApp().FrameBegan.Subscribe([this](auto&, auto&) { Watch(); });
              })
        // The server usually answers 404, which means that no update is planned.
        .Catch(Engine::NoOwner,
               [](const std::exception& error) {
                   if (Engine::GetStatus(error) == 404) UpdateLog.Info("No update available for current platform.");
               })
        .Then(Engine::NoOwner, [this, round] {
            if (watching) return;
            PromiseTimer::Instance()->WaitFor(AskSeconds).Then(Engine::NoOwner, [this, round] { Ask(round); });
        });
}

Engine::Promise<> GameUpdateManager::ShowPopupIfNeeded() {
    const int64_t seconds = SecondsTillUpdate();
    const bool isDue = seconds > 0 && seconds <= WarnSeconds[0] && !warning && !IsPlayingAlone();
    return isDue ? Warn(seconds) : Engine::Promise<>::Resolved();
}

void GameUpdateManager::Watch() {
    const int64_t seconds = SecondsTillUpdate();
    if (seconds <= 0) return EndOnlinePlay();
    if (warning) warning->SetBodyText(GetCountdown(seconds));
    if (IsPlayingAlone()) return;
    int due = 0;
    for (const int limit : WarnSeconds) due += seconds <= limit;
    // The first warning about a server update is postponed while the player is in a level.
    if (due <= warnings || (due == 1 && GetRunningApp().FindScene(SceneNames::LevelSceneName))) return;
    warnings = due;
    if (!warning) Warn(seconds);
}

Engine::Promise<> GameUpdateManager::Warn(int64_t seconds) {
    Engine::Promise<> closed;
    GlobalPopupConfig popup = GlobalPopupConfig::Notice(GetCountdown(seconds));
    popup.HeaderText = Localization::GetString("update_header");
    popup.PopupClosedCallback = {Engine::NoOwner, [closed]() mutable { closed.Resolve(); }};
    warning = GlobalPopup::Display(std::move(popup));
    return closed;
}

// Ends online play when the server is due for an update. The server's version is requested again before the next online
// game, because the update may not have been installed.
void GameUpdateManager::EndOnlinePlay() {
    watching.End();
    if (warning) warning->Destroy();
    Versions::Instance()->ServerGameVersion = -1;
    nextGameUpdateTime = {DateTime::MaxTicks};
    warnings = 0;
    PromiseTimer::Instance()->WaitFor(AskSeconds).Then(Engine::NoOwner, [this, round = rounds] { Ask(round); });
    if (!GameKind::Now().NeedsServer()) return;
    pauses = TimeManager::HoldAll();
    GlobalPopupConfig popup = GlobalPopupConfig::Notice(Localization::GetString("update_quit"));
    popup.HeaderText = Localization::GetString("update_header");
    popup.PopupClosedCallback = {Engine::NoOwner, [this] {
                                     pauses.clear();
                                     SceneSwitcher::Instance()->LoadMenu(MenuState::START);
                                 }};
    GlobalPopup::Display(std::move(popup));
}

}  // namespace Gushmere::Client
