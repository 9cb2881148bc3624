#include "server/games/Clearing.hpp"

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

void LockPlayer(Call& call) { call.Db.Lock<User>("WHERE ID = ?", call.User.ID); }

void ExpectRoomForGame(Call& call) {
    const Settings& settings = call.Server.Settings;
    if (settings.Alone) return;
    const int64_t campaigns = call.Db.Number(
        "SELECT COUNT(*) FROM gameseats JOIN games ON games.ID = GameID WHERE UserID = ? AND IsOver = 0", call.User.ID);
    const int64_t levels = call.Db.Number(
        "SELECT COUNT(*) FROM matchseats JOIN matches ON matches.ID = MatchID WHERE UserID = ? AND Played = 0 AND "
        "Completed = 0",
        call.User.ID);
    const int64_t invitations = call.Db.Number("SELECT COUNT(*) FROM lobbies WHERE CreatorID = ?", call.User.ID);
    if (campaigns + levels + invitations >= settings.GamesPerPlayer) throw Refusal("too_many_games");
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
