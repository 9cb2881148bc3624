#include "client/app/ServerConnection.hpp"

#include <algorithm>
#include <utility>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/GameUpdateManager.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/popups/Questions.hpp"
#include "client/foundation/running/QuitButton.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/online/HalvaneLoginManager.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "engine/net/Http.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

using namespace Engine;

constexpr Base::Log StartLog("StartupScreen");
constexpr const char* LastServer = "last_server";  // the preference that stores the last external server's address

static GlobalPopupConfig MakeUpdateQuestion(bool isForced) {
    return isForced ? GlobalPopupConfig::Question(Localization::GetString("startup_newer_version"), "startup_quit",
                                                  "startup_use_inside")
                    : GlobalPopupConfig::Question(Localization::GetString("startup_newer_exists"), "startup_quit",
                                                  "startup_update_later");
}

// Returns whether the text can be completed to a valid web address. For example, "my house" can't.
static bool LooksLikeAddress(const std::string& typed) {
    const std::string address = NormalizeServerAddress(typed);
    const size_t scheme = address.find("://");
    return scheme != std::string::npos && IsValidUrl("https" + address.substr(scheme));
}

static void KeepVersion(const Models::GameVersion& newest) {
    Versions::Instance()->ServerGameVersion = newest.MajorVersion;
    // The publisher's reports must contain the server's name.
    HalvaneSdkHelper::Instance()->ServerName = newest.ServerName;
    HalvaneSdkHelper::Instance()->ServerID = newest.ServerID;
}

// Returns the key of the text that explains why the game couldn't be connected.
static const char* ExplainFailure(const std::exception& error, bool isThere) {
    StartLog.Info("[StartupScreen] Caught cloud sync exception: {}", error.what());
    const auto* refusal = dynamic_cast<const HttpError*>(&error);
    if (isThere && refusal && !refusal->IsNetworkError()) return "startup_server_refuses";
    if (!isThere) StartLog.Info("[StartupScreen] No network connection");
    StartLog.Info("[StartupScreen] Could not connect to server, going into offline mode!");
    return "startup_no_server";
}

// Returns whether the player can be asked about the server. During an online game, the answer could end it.
static bool CanAskAboutServer() { return IsCalm() && !GameKind::Now().NeedsServer(); }

ServerConnection& ServerConnection::Instance() {
    return GetOrAddComponent<ServerConnection>(GetRunningApp().GetOverlay().GetRoot());
}

std::string ServerConnection::GetServerButtonText() {
    const std::string& address = MultiplayerManager::Instance()->BaseURL;
    if (address == InternalServerAddress) return Localization::GetString("server_join");
    return PlainText(address.substr(address.find("//") + 2));
}

void ServerConnection::Created() {
    HalvaneHelper& helper = *HalvaneHelper::Instance();
    Listen(helper.loginEvent,
           [](auto&, bool isLoggedIn) { StartLog.Info("[StartupScreen] halvaneLoginCallback({})", isLoggedIn); });
    Listen(helper.logoutEvent, [] { LeaveGame(SceneNames::StartupSceneName); });
    Listen(helper.playerLeaving, [this] {
        GlobalPopup::CloseQuestions();
        LeaveGame(SceneNames::MenuSceneName);
        Connect();
    });
}

// Opens another scene, unless the player is in the start screen. An open level saves itself when it is closed.
void ServerConnection::LeaveGame(const char* nextScene) {
    if (GetRunningApp().FindScene(SceneNames::StartupSceneName)) return;
    if (GetRunningApp().FindScene(SceneNames::TownSceneName)) CampaignManager::Instance()->SaveCurrentCampaign(false);
    SceneSwitcher::Instance()->ShowStartupSequence = false;
    SceneSwitcher::Instance()->LoadScene(nextScene);
}

void ServerConnection::AskForOtherServer() {
    asksForServer = true;
    SceneSwitcher::Instance()->LoadStartupScreen(false);
}

void ServerConnection::EnterStartScreen() {
    comesFromMenu = std::exchange(asksForServer, false);
    if (!comesFromMenu) return Connect();
    SetSettled(true);  // there is nothing to wait for until the player has chosen a server
    ChooseServer();
}

void ServerConnection::SetSettled(bool isDone) {
    isSettled = isDone;
    Changed.Raise(*this, 0);
}

void ServerConnection::Connect() {
    connecting.Stop();
    waiting.Stop();
    comesFromMenu = false;
    CloudSaver::Instance()->Found.SyncFailed = false;  // the saves are read again after the login
    SetSettled(false);
    connecting = StartRoutine(ConnectToServer());
    waiting = StartRoutine(LimitWait());
}

// Makes the start button available even if the server is slow. The time during which the player reads a question
// doesn't count.
Routine ServerConnection::LimitWait() {
    constexpr float MostSeconds = 10;
    for (float waited = 0; waited < MostSeconds; waited += GlobalPopup::IsAnyOpen() ? 0 : GetClock().RealDelta)
        co_await NextFrame{};
    SetSettled(true);
}

