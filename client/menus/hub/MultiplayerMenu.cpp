#include "client/menus/hub/MultiplayerMenu.hpp"

#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MultiplayerMenu);

void MultiplayerMenu::Created() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    const auto open = [this](Engine::Toggle& tab, Engine::Component& page) {
        Listen(tab.Changed, [this, &page](auto&, bool on) {
            if (on) ShowPage(page);
        });
    };
    open(*lobbyTab, *lobbyMenu);
    open(*helpTab, *helpMenu);
    Listen(lobbyMenu->Refreshed, [this](auto&, int ready) {
        lobbyNotification->SetActive(ready > 0);
        lobbyNotificationCount->Text = std::to_string(ready);
    });
    Listen(helpMenu->Finished, [this] {
        SavefileHelper::Instance()->Progress().SeenMultiplayerIntro = true;
        SavefileHelper::Instance()->SaveProgress();
        helpMenu->IsFirstTimeTutorial = false;
        lobbyTab->Set(true);
    });
    Listen(exitButton->Clicked, &MultiplayerMenu::Exit);
    Listen(server.ChangeUserEvent, &MultiplayerMenu::ShowPlayer);
    Listen(server.ChangeLoginEvent, [this](auto&, bool isLoggedIn) { isLoggedIn ? ShowPlayer() : Exit(); });
}

void MultiplayerMenu::Enabled() {
    ShowPlayer();
    lobbyNotification->SetActive(false);
    helpMenu->IsFirstTimeTutorial = !SavefileHelper::Instance()->Progress().SeenMultiplayerIntro;
    Engine::Toggle& first = helpMenu->IsFirstTimeTutorial ? *helpTab : *lobbyTab;
    first.On ? ShowPage(helpMenu->IsFirstTimeTutorial ? static_cast<Engine::Component&>(*helpMenu) : *lobbyMenu)
             : first.Set(true);
}

void MultiplayerMenu::ShowPage(Engine::Component& page) {
    for (Engine::Component* one : std::initializer_list<Engine::Component*>{&*lobbyMenu, &*helpMenu}) {
        one->GetNode().SetActive(one == &page);
    }
}

void MultiplayerMenu::ShowPlayer() {
    const LoginSession& session = MultiplayerManager::Instance()->Session;
    username->Text = session.Username.empty() ? Localization::GetString("lobby_you") : session.Username;
    friendCode->Text = session.FriendCode;
}

void MultiplayerMenu::Exit() {
    GetNode().SetActive(false);
    Closed.Raise(*this, 0);
}

}  // namespace Gushmere::Client
