#include "client/menus/people/FriendsList.hpp"

#include <algorithm>

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FriendsList);

void FriendsList::Created() {
    Listen(searchInput->Changed, &FriendsList::OnSearchInputChanged);
    Listen(searchInput->Ended, &FriendsList::SearchFriend);
    Listen(searchButton->Clicked, [this] {
        if (!searchInput->Text.empty()) return SearchFriend();
        GetApp().Pointers.Select(&*searchInput);
        ShowError(Localization::GetString("friends_search_empty"));
    });
    Listen(addFriendFriendCodeButton->Clicked, &FriendsList::OpenFriendCodeAddPopup);
    Listen(blockFriendRequestsToggle->Changed, &FriendsList::OnBlockFriendRequestValueChange);
}

void FriendsList::Init() {
    rows = {};
    invite = {};
    Begin();
}

void FriendsList::InitForInvite(Invite chosen, std::vector<int> invitedIDs) {
    rows = {};
    rows.InvitesToGame = true;
    rows.Invited = std::move(invitedIDs);
    invite = std::move(chosen);
    Begin();
}

void FriendsList::Begin() {
    isKnown = false;
    for (const auto& node : objectsToHideForInvite) node->SetActive(!rows.InvitesToGame);
    for (const auto& node : objectsToShowForInvite) node->SetActive(rows.InvitesToGame);
    friendCodeSearchPopup->GetNode().SetActive(false);
    blockFriendRequestsToggle->On = rows.HidesIncoming = Settings::BlocksFriendRequests.IsOn();
    const LoginSession& session = MultiplayerManager::Instance()->Session;
    rows.OwnName = session.Username;
    ownCode->Text = session.FriendCode;
    RefreshFriendsAndRequests();
}

// Requests the friends and friend requests. The existing rows stay until the new data has arrived.
void FriendsList::RefreshFriendsAndRequests() {
    errorString->Text.clear();
    searchInput->Text.clear();
    rows.Search.clear();
    rows.HasSearched = hasPendingSearch = false;
    ++searches;
    RequestPeople(true);
    Show();
}

// Updates the list regularly, because other players send requests and answers.
void FriendsList::Update() {
    constexpr float RefreshSeconds = 8;
    if (GetApp().GetWallTime() - refreshed > RefreshSeconds && waiting == 0) RequestPeople(false);
}

void FriendsList::RequestPeople(bool isRequestedByPlayer) {
    refreshed = GetApp().GetWallTime();
    waiting = 0;
    ++refreshes;
    const auto ifLatest = IfUnchanged(refreshes);
    const auto ask = [this, ifLatest, isRequestedByPlayer](const auto& endpoint, auto FriendRows::*answers) {
        ++waiting;
        const auto keep = [this, answers, &endpoint](const auto& answer) {
            rows.*answers = answer;
            isKnown |= endpoint.Path == Endpoints::GetFriends.Path;
        };
        const auto asked = MultiplayerManager::Instance()
                               ->Ask(endpoint, {}, {}, {.ShowSpinner = isRequestedByPlayer})
                               .Then(this, ifLatest(keep));
        // Some servers answer that nothing was found if the list is empty.
        OnNotFound(asked, this, ifLatest([keep] { keep(std::decay_t<decltype(FriendRows().*answers)>()); }))
            .Catch(this, ifLatest([this, isRequestedByPlayer](const std::exception& error) {
                       if (isRequestedByPlayer) Tell(error);
                   }))
            .Finally(this, ifLatest([this, isRequestedByPlayer] {
                         if (--waiting == 0 || isRequestedByPlayer) Show();
                     }));
    };
    if (!rows.InvitesToGame) {
        ask(Endpoints::GetOpenOutgoingRequests, &FriendRows::Outgoing);
        ask(Endpoints::GetOpenIncommingRequests, &FriendRows::Incoming);
    }
    ask(Endpoints::GetFriends, &FriendRows::Friends);
}

