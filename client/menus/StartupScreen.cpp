#include "client/menus/StartupScreen.hpp"

#include <algorithm>
#include <utility>

#include "base/Log.hpp"
#include "client/app/GameUpdateManager.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Input.hpp"
#include "engine/net/Http.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(StartupScreen);

namespace {

constexpr const char* AgeReminderSeen = "playerpref_agewarning_firsttime";

constexpr const char* LastServer = "last_server";  // outside the game that let the player in

void ShowAgeReminder() { GlobalPopup::Display(Localization::GetString("age_reminder")); }

GlobalPopupConfig MakeUpdateQuestion(bool isForced) {
    return isForced ? MakeQuestion("startup_newer_version", "startup_quit", "startup_use_inside")
                    : MakeQuestion("startup_newer_exists", "startup_quit", "startup_update_later");
}

// A server may want a number in place of a name.
void CheckUsername() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    const RequestHelper quietly{.ShowSpinner = false};
    server.Ask(Endpoints::GetAllowedUsername, {}, {}, quietly)
        .Then(NoOwner,
              [&server, quietly](bool isAllowed) {
                  if (isAllowed) return Promise<>::Resolved();
                  return server.Ask(Endpoints::RequestNumericUsername, {}, {}, quietly).Then(NoOwner, [&server] {
                      return server.RefreshSession();  // brings the name
                  });
              })
        .Catch(NoOwner, [](const std::exception& error) {
            Base::Log("StartupScreen").Info("No name from the server: {}", error.what());
        });
}

// One that https would make safe, not "my house".
bool LooksLikeAddress(const std::string& typed) {
    const std::string address = TidyServerAddress(typed);
    const size_t scheme = address.find("://");
    return scheme != std::string::npos && IsValidUrl("https" + address.substr(scheme));
}

// Who comes back to the start screen knows who made the game.
struct SeenSplash {
    bool IsOver = false;
};

// The next start screen begins with the question for a server.
struct ReturnForServer {
    bool IsWanted = false;
};

// The SDK may need a moment until it knows it.
Routine ReadChannel() {
    HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    const auto read = [&publisher] {
        if (publisher.ChannelNumber.empty())
            publisher.ChannelNumber = HalvaneWrapper::Instance()->GetProperties(PropEnum::channelType);
    };
    co_await NextFrame{};
    read();
    co_await RealSeconds{1};
    read();
}

void PlaySound(const char* path) {
    Audio& audio = GetRunningApp().Audio;
    audio.Play(audio.GetSound(path));
}

}  // namespace

void StartupScreen::Created() {
    Listen(startButton->Clicked, [] { SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName); });
    Listen(serverButton->Clicked, &StartupScreen::ChooseServer);
    Listen(ageReminderButton->Clicked, ShowAgeReminder);
    Listen(accountButton->Clicked, [] { HalvaneWrapper::Instance()->AccountCenter(); });
    Listen(helpButton->Clicked, [] { HalvaneWrapper::Instance()->Helper(); });
    for (const auto& one : {healthyGaming, brackwellLogo, halvaneLogo}) one->SetOpacity(0);
}

std::string NameServer() {
    const std::string& address = MultiplayerManager::Instance()->BaseURL;
    if (address == ServerInside) return Localization::GetString("server_inside");
    return PlainText(address.substr(address.find("//") + 2));
}

void StartupScreen::AskForAnotherServer() {
    GetRunningApp().Members.GetOrAdd<ReturnForServer>().IsWanted = true;
    SceneSwitcher::Instance()->LoadScene(SceneNames::StartupSceneName);
}

void StartupScreen::Start() {
    StartRoutine(ReadChannel());
    if (std::exchange(GetApp().Members.GetOrAdd<ReturnForServer>().IsWanted, false)) {
        isConnected = comesFromMenu = true;  // until he has chosen
        EndSplash();
        return ChooseServer();
    }
    Refresh();
    Connect();
    if (GetApp().Members.GetOrAdd<SeenSplash>().IsOver) return EndSplash();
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
    isSplashOver = GetApp().Members.GetOrAdd<SeenSplash>().IsOver = true;
    splash->SetActive(false);
    Refresh();
}

void StartupScreen::Refresh() {
    const bool isReady = isSplashOver && isConnected;
    loadingObject->SetActive(isSplashOver && !isConnected);
    startButton->GetNode().SetActive(isReady);
    serverButton->GetNode().Find("label")->Require<Label>().Text = NameServer();
    if (!isReady || GetApp().Preferences.Has(AgeReminderSeen)) return;
    GetApp().Preferences.SetInt(AgeReminderSeen, 1);
    ShowAgeReminder();
}

// ---- The server

void StartupScreen::Connect() {
    connecting.Stop();
    isConnected = comesFromMenu = false;
    Refresh();
    connecting = StartRoutine(ConnectToServer());
}

