#include "server/games/StorageLimits.hpp"

#include <algorithm>

#include "server/games/UserDeletion.hpp"

namespace Gushmere::Server {
namespace {

using Use = Limits::Use;

// Selects users who have finished nothing, saved nothing and are in no game.
constexpr const char* IsUnused =
    "HasPlayed = 0 AND Administrator = 0 AND NOT EXISTS (SELECT 1 FROM savecopies WHERE UserID = users.ID) AND NOT "
    "EXISTS (SELECT 1 FROM gameseats WHERE UserID = users.ID) ";
const std::string IsNewcomer = std::string("IsLeaving = 0 AND Seen < ? AND ") + IsUnused;

int64_t CountBytes(Call& call, int32_t user) {
    return call.Db.Number("SELECT COALESCE(SUM(Size), 0) FROM recordings WHERE UserID = ?", user) +
           call.Db.Number("SELECT COALESCE(SUM(LENGTH(Bytes)), 0) FROM savecopies WHERE UserID = ?", user);
}

// Deletes the user's oldest recordings until the limit is met. Recounts the stored bytes first, because the known sum
// may be too high: recordings are also deleted together with their games.
void MakeRoom(Call& call, int32_t user, int64_t most) {
    int64_t kept = CountBytes(call, user);
    while (kept > most) {
        constexpr int AtOnce = 20;
        const auto oldest = call.Db.List<Recording>("WHERE UserID = ? ORDER BY Stored LIMIT ?", user, AtOnce);
        if (oldest.empty()) break;
        for (const Recording& recording : oldest) {
            if (kept <= most) break;
            call.Db.Do("DELETE FROM recordings WHERE GameID = ? AND PlayerID = ? AND Occasion = ?", recording.GameID,
                       recording.PlayerID, recording.Occasion);
            kept -= recording.Size;
        }
    }
    call.Db.Do("UPDATE users SET KeptBytes = ? WHERE ID = ?", kept, user);
}

// Limits the recordings of all players in a network to `most` bytes by deleting recordings of the player with the most
// data. Returns the remaining number of bytes.
int64_t MakeRoom(Call& call, const Neighbours& near, int64_t most) {
    const std::string are = std::string("WHERE ") + near.Column + " = ? ";
    const auto count = [&] { return call.Db.Number("SELECT SUM(KeptBytes) FROM users " + are, near.Seal); };
    const int64_t before = count();
    if (before <= most) return before;
    const auto first =
        call.Db.Find<User>(are + "AND Home = (SELECT Home FROM users " + are +
                               "GROUP BY Home ORDER BY SUM(KeptBytes) DESC LIMIT 1) " + "ORDER BY KeptBytes DESC",
                           near.Seal, near.Seal);
    MakeRoom(call, first->ID, std::max<int64_t>(0, first->KeptBytes - (before - most)));
    return count();
}

User MakeVisitor(const Call& call) {
    const auto seal = [&](const std::string& home) { return call.Server.Tokens.Sign("home " + home); };
    User user;
    user.Seen = call.Now.Ticks;
    user.Home = seal(call.GetClientOwner().Household);
    user.Premises = seal(call.GetClientOwner().Premises);
    user.Network = seal(call.GetClientOwner().Network);
    return user;
}

// Finds an account without data that can be deleted to make room for a new one. It must have been unused for a day. An
// hour is enough if it has neither a name nor friends, or if more new accounts come from its address than from the
// newcomer's.
std::optional<User> FindReplaceableAccount(Call& call, const Neighbours& near, const std::string& home) {
    const std::string isNear = std::string("AND ") + near.Column + " = ? ", first = "ORDER BY Seen";
    if (const auto unused =
            call.Db.LockFirstFree<User>("WHERE " + IsNewcomer + isNear + first, call.InHours(-24).Ticks, near.Seal)) {
        return unused;
    }
    const int64_t lately = call.InHours(-1).Ticks;
    const auto nobody = call.Db.LockFirstFree<User>(
        "WHERE " + IsNewcomer + isNear +
            "AND Name = '' AND NOT EXISTS (SELECT 1 FROM friendships WHERE UserID = users.ID) " + first,
        lately, near.Seal);
    if (nobody) return nobody;
    const std::string areOfHome = std::string("IsLeaving = 0 AND ") + IsUnused;
    return call.Db.LockFirstFree<User>("WHERE " + IsNewcomer + isNear + "AND Home = (SELECT Home FROM users WHERE " +
                                           areOfHome + isNear +
                                           "GROUP BY Home HAVING COUNT(*) > 1 + (SELECT COUNT(*) FROM users WHERE " +
                                           areOfHome + "AND Home = ?) ORDER BY COUNT(*) DESC LIMIT 1) " + first,
                                       lately, near.Seal, near.Seal, home);
}

// Makes room for a new account. If the network has too many new or unused accounts, deletes an unused one. Older
// accounts that are in use don't count, because otherwise a network could never get new accounts again.
void MakeRoomForNewcomer(Call& call, const Neighbours& near, const std::string& home, int64_t most) {
    const std::string isNear = std::string("AND ") + near.Column + " = ? ";
    const int64_t there = call.Db.Number(
        std::string("SELECT COUNT(*) FROM users WHERE IsLeaving = 0 AND (Created > ? OR ") + IsUnused + ") " + isNear,
        call.InHours(-24).Ticks, near.Seal);
    if (there < most) return;
    const auto other = FindReplaceableAccount(call, near, home);
    if (!other) throw Refusal(429);
    StartDeletion(call, other->ID);
}

}  // namespace

std::vector<Neighbours> FindNeighbours(const User& user) {
    std::vector<Neighbours> all{{"Home", user.Home, &Limits::Share::Household}};
    if (user.Network == user.Home) return all;
    all.push_back({"Premises", user.Premises, &Limits::Share::Premises});
    all.push_back({"Network", user.Network, &Limits::Share::Network});
    return all;
}

void RecordVisit(Call& call, const User& user) {
    const User now = MakeVisitor(call);
    const bool isStillHere = user.Home == now.Home && user.Network == now.Network;
    if (isStillHere && user.Seen > call.InHours(-1).Ticks) return;
    call.Afterwards = [&call, now, user = user.ID] {
        call.Db.Do("UPDATE users SET Seen = ?, Home = ?, Premises = ?, Network = ? WHERE ID = ?", now.Seen, now.Home,
                   now.Premises, now.Network, user);
    };
}

bool RecordStoredBytes(Call& call, int32_t user, int64_t bytes) {
    const Limits::Share share = call.Server.Limits.Of(Use::KeptBytes);
    call.Db.Do("UPDATE users SET KeptBytes = KeptBytes + ? WHERE ID = ?", bytes, user);
    const auto own = call.Db.Find<User>("WHERE ID = ?", user);
    if (share.Player == 0 || !own) return true;
    if (own->KeptBytes > share.Player) MakeRoom(call, user, share.Player);
    return std::ranges::all_of(FindNeighbours(*own), [&](const Neighbours& near) {
        const int64_t most = share.*near.Most, kept = MakeRoom(call, near, most);
        return kept <= most || (bytes <= share.Usual && kept <= 2 * most);
    });
}

User MakeNewUser(Call& call) {
    call.Limit(Use::NewAccounts);
    User user = MakeVisitor(call);
    user.Created = call.Now.Ticks;
    const Limits::Share share = call.Server.Limits.Of(Use::Newcomers);
    for (const Neighbours& near : FindNeighbours(user)) MakeRoomForNewcomer(call, near, user.Home, share.*near.Most);
    return user;
}

bool DeleteUnusedAccount(Call& call) {
    const Settings& settings = call.Server.Settings;
    if (settings.Alone || settings.NewcomerDays == 0) return false;
    // The last use of some accounts is only recorded when their login token is renewed, once in TokenDays. A shorter
    // limit could delete accounts that are still in use.
    const int days = std::max(settings.NewcomerDays, settings.TokenDays);
    const auto unused = call.FindDue<User>(IsNewcomer, "Seen", call.InHours(-24.0 * days).Ticks);
    if (unused) StartDeletion(call, unused->ID);
    return unused.has_value();
}

}  // namespace Gushmere::Server
