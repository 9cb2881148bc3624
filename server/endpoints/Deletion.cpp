#include "server/endpoints/Endpoints.hpp"
#include "server/games/Challenges.hpp"
#include "server/games/Forgetting.hpp"

// Players who want to be forgotten, and those whom an administrator sends away.
namespace Gushmere::Server {

void DeleteUserData(Call& call) { BeginToForget(call, call.User.ID); }

// That he has played stays known: nobody plays a challenge twice.
void DeleteChallengeData(Call& call) { ForgetChallenges(call, call.User.ID); }

// Nobody waits for who can't come; nor for all his games to go on without him.
void BanUser(Call& call) {
    const int32_t user = call.Number("userid");
    if (call.Db.Do("UPDATE users SET Blocked = 1 WHERE ID = ?", user) == 0) throw Refusal(404);
    call.Db.Do("UPDATE challengescores SET Banned = 1 WHERE UserID = ?", user);
    call.Db.Do("UPDATE invitations SET Declined = 1, Accepted = 0 WHERE UserID = ?", user);
    const auto next = [&] { call.Db.StepOut([] {}); };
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
    if (call.Db.Do("UPDATE challengescores SET Banned = 1 WHERE ID = ?", call.Number("scoreid")) == 0) {
        throw Refusal(404);
    }
}

}  // namespace Gushmere::Server
