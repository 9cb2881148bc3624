#pragma once
#include <vector>

#include "server/Call.hpp"

// What stays of each account, and of each home: their shares are those of Limits. Who keeps more than his own loses the
// oldest of it. Where a home keeps too much, that is whoever keeps the most there: nobody crowds out his neighbours.
namespace Gushmere::Server {

// Accounts that are counted together: those of a home, and of the larger networks that one customer may have. They are
// stored as seals, which tell nobody an address.
struct Neighbours {
    const char* Column;  // of users
    std::string Seal;
    int64_t Limits::Share::*Most;
};
std::vector<Neighbours> FindNeighbours(const User& user);

// He is here, and so are his things. Nobody waits for that, nor stays outside where it can't be written.
void NoteVisit(Call& call, const User& user);

// So many more bytes of recordings and saves. Beyond his share the oldest recordings go; results stay. False: his home
// keeps too much else for that. A copy of saves of the usual size has room there for long after others have none.
bool NoteKept(Call& call, int32_t user, int64_t bytes);

// Newcomers are accounts of today, and those that have nothing here: no finished year or level, no saves, no seat in a
// campaign. There is room for some from each home and network: one of the latter that wasn't used since yesterday makes
// way for another, and goes anyway after some weeks.
User WelcomeNewcomer(Call& call);  // without a number or a name as yet; refuses where there is no room
bool ForgetNewcomer(Call& call);   // what nobody asks for

}  // namespace Gushmere::Server
