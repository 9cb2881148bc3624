/*
 * Keeps the storage of each account and home within its share, and makes room for new accounts.
 * NoteKept adds new bytes to a user's total, and MakeRoom deletes the oldest recordings and
 * corrects that total if a share is exceeded. ExpectRoomForNewcomer and ForgetNewcomer both look
 * for unused accounts with IsNewcomer and pass them to BeginToForget, the former when a home is
 * full, the latter after a number of days.
 */
#include "server/games/Holdings.hpp"

#include <algorithm>

#include "server/games/Forgetting.hpp"

namespace Gushmere::Server {
namespace {

using Use = Limits::Use;

// Who has finished nothing, saved nothing and sits in no game.
constexpr const char* HasNothing =
    "HasPlayed = 0 AND Administrator = 0 AND NOT EXISTS (SELECT 1 FROM savecopies WHERE UserID = users.ID) AND NOT "
    "EXISTS (SELECT 1 FROM gameseats WHERE UserID = users.ID) ";
// The first placeholder is the time of the last visit, so callers must pass it before their own
// values.
const std::string IsNewcomer = std::string("WHERE IsLeaving = 0 AND Seen < ? AND ") + HasNothing;

int64_t CountBytes(Call& call, int32_t user) {
    // SUM returns NULL if there are no rows, hence COALESCE.
    return call.Db.Number("SELECT COALESCE(SUM(Size), 0) FROM recordings WHERE UserID = ?", user) +
           call.Db.Number("SELECT COALESCE(SUM(LENGTH(Bytes)), 0) FROM savecopies WHERE UserID = ?", user);
}

// What is noted may be too much: recordings go with their games.
void MakeRoom(Call& call, int32_t user, int64_t most) {
    int64_t kept = CountBytes(call, user);
    while (kept > most) {
        constexpr int AtOnce = 20;
        const auto oldest = call.Db.List<Recording>("WHERE UserID = ? ORDER BY Stored LIMIT ?", user, AtOnce);
        // Only saves are left, and those aren't deleted here. The total may then stay above
        // `most`.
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

}  // namespace

// Queries compare this value with the column Home, so the same network must give the same text
// each time.
std::string GetHome(const Call& call) { return call.Server.Tokens.Sign("home " + call.Asker().Network); }

void NoteVisit(Call& call, int32_t user) {
    call.Db.Do("UPDATE users SET Seen = ?, Home = ? WHERE ID = ?", call.Now.Ticks, GetHome(call), user);
}

bool NoteKept(Call& call, int32_t user, int64_t bytes) {
    const Limits::Share share = call.Server.Limits.Of(Use::KeptBytes);
    // The database does the addition, so that simultaneous requests don't overwrite each other's
    // bytes.
    call.Db.Do("UPDATE users SET KeptBytes = KeptBytes + ? WHERE ID = ?", bytes, user);
    const auto own = call.Db.Find<User>("WHERE ID = ?", user);
    if (share.Player == 0 || !own) return true;
    if (own->KeptBytes > share.Player) MakeRoom(call, user, share.Player);
    const auto count = [&] { return call.Db.Number("SELECT SUM(KeptBytes) FROM users WHERE Home = ?", own->Home); };
    const int64_t before = count();
    if (before <= share.Household) return true;
    const auto most = call.Db.Find<User>("WHERE Home = ? ORDER BY KeptBytes DESC", own->Home);
    // The user who keeps the most gives up the home's whole excess. If the home has 1100 bytes of
    // 1000 and this user has 400, 300 may stay.
    MakeRoom(call, most->ID, std::max<int64_t>(0, most->KeptBytes - (before - share.Household)));
    const int64_t after = count(), usual = share.Player / 50;
    // If a player's share is 5000 bytes, up to 100 new bytes count as usual and are accepted until
    // the home keeps twice its share.
    return after <= share.Household || (bytes <= usual && after <= 2 * share.Household);
}

void ExpectRoomForNewcomer(Call& call) {
    call.Limit(Use::NewAccounts);
    const int64_t most = call.Server.Limits.Of(Use::Newcomers).Household, yesterday = call.InHours(-24).Ticks;
    const std::string home = GetHome(call);
    // Others stay for good: if they counted, a home would be closed to newcomers for ever.
    const int64_t there =
        call.Db.Number(std::string("SELECT COUNT(*) FROM users WHERE Home = ? AND IsLeaving = 0 AND (Created > ? OR ") +
                           HasNothing + ")",
                       home, yesterday);
    if (there < most) return;
    // Only accounts that weren't seen in the last 24 hours make way. If all have been used since
    // then, the newcomer is refused.
    const auto oldest = call.Db.LockFree<User>(IsNewcomer + "AND Home = ? ORDER BY Seen", yesterday, home);
    if (!oldest) throw Refusal(429);
    BeginToForget(call, oldest->ID);
}

bool ForgetNewcomer(Call& call) {
    const Settings& settings = call.Server.Settings;
    if (settings.Alone || settings.NewcomerDays == 0) return false;
    const int days = std::max(settings.NewcomerDays, settings.TokenDays);  // a token is a visit, too
    const auto unused = call.Db.LockFree<User>(IsNewcomer + "ORDER BY Seen", call.InHours(-24.0 * days).Ticks);
    if (unused) BeginToForget(call, unused->ID);
    return unused.has_value();
}

}  // namespace Gushmere::Server
