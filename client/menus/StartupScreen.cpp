#include "client/menus/StartupScreen.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/app/GameUpdateManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "engine/net/Http.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(StartupScreen);

namespace {

void ShowAgeReminder() { GlobalPopup::Display(Localization::GetString("age_reminder")); }

void PlaySound(const char* path) {
    Audio& audio = GetRunningApp().Audio;
    audio.Play(audio.GetSound(path));
}

}  // namespace

void StartupScreen::Created() {
    Listen(startButton->Clicked, [] { SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName); });
    Listen(serverButton->Clicked, &StartupScreen::AskForServer);
    Listen(ageReminderButton->Clicked, ShowAgeReminder);
    for (const auto& one : {healthyGaming, brackwellLogo, halvaneLogo}) one->SetOpacity(0);
}

void StartupScreen::Start() {
    Refresh();
    Connect();
    playing = StartRoutine(ShowSplash());
}

void StartupScreen::Update() {
    const Input& input = GetApp().Input;
    const bool isBack = input.WentDown(Key::Escape) || input.WentDown(Key::Back);
    const bool isTouched =
        std::ranges::any_of(input.GetTouches(), [](const Touch& touch) { return touch.Phase == TouchPhase::Began; });
    if (!isSplashOver && (isTouched || isBack || input.WentDown(Key::Space) || input.WentDown(Key::Return))) {
        playing.Stop();
        return EndSplash();
    }
    if (isBack && isSplashOver && !DeactivateWithEscape::AnyInStack()) CloseApplicationDialog::Show();
}

// ---- Who made it

Routine StartupScreen::ShowSplash() {
    co_await NextFrame{};
    Routine advice = ShowNotice(*healthyGaming, healtyGamingDisplayTime);
    co_await advice;
    brackwellLogo->SetOpacity(1);
    brackwellDot->SetActive(false);
    PlaySound("interface/slide_in");
    Routine logo = Slide(*brackwellLogo, {-1600, 0}, 0);
    co_await logo;
    brackwellDot->SetActive(true);
    PlaySound("interface/dot");
    Routine dot = Slide(*brackwellDot, {500, 420}, 260);
    co_await dot;
    co_await RealSeconds{splashFadeTime + splashDisplayTime};
    Routine away = Fade(*brackwellLogo, 0);
    co_await away;
    Routine publisher = ShowNotice(*halvaneLogo, splashDisplayTime);
    co_await publisher;
    EndSplash();
}

// From elsewhere to where the layout has it.
Routine StartupScreen::Slide(Handle<Node> thing, Vec2 from, float fromAngle) {
    const Vec2 target = thing->GetPosition();
    for (float passed = 0; passed < slideInTime; passed += GetClock().RealDelta) {
        const float left = 1 - passed / slideInTime, eased = left * left;
        thing->SetPosition(target + from * eased);
        thing->SetAngle(fromAngle * eased);
        co_await NextFrame{};
    }
    thing->SetPosition(target);
    thing->SetAngle(0);
}

Routine StartupScreen::Fade(Handle<Node> thing, float to) {
    const float from = 1 - to;
    for (float passed = 0; passed < splashFadeTime; passed += GetClock().RealDelta) {
        thing->SetOpacity(from + (to - from) * passed / splashFadeTime);
        co_await NextFrame{};
    }
    thing->SetOpacity(to);
}

Routine StartupScreen::ShowNotice(Handle<Node> notice, float seconds) {
    Routine in = Fade(notice, 1);
    co_await in;
    co_await RealSeconds{seconds};
    Routine out = Fade(notice, 0);
    co_await out;
}

void StartupScreen::EndSplash() {
    isSplashOver = true;
    splash->SetActive(false);
    Refresh();
}

void StartupScreen::Refresh() {
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    loadingObject->SetActive(isSplashOver && !isConnected);
    startButton->GetNode().SetActive(isSplashOver && isConnected);
    serverButton->GetNode().Find("label")->Require<Label>().Text =
        server.BaseURL == ServerInside ? Localization::GetString("server_inside") : PlainText(server.BaseURL);
}

// ---- The server

void StartupScreen::Connect() {
    isConnected = false;
    Refresh();
    MultiplayerManager& server = *MultiplayerManager::Instance();
    Versions& versions = *Versions::Instance();
    server
        .Ask(Endpoints::GetLatestGameVersion, {{"platform", versions.Platform}}, {},
             {.ShowSpinner = false, .Timeout = 8, .Retries = 1})
        .Then(this,
              [&versions, &server](const Models::GameVersion& newest) {
                  versions.ServerGameVersion = newest.MajorVersion;
                  if (versions.GameVersion < std::max(newest.MajorVersion, newest.PlatformVersion)) {
                      return Promise<>::Resolved();
                  }
                  return server.LogIn();
              })
        .Then(this,
              [this, &versions] {
                  if (versions.GameVersion < versions.ServerGameVersion) return TellNewerVersion();
                  isConnected = true;
                  Refresh();
                  GameUpdateManager::Instance()->StartUpdateChecker();
                  if (MultiplayerManager::Instance()->Session.Blocked) {
                      GlobalPopup::Display(Localization::GetString("login_blocked"));
                  }
              })
        .Catch(this, [this](const std::exception& error) {
            Base::Log("StartupScreen").Warn("No login: {}", error.what());
            if (MultiplayerManager::Instance()->BaseURL != ServerInside) return TellNoConnection();
            isConnected = true;  // campaigns need no server
            Refresh();
        });
}

void StartupScreen::TellNoConnection() {
    GlobalPopupConfig popup = GlobalPopupConfig::Question(Localization::GetString("startup_no_server"));
    popup.OkButtonText = Localization::GetString("startup_try_again");
    popup.CancelButtonText = Localization::GetString("startup_use_inside");
    popup.OkButtonCallback = {this, [this] { Connect(); }};
    popup.CancelButtonCallback = {this, [this] { UseServer(ServerInside); }};
    GlobalPopup::Display(std::move(popup));
}

void StartupScreen::TellNewerVersion() {
    GlobalPopupConfig popup = GlobalPopupConfig::Question(Localization::GetString("startup_newer_version"));
    popup.OkButtonText = Localization::GetString("startup_quit");
    popup.CancelButtonText = Localization::GetString("startup_use_inside");
    popup.OkButtonCallback = {this, [this] { GetApp().Quit(); }};
    popup.CancelButtonCallback = {this, [this] { UseServer(ServerInside); }};
    GlobalPopup::Display(std::move(popup));
}

void StartupScreen::AskForServer() {
    GlobalPopupConfig popup = GlobalPopupConfig::Question(Localization::GetString("server_choose"));
    popup.OkButtonText = Localization::GetString("ok");
    popup.CancelButtonText = Localization::GetString("startup_use_inside");
    popup.InputPlaceholderText = Localization::GetString("server_placeholder");
    popup.HasInputField = popup.HasCloseButton = true;
    popup.OkButtonCallback = {this, [this](const GlobalPopupOutput& output) { UseServer(output.textboxOutput); }};
    popup.CancelButtonCallback = {this, [this] { UseServer(ServerInside); }};
    GlobalPopup::Display(std::move(popup));
}

void StartupScreen::UseServer(const std::string& address) {
    if (!MultiplayerManager::Instance()->SetBaseURL(address)) {
        return static_cast<void>(GlobalPopup::Display(Localization::GetString("server_invalid")));
    }
    Connect();
}

}  // namespace Gushmere::Client
