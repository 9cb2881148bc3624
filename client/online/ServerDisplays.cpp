#include "client/online/ServerDisplays.hpp"

#include <fmt/format.h>

#include "client/online/MultiplayerManager.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(DebugUser);
ENGINE_COMPONENT(EnableIfAdmin);

// Shows the number of the publisher's server in the Label of the same node, or 0 for any other server.
class ConnectionStringDisplay : public Engine::Component {
public:
    void Update() override {
        const auto* server = MultiplayerManager::Instance();
        auto* label = GetNode().Get<Engine::Label>();
        if (server && label) label->Text = server->HalvaneServerIdentifier;
    }
};
ENGINE_COMPONENT(ConnectionStringDisplay);

void DebugUser::Update() {
    using Engine::Key;
    const Engine::Input& input = GetApp().Input;
    if (input.IsDown(Key::LeftCtrl) && input.IsDown(Key::LeftAlt) && input.IsDown(Key::U)) panel->SetActive(true);
    MultiplayerManager* server = MultiplayerManager::Instance();
    if (!panel->IsActive() || !server) return;
    if (server->Session.IsAdmin && input.WentDown(Key::A)) server->SetAdminMode(!server->AdminModeActive);
    const LoginSession& session = server->Session;
    display->Rich = false;
    display->Text = fmt::format(
        "BaseURL: {}\nLoggedIn: {}\nRequestCount: {}\nHasSubmittedChallenge: {}\nSession:\n"
        "Username: {}\nUserID: {}\nExpiration: {}\nBlocked: {}\nIsAdmin: {}\nAdminModeActive (A): {}\nFriendCode: {}",
        server->BaseURL, server->LoggedIn(), server->RequestCount, server->HasSubmittedChallenge, session.Username,
        session.UserID, session.Expiration.ToText(), session.Blocked, session.IsAdmin, server->AdminModeActive,
        session.FriendCode);
}

void EnableIfAdmin::Created() {
    Refresh();
    if (auto* server = MultiplayerManager::Instance()) Listen(server->AdminModeChangedEvent, &EnableIfAdmin::Refresh);
}

void EnableIfAdmin::Refresh() {
    const MultiplayerManager* server = MultiplayerManager::Instance();
    GetNode().SetActive(server && server->LoggedIn() && server->UserIsAdmin());
}

}  // namespace Gushmere::Client
