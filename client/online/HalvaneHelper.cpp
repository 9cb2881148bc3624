#include "client/online/HalvaneHelper.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/popups/Questions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/records/Json.hpp"
#include "engine/net/Http.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

constexpr Base::Log HelperLog("HalvaneHelper");

// ---- Connects the publisher's users with the folders of saves. Saves from before the first login belong to the first
// user.

constexpr const char *Owner = InstallationAccount::OwnerOfSaves, *FolderOf = "saves_of ",
                     *LastInstalled = InstallationAccount::LastInstalled, *LoggedOut = "logged_out";

static bool HasOtherSaveOwner(const std::string& user) {
    const std::string owner = GetRunningApp().Preferences.GetString(Owner, user);
    return owner != user;
}

// Handles an account folder that was copied from another device. The copied account also takes over the saves on this
// device. If both devices have the same campaign, the player is asked when the server's copy of the saves has been
// read.
static bool ImportCopiedAccount(const HalvaneLoginCallback& login) {
    Engine::Preferences& preferences = GetRunningApp().Preferences;
    if (!InstallationAccount::Owns(login)) return false;
    const std::string owner = preferences.GetString(Owner), before = preferences.GetString(LastInstalled, owner);
    const bool isBrought = !owner.empty() && owner == before && owner != login.userId;
    if (isBrought) {
        // Stores the new owner first, so that it isn't lost if the game ends before LastInstalled is stored.
        preferences.SetString(Owner, login.userId);
    }
    preferences.SetString(LastInstalled, login.userId);
    return isBrought;
}

static void SwitchToSavesOf(const std::string& user) {
    Engine::Preferences& preferences = GetRunningApp().Preferences;
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (HasOtherSaveOwner(user)) {
        const std::string formerFolder = FolderOf + preferences.GetString(Owner);
        int folder = preferences.GetInt(FolderOf + user, -1);
        if (folder == -1) {
            folder = saves.AddUser();
            preferences.SetInt(FolderOf + user, folder);
        }
        // Whether the current folder still belongs to the former player. It may already be the new player's if the game
        // was closed during the change.
        const bool isFormers = folder != saves.GetUserID() || !preferences.Has(formerFolder);
        if (isFormers) preferences.SetInt(formerFolder, saves.GetUserID());
        saves.SetUserID(folder);
    }
    if (preferences.GetString(Owner) != user) preferences.SetString(Owner, user);
}

static HalvaneLoginCallback Read(const std::string& result) {
    try {
        return FromJson<HalvaneLoginCallback>(result);
    } catch (const std::exception&) {  // the exception's text isn't logged because it may contain the token
        HelperLog.Error("[HalvaneHelper] The login's answer can't be read ({} bytes).", result.size());
        return {};
    }
}

// ---- Login

Engine::Promise<> HalvaneHelper::ShowLogin() {
    const std::string& wanted = MultiplayerManager::Instance()->BaseURL;
    if (!login.IsSettled() && server == wanted) return login;
    const Engine::Promise<> begun = Begin();
    HalvaneWrapper& publisher = *HalvaneWrapper::Instance();
    publisher.SetEnv(server);
    ++unanswered;
    publisher.Login([this](const std::string& result) {
        unanswered = std::max(0, unanswered - 1);
        // Handles only the answer to the latest login. Earlier answers come from servers that are no longer selected.
        if (unanswered == 0) LoginCallback(result);
    });
    return begun;
}

Engine::Promise<> HalvaneHelper::Begin() {
    if (!login.IsSettled()) login.Reject(AbandonedLoginError());
    server = MultiplayerManager::Instance()->BaseURL;
    const Engine::Promise<> begun = login = {};
    begun
        .Finally(Engine::NoOwner,
                 [this, begun] {
                     bool isLoggedIn = true;
                     try {
                         begun.Take();
                     } catch (const std::exception& error) {
                         HelperLog.Info("[HalvaneHelper] Catch promise exception: {}", error.what());
                         isLoggedIn = false;
                     }
                     HelperLog.Info("[HalvaneHelper] Authentication finally");
                     loginEvent.Raise(*this, isLoggedIn);
                 })
        .Watch();
    return begun;
}

