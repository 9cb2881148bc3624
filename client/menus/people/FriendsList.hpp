#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/menus/people/FriendCodePopup.hpp"
#include "client/menus/people/FriendRows.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// The player's friends, friend requests, and the search for other users. Also used for inviting guests to a private
// game.
class FriendsList : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, people),
                     // friendsFilterLabel: shows the number of friends or of search results.
                     (Engine::Child<Engine::Label>, friendsFilterLabel), (Engine::Child<Engine::Node>, noFriendsYet),
                     (Engine::Child<Engine::Label>, noFriendsText), (Engine::Child<Engine::Label>, errorString),
                     (Engine::Child<Engine::TextField>, searchInput), (Engine::Child<Engine::Button>, searchButton),
                     (Engine::Child<Engine::Button>, addFriendFriendCodeButton),
                     (Engine::Child<FriendCodePopup>, friendCodeSearchPopup), (Engine::Child<Engine::Label>, ownCode),
                     // Hides friend requests; the setting is stored on this device.
                     (Engine::Child<Engine::Toggle>, blockFriendRequestsToggle),
                     (Engine::Child<Engine::Node>, loadingIndicator), (Nodes, objectsToHideForInvite),
                     (Nodes, objectsToShowForInvite), (float, ErrorSeconds, 5))

    using Invite = std::function<void(const Person&)>;
    void Init();  // resets the page and loads its data; must be called when it opens
    // Lists people who can be invited, without those in `invitedIDs`, until the page closes.
    void InitForInvite(Invite invite, std::vector<int> invitedIDs = {});

    Base::Event<FriendsList, Person> ProfileWanted;
    Base::Event<FriendsList, int> RequestsChanged;  // raised with the number of friend requests

    void Created() override;
    void Update() override;
    void Disabled() override { rows.InvitesToGame = false; }

private:
    void Begin();
    void RefreshFriendsAndRequests();
    void RequestPeople(bool isRequestedByPlayer);
    void Show();
    void ShowPerson(PersonCard& card, const Person& person);
    void OnSearchInputChanged();
    void SearchFriend();
    void OpenFriendCodeAddPopup();
    std::string DescribeFriendProblem(const Person& person) const;
    std::string DescribeInviteProblem(const Person& person) const;
    void OnBlockFriendRequestValueChange();

    void Add(const Person& person);
    void AddFriendByCode(const Person& person);
    void Answer(const Person& person, bool accepts);
    void Cancel(const Person& person);
    void AskToRemove(const Person& person);
    void Forget(const Person& person);  // removes the person's row without waiting for the server's answer
    void Follow(const Engine::Promise<>& request);
    void Tell(const std::exception& error);
    void ShowError(const std::string& text);  // shows it for ErrorSeconds
    Engine::Routine ClearError();

    FriendRows rows;
    Invite invite;
    int refreshes = 0, searches = 0, waiting = 0;
    bool hasPendingSearch = false;
    bool isKnown = false;  // whether the friends have been loaded
    double refreshed = 0;
    Engine::RoutineHandle telling;
};

}  // namespace Gushmere::Client
