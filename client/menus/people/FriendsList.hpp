#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/menus/people/FriendCodePopup.hpp"
#include "client/menus/people/FriendRows.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// The player's friends, those who want to be, and the search for more. Who sets up a game invites from it, too.
class FriendsList : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
#define FRIENDS_LIST_FIELDS(F)                                                                \
    F(Engine::Child<Engine::List>, people, {})                                                \
    F(Engine::Child<Engine::Label>, friendsFilterLabel, {}) /* how many, or what was found */ \
    F(Engine::Child<Engine::Node>, noFriendsYet, {})                                          \
    F(Engine::Child<Engine::Label>, noFriendsText, {})                                        \
    F(Engine::Child<Engine::Label>, errorString, {})                                          \
    F(Engine::Child<Engine::TextField>, searchInput, {})                                      \
    F(Engine::Child<Engine::Button>, searchButton, {})                                        \
    F(Engine::Child<Engine::Button>, addFriendFriendCodeButton, {})                           \
    F(Engine::Child<FriendCodePopup>, friendCodeSearchPopup, {})                              \
    F(Engine::Child<Engine::Label>, ownCode, {})                                              \
    F(Engine::Child<Engine::Toggle>, blockFriendRequestsToggle, {}) /* on this device */      \
    F(Engine::Child<Engine::Node>, loadingIndicator, {})                                      \
    F(Nodes, objectsToHideForInvite, {})                                                      \
    F(Nodes, objectsToShowForInvite, {})                                                      \
    F(float, ErrorSeconds, 5)
    GUSHMERE_FIELDS(FRIENDS_LIST_FIELDS)
#undef FRIENDS_LIST_FIELDS

    using Invite = std::function<void(const Person&)>;
    void Init();  // whenever the page is opened
    // Until the page closes. Who is invited already isn't listed.
    void InitForInvite(Invite invite, std::vector<int> invitedIDs = {});

    Base::Event<FriendsList, Person> ProfileWanted;
    Base::Event<FriendsList, int> RequestsChanged;  // how many want to be friends

    void Created() override;
    void Update() override;
    void Disabled() override { rows.InvitesToGame = false; }

private:
    void Begin();
    void RefreshFriendsAndRequests();
    void AskForPeople(bool isAskedByPlayer);
    void Show();
    void ShowPerson(PersonCard& card, const Person& person);
    void OnSearchInputChanged();
    void SearchFriend();
    void OpenFriendCodeAddPopup();
    std::string JudgeStranger(const Person& person) const;
    std::string JudgeGuest(const Person& person) const;
    void OnBlockFriendRequestValueChange();

    void Add(const Person& person);
    void AddFriendByCode(const Person& person);
    void Answer(const Person& person, bool accepts);
    void Cancel(const Person& person);
    void AskToRemove(const Person& person);
    void Forget(const Person& person);  // his row goes at once; the server's answer brings the rest
    void Follow(const Engine::Promise<>& request);
    void Tell(const std::exception& error);
    Engine::Routine ShowError(std::string text);

    FriendRows rows;
    Invite invite;
    int refreshes = 0, searches = 0, waiting = 0;
    bool hasPendingSearch = false;
    float sinceRefresh = 0;
    Engine::RoutineHandle telling;
};

}  // namespace Gushmere::Client
