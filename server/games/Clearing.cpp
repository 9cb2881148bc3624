#include "server/games/Clearing.hpp"

#include <algorithm>

#include "server/games/Matches.hpp"

namespace Gushmere::Server {
namespace {

void DeleteFrom(Call& call, std::initializer_list<const char*> tables, const char* key, int32_t id) {
    for (const char* table : tables) {
        call.Db.Do(std::string("DELETE FROM ") + table + " WHERE " + key + " = ?", id);
    }
}

int64_t DaysAgo(const Call& call, int days) { return call.InHours(-24.0 * days).Ticks; }

}  // namespace

void DeleteGame(Call& call, int32_t id) {
    DeleteFrom(call, {"games", "gamerecords"}, "ID", id);
    DeleteFrom(call, {"gameseats", "leavers", "recordings", "asidegames"}, "GameID", id);
}

void DeleteMatch(Call& call, int32_t id) {
    DeleteFrom(call, {"matches"}, "ID", id);
    DeleteFrom(call, {"matchseats", "matchbadges"}, "MatchID", id);
    DeleteFrom(call, {"leavers", "recordings", "asidegames"}, "GameID", id);
}

void LockPlayers(Call& call, std::vector<int32_t> users) {
    std::ranges::sort(users);
    for (const int32_t user : users) call.Db.Lock<User>("WHERE ID = ?", user);
    if (call.User.ID != 0 && !IsHere(call, call.User.ID)) throw Refusal(401);
}

bool IsHere(Call& call, int32_t user) { return call.Db.Find<User>("WHERE ID = ? AND IsLeaving = 0", user).has_value(); }

void LeaveMatch(Call& call, Match match, MatchSeat seat) {
    if (!call.Db.Insert(Leaver{match.ID, seat.UserID})) return;  // sent again
    seat.HasLeft = true;
    if (!seat.Played) {
        seat = MatchSeat{seat.ID, seat.MatchID};
        ++match.FreeSeats;
    }
    call.Db.Update(seat);
    if (!call.Db.Find<MatchSeat>("WHERE MatchID = ? AND UserID <> -1 AND HasLeft = 0", match.ID)) {
        return DeleteMatch(call, match.ID);
    }
    SettleMatch(call, match);
}

namespace {

constexpr int LeftAtOnce = 5;  // where the host has lowered the limit, they go little by little

// Nobody looks through hundreds of them, but each takes room.
void LeaveOldMatches(Call& call) {
    const auto old =
        call.Db.List<MatchSeat>("WHERE UserID = ? AND Played = 1 AND HasLeft = 0 ORDER BY Joined DESC LIMIT ? OFFSET ?",
                                call.User.ID, LeftAtOnce, call.Server.Settings.FinishedPerPlayer);
    for (const MatchSeat& seat : old) {
        if (const auto match = call.Db.LockFree<Match>("WHERE ID = ?", seat.MatchID)) LeaveMatch(call, *match, seat);
    }
}

void LeaveOldCampaigns(Call& call) {
    const auto old = call.Db.List<Game>(
        "JOIN gameseats ON gameseats.GameID = games.ID WHERE gameseats.UserID = ? AND IsOver = 1 ORDER BY Changed DESC "
        "LIMIT ? OFFSET ?",
        call.User.ID, LeftAtOnce, call.Server.Settings.FinishedPerPlayer);
    for (const Game& game : old) LeaveFinished(call, game.ID);
}

}  // namespace

void LeaveFinished(Call& call, int32_t game) {
    if (call.Db.Do("DELETE FROM gameseats WHERE GameID = ? AND UserID = ?", game, call.User.ID) == 0) return;
    call.Db.Insert(Leaver{game, call.User.ID});
    if (!call.Db.Find<GameSeat>("WHERE GameID = ?", game)) DeleteGame(call, game);
}

void ExpectRoomForGame(Call& call) {
    const Settings& settings = call.Server.Settings;
    if (settings.Alone) return;
    LeaveOldMatches(call);
    LeaveOldCampaigns(call);
    const int64_t campaigns = call.Db.Number(
        "SELECT COUNT(*) FROM gameseats JOIN games ON games.ID = GameID WHERE UserID = ? AND IsOver = 0", call.User.ID);
    const int64_t levels = call.Db.Number(
        "SELECT COUNT(*) FROM matchseats JOIN matches ON matches.ID = MatchID WHERE UserID = ? AND Played = 0 AND "
        "Completed = 0",
        call.User.ID);
    const int64_t lobbies = call.Db.Number("SELECT COUNT(*) FROM lobbies WHERE CreatorID = ?", call.User.ID);
    const int64_t accepted = call.Db.Number(
        "SELECT COUNT(*) FROM invitations JOIN lobbies ON lobbies.ID = LobbyID WHERE UserID = ? AND Accepted = 1 AND "
        "CreatorID <> ?",
        call.User.ID, call.User.ID);
    if (campaigns + levels + lobbies + accepted >= settings.GamesPerPlayer) throw Refusal("too_many_games");
}

bool ClearGames(Call& call) {
    const Settings& settings = call.Server.Settings;
    if (settings.KeptDays > 0) {
        const int64_t since = DaysAgo(call, settings.KeptDays);
        if (const auto game = call.Db.LockFree<Game>("WHERE IsOver = 1 AND Changed < ?", since)) {
            DeleteGame(call, game->ID);
            return true;
        }
        if (const auto match = call.Db.LockFree<Match>("WHERE Completed = 1 AND JoinUntil < ?", since)) {
            DeleteMatch(call, match->ID);
            return true;
        }
        if (const auto lobby = call.Db.LockFree<Lobby>("WHERE Created < ?", since)) {
            DeleteFrom(call, {"invitations"}, "LobbyID", lobby->ID);
            DeleteFrom(call, {"lobbies"}, "ID", lobby->ID);
            return true;
        }
    }
    if (settings.Alone || settings.SleepingDays == 0) return false;
    const auto sleeping = call.Db.LockFree<Game>("WHERE IsOver = 0 AND Changed < ? AND TurnEnd = ?",
                                                 DaysAgo(call, settings.SleepingDays), DateTime::MaxTicks);
    if (sleeping) DeleteGame(call, sleeping->ID);
    return sleeping.has_value();
}

}  // namespace Gushmere::Server