void FriendsList::Show() {
    const std::vector<Person> shown = rows.GetPeople();
    people->Show(shown.size(),
                 [this, shown](Engine::ListRow& row, size_t i) { ShowPerson(row.Get<PersonCard>("."), shown[i]); });
    loadingIndicator->SetActive(waiting > 0);
    const bool isAlone = MultiplayerManager::Instance()->BaseURL == InternalServerAddress;
    const bool areAllInvited = rows.InvitesToGame && !rows.Friends.empty();
    noFriendsYet->SetActive(shown.empty() && waiting == 0 && (isAlone || (isKnown && rows.Search.empty())));
    noFriendsText->Text = Localization::GetString(isAlone         ? "friends_alone"
                                                  : areAllInvited ? "friends_all_invited"
                                                                  : "friends_none");
    const auto count = [](size_t amount) { return std::to_string(amount); };
    const size_t matches = rows.Found.Matches.size();
    const auto total = static_cast<size_t>(std::max(0, rows.Found.TotalMatches));
    if (!isKnown || (areAllInvited && shown.empty())) {
        friendsFilterLabel->Text.clear();
    } else if (!rows.HasSearched) {
        friendsFilterLabel->Text = Localization::GetString("friends_filter", {"amount", count(rows.CountFriends())});
    } else if (matches < total) {
        friendsFilterLabel->Text =
            Localization::GetString("friend_search_results_partial",
                                    {"amount", count(shown.size()), "total", count(std::max(shown.size(), total))});
    } else {
        friendsFilterLabel->Text = Localization::GetString("friend_search_results", {"amount", count(shown.size())});
    }
    friendsFilterLabel->GetNode().GetParent()->SetActive(!friendsFilterLabel->Text.empty());
    if (!rows.InvitesToGame) RequestsChanged.Raise(*this, static_cast<int>(rows.Incoming.size()));
}

void FriendsList::ShowPerson(PersonCard& card, const Person& person) {
    if (rows.InvitesToGame) {
        const PersonCard::CardAction verb{"friend_invite", [this, person] { invite(person); }, "mark/plus"};
        card.Show(person, person.FriendCode, verb);
        return card.OnClickOutside(verb);
    }
    switch (person.Relationship) {
        case Relationship::AsksPlayer:
            card.Show(person, Localization::GetString("friend_asks_you"),
                      {"friend_accept", [this, person] { Answer(person, true); }},
                      {"friend_decline", [this, person] { Answer(person, false); }});
            break;
        case Relationship::AskedByPlayer:
            card.Show(person, Localization::GetString("friend_asked"), {},
                      {"friend_cancel", [this, person] { Cancel(person); }});
            break;
        case Relationship::Friend:
            card.Show(person, person.FriendCode, {}, {},
                      {"friend_remove_tip", [this, person] { AskToRemove(person); }});
            break;
        case Relationship::Stranger:
            card.Show(person, person.FriendCode, {"friend_add", [this, person] { Add(person); }, "mark/plus"});
            break;
    }
    card.OnClickOutside({"friend_profile", [this, person] { ProfileWanted.Raise(*this, person); }});
}

// ---- Searching. Friends are filtered at once, other users when the player has stopped typing.

void FriendsList::OnSearchInputChanged() {
    rows.Search = searchInput->Text;
    rows.HasSearched = false;
    hasPendingSearch = !rows.Search.empty();
    ++searches;
    Show();
}

void FriendsList::SearchFriend() {
    if (!std::exchange(hasPendingSearch, false)) return;
    ++searches;
    const auto ifLatest = IfUnchanged(searches);
    loadingIndicator->SetActive(true);
    MultiplayerManager::Instance()
        ->Ask(Endpoints::GetFriendSearchResults, {{"name", rows.Search}})
        .Then(this, ifLatest([this](const Models::SearchFriendResults& found) {
                  rows.Found = found;
                  rows.HasSearched = true;
                  Show();
                  if (rows.GetPeople().empty()) ShowError(Localization::GetString("user_not_found"));
              }))
        .Catch(this, ifLatest([this](const std::exception& error) {
                   hasPendingSearch = true;  // the failed search will be repeated
                   loadingIndicator->SetActive(false);
                   Tell(error);
               }));
}

void FriendsList::OpenFriendCodeAddPopup() {
    if (rows.InvitesToGame) {
        const auto choose = [this](Person person) {
            const bool isFriend =
                std::ranges::find(rows.Friends, person.UserID, &Models::Friend::UserID) != rows.Friends.end();
            if (isFriend) person.Relationship = Relationship::Friend;
            invite(person);
        };
        return friendCodeSearchPopup->Open(choose, "friend_invite",
                                           [this](const Person& person) { return DescribeInviteProblem(person); });
    }
    friendCodeSearchPopup->Open([this](const Person& person) { AddFriendByCode(person); }, "friend_add",
                                [this](const Person& person) { return DescribeFriendProblem(person); });
}

