#include "client/menus/hub/MultiplayerMenu.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/hub/SelectUsername.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MultiplayerMenu);

void MultiplayerMenu::Created() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    // A tab that is on already leads back from what was opened over its page.
    const auto open = [this](Engine::Toggle& tab, Engine::Component& page, auto show) {
        Listen(tab.Changed, [show](auto&, bool on) {
            if (on) show();
        });
        Listen(tab.Clicked, [show, &page] {
            if (!page.GetNode().IsActive()) show();
        });
    };
    open(*lobbyTab, *lobbyMenu, [this] {
        EndIntro();
        ShowPage(*lobbyMenu);
    });
    open(*friendsTab, *friendsMenu, [this] {
        ShowPage(*friendsMenu);
        friendsMenu->Init();
    });
    open(*profileTab, *profileMenu,
         [this] { ShowProfile(MultiplayerManager::Instance()->Session.UserID, username->Text); });
    open(*cosmeticsTab, *cosmeticsMenu, [this] { ShowPage(*cosmeticsMenu); });
    open(*helpTab, *helpMenu, [this] { ShowPage(*helpMenu); });
    Listen(friendsMenu->ProfileWanted,
           [this](auto&, const Person& person) { ShowProfile(person.UserID, person.Name); });
    Listen(friendsMenu->RequestsChanged, [this](auto&, int count) { ShowFriendRequests(static_cast<size_t>(count)); });
    Listen(lobbyMenu->inviteToGame->Clicked,
           [this] { SelectMultiplayerUsername(this, [this] { ShowPage(*customGameMenu); }); });
    Listen(customGameMenu->Started, [this] {
        lobbyMenu->SetFilter({.Waiting = true});  // where the new game waits for its guests
        ShowPage(*lobbyMenu);
    });
    Listen(cosmeticsMenu->Closed, [this] { lobbyTab->Set(true); });
    Listen(cosmeticsMenu->Saved, &MultiplayerMenu::ShowPlayer);
    Listen(lobbyMenu->Refreshed, [this](auto&, int ready) {
        lobbyNotification->SetActive(ready > 0);
        lobbyNotificationCount->Text = std::to_string(ready);
    });
    Listen(helpMenu->Finished, [this] {
        lobbyTab->Set(true);
        lobbyMenu->FindNewSingleGame();
    });
    Listen(exitButton->Clicked, &MultiplayerMenu::Exit);
    Listen(server.ChangeUserEvent, &MultiplayerMenu::ShowPlayer);
    Listen(server.ChangeLoginEvent, [this](auto&, bool isLoggedIn) { isLoggedIn ? ShowPlayer() : Exit(); });
}

void MultiplayerMenu::Enabled() {
    ShowPlayer();
    lobbyNotification->SetActive(false);
    ShowFriendRequests(0);
    cosmeticsMenu->Initialize();
    MultiplayerManager::Instance()
        ->Ask(Endpoints::GetOpenIncommingRequests, {}, {}, {.ShowSpinner = false})
        .Then(this, [this](const std::vector<Models::FriendRequest>& requests) { ShowFriendRequests(requests.size()); })
        .Catch(this, [](const std::exception&) {});  // the lobby tells of a lost connection
    helpMenu->IsFirstTimeTutorial = !SavefileHelper::Instance()->Progress().SeenMultiplayerIntro;
    Engine::Toggle& first = helpMenu->IsFirstTimeTutorial ? *helpTab : *lobbyTab;
    first.On = false;
    first.Set(true);
    ReturnFromReplay();
}

// Whose recording was watched from his profile is shown again.
void MultiplayerMenu::ReturnFromReplay() {
    auto& from = SceneSwitcher::Instance()->PreReplayMenuState;
    if (!from || from->type != MenuReplayState::PROFILE_MENU) return;
    if (from->profileMenuOpenedFrom != ProfileMenuOpenedFrom::MP_MENU) return;
    const PreReplayMenuState state = *std::exchange(from, std::nullopt);
    profileTab->Set(true);
    ShowProfile(state.profileUserID, state.profileUserName);
}

// Whoever goes on to the games has read enough.
void MultiplayerMenu::EndIntro() {
    if (!std::exchange(helpMenu->IsFirstTimeTutorial, false)) return;
    SavefileHelper::Instance()->Progress().SeenMultiplayerIntro = true;
    SavefileHelper::Instance()->SaveProgress();
}

std::array<Engine::Component*, 6> MultiplayerMenu::GetPages() const {
    return {&*lobbyMenu, &*friendsMenu, &*profileMenu, &*cosmeticsMenu, &*helpMenu, &*customGameMenu};
}

void MultiplayerMenu::ShowPage(Engine::Component& page) {
    for (Engine::Component* one : GetPages()) one->GetNode().SetActive(one == &page);
}

void MultiplayerMenu::ShowProfile(int userID, const std::string& name) {
    ShowPage(*profileMenu);
    profileMenu->ShowPlayer(userID, name);
}

void MultiplayerMenu::ShowFriendRequests(size_t count) {
    friendsNotification->SetActive(count > 0);
    friendsNotificationCount->Text = std::to_string(count);
}

void MultiplayerMenu::ShowPlayer() {
    const LoginSession& session = MultiplayerManager::Instance()->Session;
    username->Text = session.Username.empty() ? Localization::GetString("lobby_you") : session.Username;
    friendCode->Text = session.FriendCode;
    playerPortrait->UpdateCosmetics(session.UserID);
}

void MultiplayerMenu::Exit() {
    GetNode().SetActive(false);
    Closed.Raise(*this, 0);
}

}  // namespace Gushmere::Client
