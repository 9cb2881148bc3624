#include "client/menus/hub/MultiplayerMenu.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/menus/hub/LobbyTexts.hpp"
#include "client/menus/hub/SelectUsername.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MultiplayerMenu);

// Requests the notice that an AI has taken the player's seat. The server repeats the notice until a request with
// `hasSeen` confirms it.
static Engine::Promise<Models::AFKNotice> RequestAFKNotice(bool hasSeen) {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    return server.Ask(Endpoints::GetAFKNotice,
                      {{"id", std::to_string(server.Session.UserID)}, {"seen", hasSeen ? "1" : "0"}}, {},
                      {.ShowSpinner = false});
}

void MultiplayerMenu::Created() {
    ListenToTabs();
    ListenToPages();
    Listen(exitButton->Clicked, &MultiplayerMenu::GoBack);
    Listen(logOutButton->Clicked, &MultiplayerMenu::LogOut);
    GetNode().Require<DeactivateWithEscape>().Close = [this] { GoBack(); };
    const auto showUser = [this] {
        ShowPlayer();
        cosmeticsMenu->ShowUser();
    };
    MultiplayerManager& server = *MultiplayerManager::Instance();
    Listen(server.ChangeUserEvent, showUser);
    Listen(server.ChangeLoginEvent, [this, showUser](auto&, bool isLoggedIn) { isLoggedIn ? showUser() : Exit(); });
}

void MultiplayerMenu::ListenToTabs() {
    // Clicking the active tab returns from a sub-page to the tab's own page.
    const auto open = [this](Engine::Toggle& tab, Engine::Component& page, const char* event, auto show) {
        Listen(tab.Changed, [show, event](auto&, bool on) {
            if (!on) return;
            if (*event) AnalyticsFactory::Instance()->CustomEvent(event, "", "");
            show();
        });
        Listen(tab.Clicked, [show, &page] {
            if (!page.GetNode().IsActive()) show();
        });
    };
    open(*lobbyTab, *lobbyMenu, "", [this] { ShowPage(*lobbyMenu); });
    open(*friendsTab, *friendsMenu, "open_friends_list", [this] {
        ShowPage(*friendsMenu);
        friendsMenu->Init();
    });
    open(*profileTab, *profileMenu, "open_player_profile_self",
         [this] { ShowProfile(MultiplayerManager::Instance()->Session.UserID, username->Text); });
    open(*cosmeticsTab, *cosmeticsMenu, "open_character_customization", [this] { ShowPage(*cosmeticsMenu); });
    open(*helpTab, *helpMenu, "open_mp_help", [this] { ShowPage(*helpMenu); });
}

void MultiplayerMenu::ListenToPages() {
    Listen(friendsMenu->ProfileWanted, [this](auto&, const Person& person) {
        ShowProfile(person.UserID, person.Name);
        cameFrom = &*friendsMenu;
    });
    Listen(friendsMenu->RequestsChanged, [this](auto&, int count) { ShowFriendRequests(static_cast<size_t>(count)); });
    Listen(lobbyMenu->inviteToGame->Clicked, [this] {
        const auto open = [this] { ShowPage(*customGameMenu, &*lobbyMenu); };
        // On the internal server, the player doesn't need a user name.
        const bool isAlone = MultiplayerManager::Instance()->BaseURL == InternalServerAddress;
        isAlone ? open() : SelectMultiplayerUsername(this, open);
    });
    Listen(lobbyMenu->InviteAgain, [this](auto&, const LobbyNote::Invite& invite) {
        ShowPage(*customGameMenu, &*lobbyMenu);
        customGameMenu->Repeat(invite);
    });
    Listen(customGameMenu->Started, [this] {
        lobbyMenu->SetFilter({.Waiting = true});  // shows the new game, which is waiting for its guests
        readyWhenInvited = lobbyMenu->GetGames().NumReady;
        lobbyMenu->GetAndShowGamesList();
        // Returns to the list of games, unless the player has already opened another page.
        if (customGameMenu->GetNode().IsActive()) ShowPage(*lobbyMenu);
    });
    Listen(cosmeticsMenu->Closed, &MultiplayerMenu::Exit);
    Listen(cosmeticsMenu->Saved, &MultiplayerMenu::ShowPlayer);
    Listen(lobbyMenu->Refreshed, [this](auto&, int ready) {
        lobbyNotification->SetActive(ready > 0);
        lobbyNotificationCount->Text = std::to_string(ready);
        if (ready <= readyWhenInvited) return;
        // A game has become ready since the invitations were sent. Ignores further games until the player sends new
        // invitations.
        readyWhenInvited = INT_MAX;
        if (lobbyMenu->GetGames().Filter.Waiting) lobbyMenu->SetFilter({});
    });
    Listen(helpMenu->Finished, [this] {
        ShowIntro(false);
        lobbyTab->Set(true);
        SavefileHelper::Instance()->Progress().SeenMultiplayerIntro = true;
        SavefileHelper::Instance()->SaveProgress();
    });
}

