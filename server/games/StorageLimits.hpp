#pragma once
#include <vector>

#include "server/Call.hpp"

// Limits the data that is stored for each account and household. Beyond an account's own limit its oldest data is
// deleted. If a household stores too much, data of the account with the most is deleted, so that nobody can displace
// their neighbours.
namespace Gushmere::Server {

// Accounts that are counted together: those of a home, and of the larger networks that one customer may have. They are
// stored as seals, which tell nobody an address.
struct Neighbours {
    const char* Column;  // in the table of users
    std::string Seal;
    int64_t Limits::Share::*Most;
};
std::vector<Neighbours> FindNeighbours(const User& user);

// Records that the user was active. It runs after the answer and isn't essential: its failure has no consequences.
void RecordVisit(Call& call, const User& user);

// Records additional bytes of recordings and saves. Beyond the player's limit the oldest recordings are deleted, but
// the results stay. Returns false if the household stores too much otherwise. Saves of ordinary size are accepted for
// longer than larger data.
bool RecordStoredBytes(Call& call, int32_t user, int64_t bytes);

// Returns a new account, or refuses it if there are too many new ones in the household or network. New accounts are
// those of today and those without any data: no finished year or level, no saves, no seat in a campaign. Of the latter,
// one that wasn't used since yesterday is replaced by the new one; all of them are deleted after some weeks.
User WelcomeNewcomer(Call& call);      // doesn't have a number or a name yet
bool DeleteUnusedAccount(Call& call);  // background task

}  // namespace Gushmere::Server