void HalvaneHelper::LoginCallback(const std::string& result) {
    const bool isAsked = !login.IsSettled();
    Engine::Promise<> open = isAsked ? login : Begin();
    // If another account logs in meanwhile, the promise gets the result of that login.
    const auto isLatest = [this, open, number = ++logins] { return number == logins && !open.IsSettled(); };
    const auto logIn = [&] {
        try {
            return LogIn(result);
        } catch (const std::exception& error) {  // thrown if writing to the disk fails
            HelperLog.Error("[HalvaneHelper] Caught exception {}, destroying loadingOverlay", error.what());
            return Engine::Promise<>::Rejected(std::current_exception());
        }
    };
    (isAsked ? logIn() : LoadingOverlay::During(logIn, LongestWait))
        .Then(Engine::NoOwner,
              [open, isLatest]() mutable {
                  if (isLatest()) open.Resolve();
              })
        .Catch(Engine::NoOwner, [open, isLatest](const std::exception&) mutable {
            if (isLatest()) open.Reject(std::current_exception());
        });
}

Engine::Promise<> HalvaneHelper::LogIn(const std::string& result) {
    const HalvaneLoginCallback answer = Read(result);
    HelperLog.Info("[HalvaneHelper] Login result: status {}, {} bytes", answer.status, result.size());
    if (answer.status != HalvaneLoginCallback::STATUS_SUCCESS) {
        HelperLog.Info("[HalvaneHelper] Could not log in to Halvane SDK: status={}", answer.status);
        HelperLog.Info("[HalvaneHelper] Login failed reason: {}", answer.memo);
        const std::string reason =
            answer.memo.empty() ? Localization::GetString("userlogin_required_failed") : Engine::PlainText(answer.memo);
        WaitForCalm().Then(Engine::NoOwner, [reason] { GlobalPopup::Display(reason); });
        return Engine::Promise<>::Rejected(PublisherRefusal("The publisher refuses: " + answer.memo));
    }
    MultiplayerManager& game = *MultiplayerManager::Instance();
    Engine::Promise<> ready = Engine::Promise<>::Resolved();
    const bool isBrought = ImportCopiedAccount(answer);
    if (isBrought && !HalvaneSdkHelper::Instance()->ActiveLogin && InstallationAccount::HasFormer())
        SavefileHelper::Instance()->Announce("account_brought");
    if (isBrought || HasOtherSaveOwner(answer.userId)) {
        playerLeaving.Raise(*this, 0);
        game.LogOut();
        // The former player's saves must not be mixed with the new player's.
        CloudSaver::Instance()->Found = {};
        ready = {};  // a new promise, which is resolved when the open scenes have been saved
        GetRunningApp().MainThread.Post([ready]() mutable { ready.Resolve(); });
    }
    HalvaneSdkHelper::Instance()->TakeLogin(answer);
    AnalyticsFactory::Instance()->LoginEvent();
    SendLoginLogReport(GetAccountName(answer));
    SendLoginDataReport();
    return ready
        .Then(Engine::NoOwner,
              [&game, answer] {
                  SwitchToSavesOf(answer.userId);
                  return game.LogInAs(answer);
              })
        .Then(Engine::NoOwner,
              [] {
                  GetRunningApp().Preferences.Remove(LoggedOut);
                  return CloudSaver::Instance()->ReadCloud();
              })
        .Then(Engine::NoOwner,
              [] {
                  const CloudConflict& found = CloudSaver::Instance()->Found;
                  if (!found.SyncFailed && !found.IsNewer) HelperLog.Info("[HalvaneHelper] Read cloud success");
                  HelperLog.Info("[HalvaneHelper] All Finally");
              })
        .Catch(Engine::NoOwner, [&game](const std::exception& error) {
            const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
            // If the server refuses the account, the player is also logged out in the game.
            if (refusal && !refusal->IsNetworkError()) {
                HelperLog.Info("[HalvaneHelper] Auth failed, clearing session");
                game.LogOut();
            }
            throw;
        });
}

// ---- Logout

bool HalvaneHelper::HasLoggedOut() const { return GetRunningApp().Preferences.Has(LoggedOut); }

void HalvaneHelper::LogoutCallback(const std::string& result) {
    HelperLog.Info("[HalvaneHelper] LogoutCallback: {} bytes", result.size());
    GetRunningApp().MainThread.Post([this] {
        HelperLog.Info("[HalvaneHelper] RunOnMainThread->LogoutCallback");
        GetRunningApp().Preferences.SetInt(LoggedOut, 1);
        HalvaneSdkHelper::Instance()->ActiveLogin.reset();
        MultiplayerManager::Instance()->LogOut();
        if (!login.IsSettled()) login.Reject(AbandonedLoginError());
        logoutEvent.Raise(*this, 0);
    });
}

void HalvaneHelper::QuitCallback(const std::string& result) {
    HelperLog.Info("[HalvaneHelper] QuitCallback: {} bytes", result.size());
    GetRunningApp().MainThread.Post([] {
        HelperLog.Info("[HalvaneHelper] RunOnMainThread->QuitCallback");
        GetRunningApp().Quit();
    });
}

}  // namespace Gushmere::Client
