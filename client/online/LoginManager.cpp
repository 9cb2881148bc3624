#include "client/online/LoginManager.hpp"

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/online/MultiplayerManager.hpp"

namespace Gushmere::Client {

bool LoginManager::LoggedIn() const { return MultiplayerManager::Instance()->LoggedIn(); }

Engine::Promise<bool> LoginManager::CheckLoginThenLogin() {
    if (LoggedIn()) return Engine::Promise<bool>::Resolved(true);
    return LoadingOverlay::During([] { return MultiplayerManager::Instance()->LogIn(); })
        .Catch(Engine::NoOwner,
               [](const std::exception& error) {
                   // No message is needed, because the publisher has already told the player the reason.
                   if (dynamic_cast<const PublisherRefusal*>(&error)) return;
                   if (NoConnectionPopup::ShowIfNetworkError(error)) return;
                   GlobalPopup::Display(Localization::GetString("userlogin_required_failed"));
               })
        .Then(Engine::NoOwner, [this] { return LoggedIn(); });
}

}  // namespace Gushmere::Client
