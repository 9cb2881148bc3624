#include "server/endpoints/Endpoints.hpp"
#include "server/games/Challenges.hpp"
#include "server/games/UserDeletion.hpp"

// Deletes and bans players.
namespace Gushmere::Server {

void DeleteUserData(Call& call) { StartDeletion(call, call.User.ID); }

// Deletes the user's results, but keeps a record of which challenges were played, so that nobody can repeat one.
void DeleteChallengeData(Call& call) { DeleteChallengeResults(call, call.User.ID); }

// Bans a user. The user's lobbies end at once, and AIs take over the user's games in the background.
void BanUser(Call& call) {
    const int32_t user = call.Number("userid");
    if (call.Db.Do("UPDATE users SET Blocked = 1 WHERE ID = ?", user) == 0) throw Refusal(404);
    call.Db.Do("UPDATE challengescores SET Banned = 1 WHERE UserID = ?", user);
    call.Db.Do("UPDATE invitations SET Declined = 1, Accepted = 0 WHERE UserID = ?", user);
    const auto next = [&] { call.Db.RunBetweenTransactions([] {}); };
    for (const GameSeat& seat : call.Db.List<GameSeat>("WHERE UserID = ?", user)) {
        next();
        GiveUpCampaign(call, seat.GameID, user, false);
    }
    for (const MatchSeat& seat : call.Db.List<MatchSeat>("WHERE UserID = ? AND Played = 0", user)) {
        next();
        GiveUpMatch(call, seat.MatchID, user, false);
    }
}

void BanScore(Call& call) {
    const int32_t score = call.Number("scoreid");
    if (call.Db.Do("UPDATE challengescores SET Banned = 1 WHERE ID = ?", score) == 0) throw Refusal(404);
}

}  // namespace Gushmere::Server
