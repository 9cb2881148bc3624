#include "client/foundation/displays/Displays.hpp"

#include <fmt/format.h>

#include "client/app/Versions.hpp"
#include "client/foundation/helpers/Edition.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(VersionDisplay);
ENGINE_COMPONENT(PlatformVersionDisplay);
ENGINE_COMPONENT(HalvaneChannelDisplay);
ENGINE_COMPONENT(ConnectionStringDisplay);
ENGINE_COMPONENT(DebugUser);

namespace {

void Write(const Engine::Component& display, std::string text) {
    if (auto* label = display.GetNode().Get<Engine::Label>()) label->Text = std::move(text);
}

}  // namespace

void VersionDisplay::Start() { Write(*this, "v" + std::string(ApplicationVersion)); }

void PlatformVersionDisplay::Start() {
    if (const Versions* versions = Versions::Instance())
        Write(*this, fmt::format("{}-{}-{}", versions->Platform, versions->GameVersion, versions->ReplayVersion));
}

void HalvaneChannelDisplay::Update() { Write(*this, HalvaneSdkHelper::ChannelNumber); }

void ConnectionStringDisplay::Update() {
    if (const auto* server = MultiplayerManager::Instance()) Write(*this, server->HalvaneServerIdentifier);
}

void DebugUser::Update() {
    using Engine::Key;
    const Engine::Input& input = GetApp().Input;
    if (input.IsDown(Key::LeftCtrl) && input.IsDown(Key::LeftAlt) && input.IsDown(Key::U)) panel->SetActive(true);
    const MultiplayerManager* server = MultiplayerManager::Instance();
    if (!panel->IsActive() || !server) return;
    const LoginSession& session = server->Session;
    display->Rich = false;
    display->Text = fmt::format(
        "BaseURL: {}\nLoggedIn: {}\nRequestCount: {}\nHasSubmittedChallenge: {}\nSession:\n"
        "Username: {}\nUserID: {}\nExpiration: {}\nBlocked: {}\nIsAdmin: {}\nFriendCode: {}",
        server->BaseURL, server->LoggedIn, server->RequestCount, server->HasSubmittedChallenge, session.Username,
        session.UserID, session.Expiration.ToText(), session.Blocked, session.IsAdmin, session.FriendCode);
}

}  // namespace Gushmere::Client
