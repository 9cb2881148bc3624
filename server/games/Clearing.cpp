/*
 * Deletes campaigns, matches and lobbies together with the rows that refer to them, and limits how
 * many games a player and the player's networks have. CheckGameLimit first trims finished games,
 * the player's own and then those of each network, and refuses only if too many running ones are
 * left. Trimming goes through LeaveMatch and LeaveFinishedCampaign, which delete the game itself
 * when nobody remains in it. DeleteOldGame makes at most one deletion per call, so that it can be
 * repeated until it returns false.
 */
#include "server/games/Clearing.hpp"

#include <algorithm>
#include <variant>

#include "server/games/Matches.hpp"
#include "server/games/StorageLimits.hpp"

namespace Gushmere::Server {
namespace {

// The table and column names become part of the SQL text, so they must be literals from this code.
// Only the ID is bound as a parameter.
void DeleteFrom(Call& call, std::initializer_list<const char*> tables, const char* key, int32_t id) {
    for (const char* table : tables) call.Db.Do(std::string("DELETE FROM ") + table + " WHERE " + key + " = ?", id);
}

// Negative hours lead into the past: 3 days become -72 hours.
int64_t GetTicksDaysAgo(const Call& call, int days) { return call.InHours(-24.0 * days).Ticks; }

}  // namespace

void DeleteGame(Call& call, int32_t id) {
    DeleteFrom(call, {"games", "gamerecords"}, "ID", id);
    DeleteFrom(call, {"gameseats", "leavers", "recordings", "asidegames"}, "GameID", id);
}

void DeleteMatch(Call& call, int32_t id) {
    DeleteFrom(call, {"matches"}, "ID", id);
    DeleteFrom(call, {"matchseats", "matchbadges"}, "MatchID", id);
    // DeleteGame clears the same three tables by the same column. A match and a campaign with
    // equal IDs would therefore lose each other's rows.
    DeleteFrom(call, {"leavers", "recordings", "asidegames"}, "GameID", id);
}

void DeleteLobby(Call& call, int32_t id) {
    DeleteFrom(call, {"invitations"}, "LobbyID", id);
    DeleteFrom(call, {"lobbies"}, "ID", id);
}

void LockPlayers(Call& call, std::vector<int32_t> users) {
    // With one fixed order, two requests that lock some of the same users can't each hold a lock
    // that the other is waiting for.
    std::ranges::sort(users);
    for (const int32_t user : users) call.Db.Lock<User>("WHERE ID = ?", user);
    // This check has to follow the locks, because the caller may have been deleted while the
    // request waited for them.
    if (call.User.ID != 0 && !IsHere(call, call.User.ID)) throw Refusal(401);
}

bool IsHere(Call& call, int32_t user) { return call.Db.Find<User>("WHERE ID = ? AND IsLeaving = 0", user).has_value(); }

// Takes copies of both rows, changes them and stores them. Whoever has played keeps the seat with
// HasLeft set, so the score still counts. Otherwise, the seat becomes free for somebody else.
void LeaveMatch(Call& call, Match match, MatchSeat seat) {
    if (!call.Db.Insert(Leaver{match.ID, seat.UserID})) return;  // a repeated request: the player has already left
    seat.HasLeft = true;
    if (!seat.Played) {
        // A new row with the old ID replaces the user, the time of joining and everything else, so
        // that TakeSeat finds the seat as an open one.
        seat = MatchSeat{seat.ID, seat.MatchID};
        ++match.FreeSeats;
    }
    call.Db.Update(seat);
    // AIs and open seats have the user ID -1. A match in which only those remain is deleted, even
    // if AIs haven't played yet.
    if (!call.Db.Find<MatchSeat>("WHERE MatchID = ? AND UserID <> -1 AND HasLeft = 0", match.ID)) {
        return DeleteMatch(call, match.ID);
    }
    // Also stores the changed FreeSeats, and completes the match if the others were only waiting
    // for this player.
    UpdateMatch(call, match);
}

namespace {

// Bounds the work that a single request spends on tidying up. Any surplus beyond that waits for
// later calls.
constexpr int MostGamesLeftAtOnce = 5;

// An SQL condition that selects the seats of one player, or of all players in the same home network.
struct Seats {
    std::string Are;  // the condition, for example "UserID = ?"
    std::variant<int32_t, std::string> OwnerValue;
    int64_t Count(Call& call, const std::string& what) const {
        return std::visit(
            [&](const auto& whose) { return call.Db.Number("SELECT COUNT(*) FROM " + what + Are, whose); }, OwnerValue);
    }
};

// These texts follow FROM and end with AND, so that the condition in Seats::Are completes the
// query.
const std::string Played = "matchseats WHERE Played = 1 AND HasLeft = 0 AND ";
const std::string Finished = "gameseats JOIN games ON games.ID = GameID WHERE IsOver = 1 AND ";

// Removes the user's oldest finished matches if there are more than `keeps`.
void RemoveOldMatches(Call& call, int32_t user, int64_t keeps) {
    // Skips the newest `keeps` matches and takes up to five of those that follow. With 33 matches
    // and a limit of 30, these are the three that were joined first.
    const auto old =
        call.Db.List<MatchSeat>("WHERE UserID = ? AND Played = 1 AND HasLeft = 0 ORDER BY Joined DESC LIMIT ? OFFSET ?",
                                user, MostGamesLeftAtOnce, keeps);
    for (const MatchSeat& seat : old) {
        // If no match is returned, the seat stays as it is, and a later call can find it again.
        if (const auto match = call.Db.LockFirstFree<Match>("WHERE ID = ?", seat.MatchID))
            LeaveMatch(call, *match, seat);
    }
}

void RemoveOldCampaigns(Call& call, int32_t user, int64_t keeps) {
    const auto old = call.Db.List<Game>(
        "JOIN gameseats ON gameseats.GameID = games.ID WHERE gameseats.UserID = ? AND IsOver = 1 ORDER BY Changed DESC "
        "LIMIT ? OFFSET ?",
        user, MostGamesLeftAtOnce, keeps);
    for (const Game& game : old) LeaveFinishedCampaign(call, game.ID, user);
}

// If the users in one home network have too many games, removes old games of the user who has the most.
void RemoveOldGamesOfHousehold(Call& call, const Seats& home, const std::string& what, int64_t most,
                               void (*leave)(Call&, int32_t, int64_t)) {
    // A limit of 0 means that the network has no limit.
    if (most == 0 || home.Count(call, what) <= most) return;
    // `home` must hold a network's seal here. With a user's ID in the variant, std::get would
    // throw.
    const auto user = static_cast<int32_t>(
        call.Db.Number("SELECT UserID FROM " + what + home.Are + " GROUP BY UserID ORDER BY COUNT(*) DESC LIMIT 1",
                       std::get<std::string>(home.OwnerValue)));
    // Keeps all but five of this user's games: of 12, the newest 7 stay. With 3 games, the
    // difference would be negative, so 0 is passed and all 3 go.
    leave(call, user, std::max<int64_t>(0, Seats{"UserID = ?", user}.Count(call, what) - MostGamesLeftAtOnce));
}

// Adds up campaigns that aren't over, matches in which the seat hasn't been played, and lobbies
// that the user created or accepted. A match stops counting as soon as the player's own level is
// finished, even if others are still playing.
int64_t CountRunning(Call& call, const Seats& seats) {
    return seats.Count(call, "gameseats JOIN games ON games.ID = GameID WHERE IsOver = 0 AND ") +
           seats.Count(call,
                       "matchseats JOIN matches ON matches.ID = MatchID WHERE Played = 0 AND Completed = 0 AND ") +
           seats.Count(
               call,
               "invitations JOIN lobbies ON lobbies.ID = LobbyID WHERE (Accepted = 1 OR CreatorID = UserID) AND ");
}

}  // namespace

void LeaveFinishedCampaign(Call& call, int32_t game, int32_t user) {
    // No deleted row means that the user had no seat, for example because the request was
    // repeated.
    if (call.Db.Do("DELETE FROM gameseats WHERE GameID = ? AND UserID = ?", game, user) == 0) return;
    call.Db.Insert(Leaver{game, user});
    if (call.Db.Find<GameSeat>("WHERE GameID = ?", game)) return;
    // A damaged game can't always be deleted, but players must be able to leave it. DeleteOldGame tries to delete the
    // game later.
    if (!call.Db.Find<AsideGame>("WHERE GameID = ?", game)) DeleteGame(call, game);
}

void CheckGameLimit(Call& call) {
    if (call.Server.Settings.Alone) return;
    using Use = Limits::Use;
    const Limits::Share finished = call.Server.Limits.Of(Use::FinishedGames),
                        running = call.Server.Limits.Of(Use::RunningGames);
    const Seats own{"UserID = ?", call.User.ID};
    RemoveOldMatches(call, call.User.ID, finished.Player);
    RemoveOldCampaigns(call, call.User.ID, finished.Player);
    // Counted once for the player alone. The loop below needs this number again to choose between
    // the normal and the doubled network limit.
    const int64_t count = CountRunning(call, own);
    if (count >= running.Player) throw Refusal("too_many_games");
    for (const Neighbours& near : FindNeighbours(call.User)) {
        const Seats theirs{std::string("UserID IN (SELECT ID FROM users WHERE ") + near.Column + " = ?)", near.Seal};
        RemoveOldGamesOfHousehold(call, theirs, Played, finished.*near.Most, RemoveOldMatches);
        RemoveOldGamesOfHousehold(call, theirs, Finished, finished.*near.Most, RemoveOldCampaigns);
        // Players with few games may exceed their network's limit, so that others can't use it up for them.
        const int64_t most = running.*near.Most * (count < running.Usual ? 2 : 1);
        // If the network's limit is 20 and the usual number is 3, a player in 2 running games is
        // refused from 40 on, and a player in 3 from 20 on.
        if (CountRunning(call, theirs) >= most) throw Refusal("too_many_games");
    }
}

bool DeleteOldGame(Call& call) {
    const Settings& settings = call.Server.Settings;
    // Games that were set aside and have no seats left come first, whatever the settings say.
    const auto left = call.FindDue<Game>(
        "ID IN (SELECT GameID FROM asidegames) AND NOT EXISTS (SELECT 1 FROM gameseats WHERE GameID = games.ID)", "ID");
    if (left) {
        DeleteGame(call, left->ID);
        return true;
    }
    if (settings.KeptDays > 0) {
        const int64_t since = GetTicksDaysAgo(call, settings.KeptDays);
        if (const auto game = call.FindDue<Game>("IsOver = 1 AND Changed < ?", "Changed", since)) {
            DeleteGame(call, game->ID);
            return true;
        }
        if (const auto match = call.FindDue<Match>("Completed = 1 AND JoinUntil < ?", "JoinUntil", since)) {
            DeleteMatch(call, match->ID);
            return true;
        }
        if (const auto lobby = call.FindDue<Lobby>("Created < ?", "Created", since)) {
            DeleteLobby(call, lobby->ID);
            return true;
        }
    }
    if (settings.Alone || settings.SleepingDays == 0) return false;
    // Only running games whose TurnEnd is DateTime::MaxTicks qualify. A game with an earlier end
    // of turn is left alone here, however long it hasn't changed.
    const auto sleeping = call.FindDue<Game>("IsOver = 0 AND Changed < ? AND TurnEnd >= ?", "Changed",
                                             GetTicksDaysAgo(call, settings.SleepingDays), DateTime::MaxTicks);
    if (sleeping) DeleteGame(call, sleeping->ID);
    return sleeping.has_value();
}

}  // namespace Gushmere::Server