std::string FriendsList::DescribeFriendProblem(const Person& person) const {
    const auto has = [&](const auto& list) {
        return std::ranges::any_of(list, [&](const auto& one) { return one.UserID == person.UserID; });
    };
    if (person.UserID == MultiplayerManager::Instance()->Session.UserID) return "friend_yourself";
    if (has(rows.Friends)) return "friendcode_friend";
    if (has(rows.Incoming)) return "friendcode_asks_you";
    return has(rows.Outgoing) ? "friendcode_pending" : "";
}

std::string FriendsList::DescribeInviteProblem(const Person& person) const {
    if (person.UserID == MultiplayerManager::Instance()->Session.UserID) return "friend_yourself";
    return std::ranges::find(rows.Invited, person.UserID) == rows.Invited.end() ? "" : "friend_invited_already";
}

void FriendsList::OnBlockFriendRequestValueChange() {
    rows.HidesIncoming = blockFriendRequestsToggle->On;
    Settings::BlocksFriendRequests.Set(rows.HidesIncoming);
    Show();
}

// ---- Actions for a person

void FriendsList::Add(const Person& person) {
    AnalyticsFactory::Instance()->CustomEvent("add_friend", "", "");
    Follow(
        MultiplayerManager::Instance()->Ask(Endpoints::MakeFriendRequest, {{"friend", std::to_string(person.UserID)}}));
}

void FriendsList::AddFriendByCode(const Person& person) {
    AnalyticsFactory::Instance()->CustomEvent("add_friend_with_friendcode", "", "");
    Follow(MultiplayerManager::Instance()->Ask(Endpoints::MakeFriendCodeFriendRequest, {{"code", person.FriendCode}}));
}

void FriendsList::Answer(const Person& person, bool accepts) {
    Forget(person);
    const auto& answer = accepts ? Endpoints::AcceptFriendRequest : Endpoints::DenyFriendRequest;
    Follow(MultiplayerManager::Instance()->Ask(answer, {{"friend", std::to_string(person.UserID)}}));
}

void FriendsList::Cancel(const Person& person) {
    Forget(person);
    Follow(MultiplayerManager::Instance()->Ask(Endpoints::CancelRequest, {{"friend", std::to_string(person.UserID)}}));
}

void FriendsList::AskToRemove(const Person& person) {
    auto question = GlobalPopupConfig::Question(
        Localization::GetString("friend_remove", {"friend", Engine::PlainText(person.Name)}), "friend_remove_agree");
    GlobalPopup::Ask(std::move(question),
                     {this, [this, person] {
                          AnalyticsFactory::Instance()->CustomEvent("remove_friend", "", "");
                          Forget(person);
                          Follow(MultiplayerManager::Instance()->Ask(Endpoints::RemoveFriend,
                                                                     {{"friend", std::to_string(person.UserID)}}));
                      }});
}

void FriendsList::Forget(const Person& person) {
    const auto isHim = [&](const auto& one) { return one.UserID == person.UserID; };
    std::erase_if(rows.Friends, isHim);
    std::erase_if(rows.Incoming, isHim);
    std::erase_if(rows.Outgoing, isHim);
    ++refreshes;  // ignores answers to earlier requests, which still contain this person
    waiting = 0;
    Show();
}

void FriendsList::Follow(const Engine::Promise<>& request) {
    request.Catch(this, [](const std::exception& error) { DisplayRefusal(error); }).Finally(this, [this] {
        RefreshFriendsAndRequests();
    });
}

void FriendsList::Tell(const std::exception& error) {
    if (!NoConnectionPopup::ShowIfNetworkError(error)) ShowError(ExplainRefusal(error));
}

void FriendsList::ShowError(const std::string& text) {
    telling.Stop();
    errorString->Text = text;
    telling = StartRoutine(ClearError());
}

Engine::Routine FriendsList::ClearError() {
    co_await Engine::RealSeconds{ErrorSeconds};
    errorString->Text.clear();
}

}  // namespace Gushmere::Client
