#pragma once
#include <string>
#include <vector>

#include "core/multiplayer/AccountMessages.hpp"

namespace Gushmere::Client {

// What somebody in the friends list is to the player.
enum class Bond { AsksPlayer, AskedByPlayer, Friend, Stranger };

struct Person {
    std::string Name;
    int UserID = -1;
    std::string FriendCode;
    Gushmere::Client::Bond Bond = Gushmere::Client::Bond::Stranger;
    bool operator==(const Person&) const = default;
};

// Whom the friends list shows, and what stands above them.
struct FriendRows {
    // --- What the server has told
    std::vector<Multiplayer::Models::Friend> Friends;
    std::vector<Multiplayer::Models::FriendRequest> Incoming, Outgoing;
    Multiplayer::Models::SearchFriendResults Found;  // by the last search
    bool HasSearched = false;

    // --- What the player wants
    std::string Search;  // part of a name, whatever the case
    bool HidesIncoming = false;
    bool InvitesToGame = false;  // only friends are shown then
    std::vector<int> Invited;
    std::string OwnName;

    // People who wait for the player's answer come first, strangers last.
    std::vector<Person> GetPeople() const;
    size_t CountFriends() const;  // that fit the search
    // Those found who aren't listed anyway.
    std::vector<Person> GetStrangers() const;

private:
    std::vector<Person> GetKnown() const;
};

}  // namespace Gushmere::Client
