#pragma once
#include <vector>

#include "server/Call.hpp"

// Limits the data that is stored for each account, and for all accounts in the same home network. If an account exceeds
// its own limit, its oldest data is deleted. If a home network exceeds its limit, data of its largest account is
// deleted, so that nobody can displace the data of others.
namespace Gushmere::Server {

// Accounts from the same network, which share a limit. A network is a single internet connection, or a larger range of
// addresses that may belong to one customer. Its address is stored only as a hash.
struct Neighbours {
    const char* Column;  // the column in the table of users
    std::string Seal;
    int64_t Limits::Share::*Most;
};
std::vector<Neighbours> FindNeighbours(const User& user);

// Records that the user was active, after the request's transaction. Errors are ignored.
void RecordVisit(Call& call, const User& user);

// Records that the player's recordings and saves occupy more bytes. If the player exceeds their limit, deletes their
// oldest recordings, but not the results. Returns false if all players in the same home network still store too much
// together. Small amounts of data are accepted until they store twice their common limit.
bool RecordStoredBytes(Call& call, int32_t user, int64_t bytes);

// Creates an account, or refuses the request if there are too many new accounts from the same address or network.
// Accounts count as new on their first day, and as long as they have no data: no finished year or level, no saves, no
// seat in a campaign. If the limit is reached, an unused account without data is deleted to make room. All accounts
// without data are deleted after some weeks.
User MakeNewUser(Call& call);          // the result doesn't have an ID or a name yet
bool DeleteUnusedAccount(Call& call);  // a background task; returns false if it found no unused account

}  // namespace Gushmere::Server
