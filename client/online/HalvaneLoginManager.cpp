#include "client/online/HalvaneLoginManager.hpp"

#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {

HalvaneLoginManager::HalvaneLoginManager() { Base::Log("LoginManager").Info("Using HalvaneLoginManager"); }

bool HalvaneLoginManager::LoggedIn() const { return MultiplayerManager::Instance()->LoggedIn(); }

Engine::Promise<> HalvaneLoginManager::CheckUsername() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    return server.Ask(Endpoints::GetAllowedUsername, {}, {}, InBackground)
        .Then(Engine::NoOwner,
              [&server](bool isAllowed) {
                  server.IsAllowedUsername = isAllowed;
                  if (isAllowed) return Engine::Promise<>::Resolved();
                  return server.Ask(Endpoints::RequestNumericUsername, {}, {}, InBackground)
                      .Then(Engine::NoOwner, [&server] {
                          return server.RefreshSession();  // the session also contains the player's name
                      });
              })
        .Catch(Engine::NoOwner, [](const std::exception& error) {
            Base::Log("LoginManager").Info("The server didn't provide a name: {}", error.what());
        });
}

// Waits for a login, but only for a limited time for its server. A slower login goes on in the background, so that the
// player can go online later.
static Engine::Promise<> WaitForLogin(const Engine::Promise<>& login) {
    login.Watch();
    return PromiseTimer::Instance()->WaitUntil(Engine::NoOwner, [login, waited = 0.f](const auto& time) mutable {
        if (login.IsSettled()) return login.Take(), true;
        const MultiplayerManager& server = *MultiplayerManager::Instance();
        const bool isPlayersTurn = server.RequestCount == 0 || GlobalPopup::IsAnyOpen();
        if (!isPlayersTurn) waited += time.deltaTime;
        if (waited < LongestWait) return false;
        if (server.LoggedIn()) return true;  // only the saves aren't there yet
        throw Engine::HttpError("The login takes too long.", {.Body = "", .Failure = Engine::HttpFailure::TimedOut});
    });
}

Engine::Promise<bool> HalvaneLoginManager::CheckLoginThenLogin() {
    if (LoggedIn()) return Engine::Promise<bool>::Resolved(true);
    return LoadingOverlay::During([] {
               return WaitForLogin(MultiplayerManager::Instance()->LogIn().Then(Engine::NoOwner, CheckUsername));
           })
        .Catch(
            Engine::NoOwner,
            [](const std::exception& error) {
                // No message is needed if the publisher has told the reason, or if the player has decided otherwise.
                if (dynamic_cast<const PublisherRefusal*>(&error) || dynamic_cast<const AbandonedLoginError*>(&error))
                    return;
                if (NoConnectionPopup::ShowIfNetworkError(error)) return;
                GlobalPopup::Display(Localization::GetString("userlogin_required_failed"));
            })
        .Then(Engine::NoOwner, [this] { return LoggedIn(); });
}

Engine::Promise<bool> HalvaneLoginManager::CheckLoginThenPrompt(const std::string& message) {
    if (LoggedIn()) return Engine::Promise<bool>::Resolved(true);
    Engine::Promise<bool> answer;
    GlobalPopupConfig notice = GlobalPopupConfig::Notice(message);
    notice.HasCloseButton = true;
    notice.PopupClosedCallback = {Engine::NoOwner, [answer]() mutable { answer.Resolve(false); }};
    GlobalPopup::Display(std::move(notice));
    return answer;
}

Engine::Promise<bool> DefaultLoginManager::CheckLoginThenLogin() {
    if (LoggedIn()) return Engine::Promise<bool>::Resolved(true);
    return openLoginMenu().Then(Engine::NoOwner, [](bool isLoggedIn) {
        if (!isLoggedIn) GlobalPopup::Display(Localization::GetString("userlogin_required_failed"));
        return isLoggedIn;
    });
}

}  // namespace Gushmere::Client
