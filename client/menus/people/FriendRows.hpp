#pragma once
#include <string>
#include <vector>

#include "core/multiplayer/AccountMessages.hpp"

namespace Gushmere::Client {

// The relationship between the player and another user.
enum class Relationship { AsksPlayer, AskedByPlayer, Friend, Stranger };

struct Person {
    std::string Name;
    int UserID = -1;
    std::string FriendCode;
    Gushmere::Client::Relationship Relationship = Gushmere::Client::Relationship::Stranger;
    bool operator==(const Person&) const = default;
};

// Decides who appears in the list of friends, and in which order.
struct FriendRows {
    // --- Data from the server
    std::vector<Multiplayer::Models::Friend> Friends;
    std::vector<Multiplayer::Models::FriendRequest> Incoming, Outgoing;
    Multiplayer::Models::SearchFriendResults Found;  // the results of the last search
    bool HasSearched = false;

    // --- The player's settings
    std::string Search;  // a part of a name, regardless of case
    bool HidesIncoming = false;
    bool InvitesToGame = false;  // if true, the page only lists friends, to invite them to a game
    std::vector<int> Invited;
    std::string OwnName;

    // Returns all people. Those whose request needs an answer come first, strangers last.
    std::vector<Person> GetPeople() const;
    size_t CountFriends() const;  // counts only friends who match the search
    // Returns the users found by the search who have no friendship or friend request with the player, and aren't
    // invited yet.
    std::vector<Person> GetStrangers() const;

private:
    std::vector<Person> GetKnown() const;
};

}  // namespace Gushmere::Client