void MultiplayerMenu::Enabled() {
    ShowPlayer();
    lobbyNotification->SetActive(false);
    ShowFriendRequests(0);
    cosmeticsMenu->Initialize();
    RequestAFKNotice(false)
        .Then(this, [this](const Models::AFKNotice& notice) { ShowAFKNotice(notice); })
        .Catch(this, [](const std::exception&) {});
    ShowIntro(!SavefileHelper::Instance()->Progress().SeenMultiplayerIntro);
    Engine::Toggle& first = helpMenu->IsFirstTimeTutorial ? *helpTab : *lobbyTab;
    first.On = false;
    first.Set(true);
    ReturnFromReplay();
    RequestNews();
}

void MultiplayerMenu::Update() {
    constexpr float RefreshSeconds = 12;
    if (GetApp().GetWallTime() - newsRequestedAt > RefreshSeconds) RequestNews();
}

// Updates the numbers on the tabs, such as the number of friend requests. Open pages update themselves.
void MultiplayerMenu::RequestNews() {
    newsRequestedAt = GetApp().GetWallTime();
    if (!lobbyMenu->GetNode().IsActive()) lobbyMenu->Refresh();
    if (!friendsMenu->GetNode().IsActive()) LoadFriendRequests();
}

void MultiplayerMenu::LoadFriendRequests() {
    MultiplayerManager::Instance()
        ->Ask(Endpoints::GetOpenIncommingRequests, {}, {}, {.ShowSpinner = false})
        .Then(this, [this](const std::vector<Models::FriendRequest>& requests) { ShowFriendRequests(requests.size()); })
        // Errors are ignored here, because the list of games reports a lost connection.
        .Catch(this, [](const std::exception&) {});
}

// Reopens the profile from which the player has watched a recording.
void MultiplayerMenu::ReturnFromReplay() {
    const auto from = SceneSwitcher::Instance()->HandOver.PreReplayMenuState.TakeIf([](const auto& page) {
        return page.type == MenuReplayState::PROFILE_MENU &&
               page.profileMenuOpenedFrom == ProfileMenuOpenedFrom::MP_MENU;
    });
    if (!from) return;
    profileTab->Set(true);
    ShowProfile(from->profileUserID, from->profileUserName);
}

// Starts or ends the introduction for new players, who first read the help without the other pages.
void MultiplayerMenu::ShowIntro(bool isShown) {
    helpMenu->IsFirstTimeTutorial = isShown;
    for (const auto& node : objectsToDisableForTutorial) node->SetActive(!isShown);
}

std::array<Engine::Component*, 6> MultiplayerMenu::GetPages() const {
    return {&*lobbyMenu, &*friendsMenu, &*profileMenu, &*cosmeticsMenu, &*helpMenu, &*customGameMenu};
}

void MultiplayerMenu::ShowPage(Engine::Component& page, Engine::Component* from) {
    cameFrom = from;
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

// Tells the player that an AI has taken their seat, because they kept the other players waiting.
void MultiplayerMenu::ShowAFKNotice(const Models::AFKNotice& notice) {
    const bool isTold = std::exchange(MultiplayerCampaign::Instance()->HasAnnouncedLostSeat, false);
    if (!notice.HasAFKNotice) return;
    const auto confirm = [] { RequestAFKNotice(true).Catch(Engine::NoOwner, [](const std::exception&) {}); };
    if (isTold) return confirm();
    const std::string penalty = DescribeLeavePenalty({notice.AmountOfGamesLeft, notice.LeaverQueueLeftCount,
                                                      notice.BannedLeftCount, notice.UnbanTime, notice.NormalQueueTime},
                                                     DateTime::Now());
    GlobalPopupConfig config;
    config.HeaderText = Localization::GetString("mp_leave_game_header_afk");
    config.BodyText = Localization::GetString("mp_lost_seat") + (penalty.empty() ? "" : "<br><br>" + penalty);
    config.HasCloseButton = true;
    config.PopupClosedCallback = {Engine::NoOwner, confirm};
    GlobalPopup::Display(std::move(config));
}

void MultiplayerMenu::LogOut() {
    GlobalPopupConfig question =
        GlobalPopupConfig::Question(Localization::GetString("profilemenu_log_out_ask"), "profilemenu_log_out");
    question.OkButtonCallback = {this, [] { HalvaneHelper::Instance()->LogoutCallback(""); }};
    GlobalPopup::Display(std::move(question));
}

void MultiplayerMenu::GoBack() {
    if (customGameMenu->GetNode().IsActive() && customGameMenu->GoBack()) return;
    if (cameFrom) return ShowPage(*cameFrom);
    cosmeticsMenu->CloseMenu();  // closes the menu, but first asks about unsaved changes on any page
}

void MultiplayerMenu::Exit() {
    GetNode().SetActive(false);
    Closed.Raise(*this, 0);
}

}  // namespace Gushmere::Client