Routine StartupScreen::ConnectToServer() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    server.MeetAnew();
    Versions& versions = *Versions::Instance();
    const char* failure = nullptr;
    bool isThere = false;
    try {
        const RequestHelper quietly{.ShowSpinner = false, .Timeout = 8, .Retries = 1};
        auto asked = server.Ask(Endpoints::GetLatestGameVersion, {{"platform", versions.Platform}}, {}, quietly);
        const Models::GameVersion newest = co_await asked;
        isThere = true;
        versions.ServerGameVersion = newest.MajorVersion;
        HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();  // for its reports
        publisher.ServerName = newest.ServerName;
        publisher.ServerID = newest.ServerID;
        if (versions.GameVersion < std::max(newest.MajorVersion, newest.PlatformVersion)) {
            const bool isForced = versions.GameVersion < newest.MajorVersion;
            auto choice = AskPlayer(*this, MakeUpdateQuestion(isForced));
            const bool quits = co_await choice;
            if (quits) co_return GetApp().Quit();
            if (isForced) co_return UseInside();
        }
        GameUpdateManager::Instance()->StartUpdateChecker();
        if (HalvaneHelper::Instance()->HasLoggedOut()) {  // until he goes online again
            isConnected = true;
            co_return Refresh();
        }
        auto login = server.LogIn();
        co_await login;
        if (server.BaseURL != ServerInside) GetApp().Preferences.SetString(LastServer, server.BaseURL);
        CheckUsername();
        if (server.Session.Blocked) {
            GlobalPopup::Display(Localization::GetString("login_blocked"));
        } else {
            auto asking = SaveQuestions::Instance().Ask();
            co_await asking;
        }
    } catch (const PublisherRefusal&) {  // he said why
    } catch (const StrangeServer&) {
        failure = "startup_server_elsewhere";
    } catch (const std::exception& error) {
        Base::Log("StartupScreen").Info("Not connected: {}", error.what());
        const auto* refusal = dynamic_cast<const HttpError*>(&error);
        const bool isRefused = refusal && !refusal->IsNetworkError();
        // The publisher says who plays. That holds while the game's server is away, too.
        if (!isThere && !HalvaneHelper::Instance()->HasLoggedOut())
            server.LogIn().Catch(NoOwner, [](const std::exception&) {});
        failure = isRefused ? "startup_server_refuses" : "startup_no_server";
    }
    if (failure && server.BaseURL != ServerInside) co_return TellFailure(failure);
    isConnected = true;  // campaigns need no server
    Refresh();
}

void StartupScreen::TellFailure(const char* textKey) {
    GlobalPopupConfig popup = MakeQuestion(textKey, "startup_try_again", "startup_use_inside");
    popup.EscapeSaysNo = true;
    AskForServer(std::move(popup));
}

// The next start asks the server again.
void StartupScreen::UseInside() {
    MultiplayerManager::Instance()->PlayWithout();
    Connect();
}

void StartupScreen::ChooseServer() {
    GlobalPopupConfig popup = MakeQuestion("server_choose", "ok", "server_choose_inside");
    popup.HasCloseButton = true;
    popup.CancelButtonCallback = {this, [this] {
                                      MultiplayerManager::Instance()->SetBaseURL(ServerInside);
                                      Connect();
                                  }};
    // Closed without a change, it leads back to where the player came from.
    popup.PopupClosedCallback = {this, [this] {
                                     if (comesFromMenu) SceneSwitcher::Instance()->LoadMenu(MenuState::START);
                                 }};
    AskForServer(std::move(popup));
}

void StartupScreen::AskForServer(GlobalPopupConfig popup) {
    popup.InputPlaceholderText = Localization::GetString("server_placeholder");
    popup.HasInputField = popup.DontCloseOnOk = true;
    popup.OkButtonCallback = {this, [this](const GlobalPopupOutput& output) { UseServer(output); }};
    if (!popup.CancelButtonCallback.IsGiven()) popup.CancelButtonCallback = {this, [this] { UseInside(); }};
    const std::string& current = MultiplayerManager::Instance()->BaseURL;
    GlobalPopup::Display(std::move(popup))
        .inputField->Set(current == ServerInside ? GetApp().Preferences.GetString(LastServer) : current);
}

// The window stays open for another try.
void StartupScreen::UseServer(const GlobalPopupOutput& output) {
    if (!MultiplayerManager::Instance()->SetBaseURL(output.textboxOutput)) {
        const bool isAddress = LooksLikeAddress(output.textboxOutput);
        return output.popUp->SetBodyText(Localization::GetString(isAddress ? "server_invalid" : "server_missing"));
    }
    output.popUp->Destroy();
    Connect();
}

}  // namespace Gushmere::Client