Routine ServerConnection::ConnectToServer() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    server.ForgetIdentities();
    const char* failure = nullptr;
    bool isThere = false;
    try {
        StartLog.Info("[StartupScreen] Get latest game version");
        const Versions& versions = *Versions::Instance();
        auto asked = server.Ask(Endpoints::GetLatestGameVersion, {{"platform", versions.Platform}}, {}, InBackground);
        const std::optional<Models::GameVersion> answer = co_await asked;
        isThere = true;
        StartLog.Info("[StartupScreen] Version request done");
        StartLog.Info("[StartupScreen] Has network connection");
        const HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
        const Models::GameVersion newest =
            answer.value_or(Models::GameVersion{0, 0, publisher.ServerID, publisher.ServerName});
        KeepVersion(newest);
        if (versions.GameVersion < std::max(newest.MajorVersion, newest.PlatformVersion)) {
            const bool isForced = versions.GameVersion < newest.MajorVersion;
            StartLog.Info("[StartupScreen] Has newer version ({},{})", newest.MajorVersion, newest.PlatformVersion);
            co_await Until{CanAskAboutServer};
            auto choice = AskPlayer(*this, MakeUpdateQuestion(isForced));
            const bool quits = co_await choice;
            if (quits) {
                QuitButton::Instance()->Go();
                co_return SetSettled(true);  // the player may have decided to stay
            }
            if (isForced) co_return UseInternalServer();
        }
        GameUpdateManager::Instance()->StartUpdateChecker();
        // After a logout, don't log in until the player goes online again.
        if (HalvaneHelper::Instance()->HasLoggedOut()) co_return SetSettled(true);
        Routine login = LogIn();
        co_await login;
    } catch (const PublisherRefusal&) {  // no message here: the publisher has already shown the reason
    } catch (const UnansweredError&) {   // the player has chosen another server instead of answering
    } catch (const AbandonedLoginError&) {
    } catch (const UnknownServerError&) {
        failure = "startup_server_elsewhere";
    } catch (const std::exception& error) {
        failure = ExplainFailure(error, isThere);
        // Logs in at the publisher even if the game's server isn't available, because the account determines the
        // player's saves.
        if (!isThere && !HalvaneHelper::Instance()->HasLoggedOut())
            server.LogIn().Catch(NoOwner, [](const std::exception&) {});
    }
    // The start button is available without a server, because single-player campaigns need none.
    if (!failure || server.BaseURL == InternalServerAddress) co_return SetSettled(true);
    const std::string token = server.Session.Token;
    co_await Until{[] { return CanAskAboutServer() && !GlobalPopup::IsAnyOpen(); }};
    if (server.LoggedIn() && server.Session.Token != token) co_return SetSettled(true);  // a later login has succeeded
    GlobalPopupConfig popup =
        GlobalPopupConfig::Question(Localization::GetString(failure), "startup_try_again", "startup_use_inside");
    popup.EscapeCancels = true;
    AskForServer(std::move(popup));
}

// Logs in, then asks the player about the saves that have come from the server.
Routine ServerConnection::LogIn() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    if (!server.LoggedIn()) StartLog.Info("[StartupScreen] Not logged in");
    auto login = server.LogIn();
    co_await login;
    if (server.BaseURL != InternalServerAddress) GetApp().Preferences.SetString(LastServer, server.BaseURL);
    auto naming = HalvaneLoginManager::CheckUsername();
    co_await Until{IsCalm};
    if (server.Session.Blocked) {
        GlobalPopup::Display(Localization::GetString("login_blocked"));
    } else {
        const CloudConflict& found = CloudSaver::Instance()->Found;
        if (found.NeedsChoice()) StartLog.Info("[StartupScreen] Cloud conflict: displaying popup");
        if (!found.HasMessage()) StartLog.Info("[StartupScreen] Cloud sync successful");
        auto asking = SaveQuestions::Instance().Ask();
        co_await asking;
    }
    co_await naming;
}

// Uses the internal server until the game ends. The next start uses the chosen server again.
void ServerConnection::UseInternalServer() {
    MultiplayerManager::Instance()->PlayWithoutServer();
    Connect();
}

void ServerConnection::ChooseServer() {
    GlobalPopupConfig popup =
        GlobalPopupConfig::Question(Localization::GetString("server_choose"), "ok", "server_choose_inside");
    popup.HasCloseButton = true;
    popup.CancelButtonCallback = {this, [this] {
                                      MultiplayerManager::Instance()->SetBaseURL(InternalServerAddress);
                                      Connect();
                                  }};
    // If the window is closed without choosing a server, the player returns to the previous scene.
    popup.PopupClosedCallback = {this, [this] {
                                     if (comesFromMenu) SceneSwitcher::Instance()->LoadMenu(MenuState::START);
                                 }};
    AskForServer(std::move(popup));
}

void ServerConnection::AskForServer(GlobalPopupConfig popup) {
    popup.InputPlaceholderText = Localization::GetString("server_placeholder");
    popup.HasInputField = popup.DontCloseOnOk = true;
    popup.OkButtonCallback = {this, [this](const GlobalPopupOutput& output) { UseServer(output); }};
    if (!popup.CancelButtonCallback.HasAction()) popup.CancelButtonCallback = {this, [this] { UseInternalServer(); }};
    const std::string& current = MultiplayerManager::Instance()->BaseURL;
    serverPopup = GlobalPopup::Display(std::move(popup));
    serverPopup->inputField->Set(current == InternalServerAddress ? GetApp().Preferences.GetString(LastServer)
                                                                  : current);
}

// Uses the address that the player has typed. The window stays open if the address must be corrected.
void ServerConnection::UseServer(const GlobalPopupOutput& output) {
    if (!MultiplayerManager::Instance()->SetBaseURL(output.textboxOutput)) {
        const bool isAddress = LooksLikeAddress(output.textboxOutput);
        return output.popUp->SetBodyText(Localization::GetString(isAddress ? "server_invalid" : "server_missing"));
    }
    output.popUp->Destroy();
    Connect();
}

}  // namespace Gushmere::Client
