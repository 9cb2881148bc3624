#include "server/endpoints/Endpoints.hpp"
#include "server/games/Campaigns.hpp"
#include "server/games/Matches.hpp"

// Players who want to be forgotten, and those whom an administrator sends away.
namespace Gushmere::Server {
namespace {

// Machines take over what others still play.
void LeaveCampaigns(Call& call, int32_t user, bool isForgotten) {
    for (const GameSeat& seat : call.Db.List<GameSeat>("WHERE UserID = ? ORDER BY GameID", user)) {
        const Game row = call.Db.Lock<Game>("WHERE ID = ?", seat.GameID).value();
        if (row.IsOver && !isForgotten) continue;
        MpCampaign campaign;
        try {
            campaign = ReadRecord(call, row);
        } catch (const DamagedGame&) {
            continue;  // nobody plays there any more
        }
        for (MpPlayer& player : campaign.CampaignPlayers) {
            if (player.UserID != user) continue;
            campaign.KickPlayer(player.PlayerID, false, Multiplayer::LeaveReason::Left);
            if (isForgotten) player.OldUserID = -1;
        }
        SettleAndStore(call, row, std::move(campaign));
    }
}

void LeaveMatches(Call& call, int32_t user, bool isForgotten) {
    for (MatchSeat& seat : call.Db.List<MatchSeat>("WHERE UserID = ? ORDER BY MatchID", user)) {
        Match match = call.Db.Lock<Match>("WHERE ID = ?", seat.MatchID).value();
        if (seat.Played && !isForgotten) continue;
        if (!seat.Played) ++match.FreeSeats;
        seat.UserID = -1;
        seat.BotName = seat.Played ? "?" : "";
        call.Db.Update(seat);
        call.Db.Do("DELETE FROM recordings WHERE GameID = ? AND PlayerID = ?", match.ID, seat.ID);
        SettleMatch(call, match);
    }
}

void ForgetChallenges(Call& call) {
    call.Db.Do("DELETE FROM challengerecordings WHERE ScoreID IN (SELECT ID FROM challengescores WHERE UserID = ?)",
               call.User.ID);
    call.Db.Do("DELETE FROM challengescores WHERE UserID = ?", call.User.ID);
}

}  // namespace

void DeleteUserData(Call& call) {
    LeaveCampaigns(call, call.User.ID, true);
    LeaveMatches(call, call.User.ID, true);
    ForgetChallenges(call);
    call.Db.Do("DELETE FROM invitations WHERE LobbyID IN (SELECT LobbyID FROM invitations WHERE UserID = ?)",
               call.User.ID);
    call.Db.Do("DELETE FROM lobbies WHERE NOT EXISTS (SELECT 1 FROM invitations WHERE LobbyID = lobbies.ID)");
    call.Db.Do("DELETE FROM friendships WHERE UserID = ? OR FriendID = ?", call.User.ID, call.User.ID);
    call.Db.Do("DELETE FROM friendwishes WHERE FromID = ? OR ToID = ?", call.User.ID, call.User.ID);
    for (const char* table :
         {"userkeys", "looks", "savecopies", "copyreaders", "userstats", "gameseats", "leavers", "lostseats"}) {
        call.Db.Do(std::string("DELETE FROM ") + table + " WHERE UserID = ?", call.User.ID);
    }
    call.Db.Do("DELETE FROM users WHERE ID = ?", call.User.ID);
}

// That he has played stays known: nobody plays a challenge twice.
void DeleteChallengeData(Call& call) { ForgetChallenges(call); }

void BanUser(Call& call) {
    const int32_t user = call.Number("userid");
    if (call.Db.Do("UPDATE users SET Blocked = 1 WHERE ID = ?", user) == 0) throw Refusal(404);
    call.Db.Do("UPDATE challengescores SET Banned = 1 WHERE UserID = ?", user);
    LeaveCampaigns(call, user, false);  // nobody waits for who can't come
    LeaveMatches(call, user, false);
}

void BanScore(Call& call) {
    if (call.Db.Do("UPDATE challengescores SET Banned = 1 WHERE ID = ?", call.Number("scoreid")) == 0) {
        throw Refusal(404);
    }
}

}  // namespace Gushmere::Server
