#pragma once
#include "server/Call.hpp"

// What stays of each account, and of each home: their shares are those of Limits. Who keeps more than his own loses the
// oldest of it. Where a home keeps too much, that is whoever keeps the most there: nobody crowds out his neighbours.
namespace Gushmere::Server {

// He is here, and so are his things. Homes are stored as seals, which tell nobody an address.
void NoteVisit(Call& call, int32_t user);
std::string GetHome(const Call& call);  // of who asks

// So many more bytes of recordings and saves. Beyond his share the oldest recordings go; results stay. False: his home
// keeps too much else for that. A copy of saves of the usual size has room there for long after others have none.
bool NoteKept(Call& call, int32_t user, int64_t bytes);

// Newcomers are accounts of today, and those that have nothing here: no finished year or level, no saves, no seat in a
// campaign. There is room for some from each home: one of the latter that wasn't used since yesterday makes way for
// another, and goes anyway after some weeks.
void ExpectRoomForNewcomer(Call& call);
bool ForgetNewcomer(Call& call);  // what nobody asks for

}  // namespace Gushmere::Server
