#include "server/games/UserDeletion.hpp"

#include "server/games/Campaigns.hpp"
#include "server/games/Challenges.hpp"
#include "server/games/Clearing.hpp"
#include "server/games/Matches.hpp"

namespace Gushmere::Server {
namespace {

void DeleteRowsOfUser(Call& call, std::initializer_list<const char*> tables, int32_t user) {
    for (const char* table : tables) call.Db.Do(std::string("DELETE FROM ") + table + " WHERE UserID = ?", user);
}

// Deletes all data that belongs only to this user.
void DeletePrivateData(Call& call, int32_t user) {
    DeleteRowsOfUser(call, {"looks", "savecopies"}, user);
    call.Db.Do("DELETE FROM friendships WHERE UserID = ? OR FriendID = ?", user, user);
    call.Db.Do("DELETE FROM friendwishes WHERE FromID = ? OR ToID = ?", user, user);
}

}  // namespace

void GiveUpCampaign(Call& call, int32_t game, int32_t user, bool isForgotten) {
    std::optional<Game> row;
    std::optional<MpCampaign> campaign;
    // A damaged game was set aside and can't be continued, so its record needn't be changed.
    if (!call.Db.Find<AsideGame>("WHERE GameID = ?", game)) row = LockGame(call, game);
    if (row && (!row->IsOver || isForgotten)) campaign = ReadRecord(call, *row);
    if (campaign) {
        for (MpPlayer& player : campaign->CampaignPlayers) {
            if (player.UserID == user) RemovePlayer(*row, *campaign, player, isForgotten);
        }
        AdvanceAndStore(call, *row, *std::move(campaign));
    }
    if (isForgotten) call.Db.Do("DELETE FROM gameseats WHERE GameID = ? AND UserID = ?", game, user);
}

void GiveUpMatch(Call& call, int32_t id, int32_t user, bool isForgotten) {
    auto match = call.Db.Lock<Match>("WHERE ID = ?", id);
    auto seat = call.Db.Find<MatchSeat>("WHERE MatchID = ? AND UserID = ?", id, user);
    if (!match || !seat || (seat->Played && !isForgotten)) return;
    if (!seat->Played) ++match->FreeSeats;
    seat->UserID = -1;
    seat->BotName = seat->Played ? "?" : "";
    call.Db.Update(*seat);
    call.Db.Do("DELETE FROM recordings WHERE GameID = ? AND PlayerID = ?", id, seat->ID);
    UpdateMatch(call, *match);
}

void StartDeletion(Call& call, int32_t user) {
    LockPlayers(call, {user});
    const std::string nobody = DrawSecret();  // replaces the deleted user's name and codes, so that others can use them
    call.Db.Do(
        "UPDATE users SET IsLeaving = 1, Administrator = 0, Name = '', NameKey = ?, NameLook = ?, Account = ?, "
        "FriendCode = ?, TokenHash = '' WHERE ID = ? AND IsLeaving = 0",
        " " + nobody, " " + nobody, nobody, nobody, user);
    DeletePrivateData(call, user);
}

bool DeleteNextPart(Call& call, int32_t user) {
    if (!call.Db.Lock<User>("WHERE ID = ? AND IsLeaving = 1", user)) return false;
    if (const auto invited = call.Db.Find<Invitation>("WHERE UserID = ?", user)) {
        call.Db.Lock<Lobby>("WHERE ID = ?", invited->LobbyID);
        DeleteLobby(call, invited->LobbyID);
        return true;
    }
    if (const auto seat = call.Db.Find<GameSeat>("WHERE UserID = ?", user)) {
        GiveUpCampaign(call, seat->GameID, user, true);
        return true;
    }
    if (const auto seat = call.Db.Find<MatchSeat>("WHERE UserID = ?", user)) {
        GiveUpMatch(call, seat->MatchID, user, true);
        return true;
    }
    DeleteChallengeResults(call, user);
    DeletePrivateData(call, user);  // repeated, since a request that was still running may have added rows
    DeleteRowsOfUser(call, {"answers", "userstats", "leavers", "lostseats"}, user);
    call.Db.Do("DELETE FROM users WHERE ID = ?", user);
    return false;
}

bool DeletePlayerData(Call& call) {
    const auto leaving = call.FindDue<User>("IsLeaving = 1", "ID");
    if (leaving) DeleteNextPart(call, leaving->ID);
    return leaving.has_value();
}

}  // namespace Gushmere::Server
