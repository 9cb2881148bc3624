/*
 * Runs matches in which every seat gets the same stored level and the scores are compared
 * afterwards. A player joins a match, downloads its level and submits a recording, which is
 * checked on the server before the score counts. What a user may see then depends on two rows: the
 * match with its deadlines and its Completed flag, and the user's own seat with its Played flag.
 * Requests that change an existing match lock it first, and repeated requests are recognized, so
 * that a lost answer never costs the player a game or a result.
 */
#include <algorithm>
#include <functional>

#include "core/multiplayer/LevelCheck.hpp"
#include "core/records/Json.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/Badges.hpp"
#include "server/games/Clearing.hpp"
#include "server/games/Matches.hpp"
#include "server/games/Recordings.hpp"

// Games in which several players play the same level independently.
namespace Gushmere::Server {
namespace {

// Reads the match without locking it. Code that goes on to change the match has to lock the row,
// as SubmitSingleGame and LeaveSingleGame do.
Match FindMatch(Call& call, int32_t id) { return Require(call.Db.Find<Match>("WHERE ID = ?", id)); }

// Also serves as the permission check: a user who has no seat in the match is refused here.
MatchSeat FindOwnSeat(Call& call, int32_t match) {
    return Require(call.Db.Find<MatchSeat>("WHERE MatchID = ? AND UserID = ?", match, call.User.ID));
}

// The stored JSON is the same for all players. The ID, deadline and queue type come from the
// match's row and the address from the current options, so a changed address also reaches players
// of older matches.
Models::SingleGameLevelInfo GetLevel(Call& call, const Match& match) {
    auto level = FromJson<Models::SingleGameLevelInfo>(match.Level);
    level.MatchID = match.ID;
    level.ServerAddress = call.AddressOf(call.Server.Options.Address);
    level.ExpirationTime = match.SubmitUntil;
    level.QueueType = static_cast<Models::QueueType>(match.QueueType);
    return level;
}

// Returns the user's name or, for an AI, the name of its character.
std::string GetSeatName(Call& call, const MatchSeat& seat) {
    return seat.UserID >= 0 ? call.NameOf(seat.UserID) : seat.BotName;
}

// Returns the score that the user may see. Other players' scores are hidden until the user has finished the level.
int GetVisibleScore(const MatchSeat& seat, const MatchSeat& own, const Match& match) {
    return own.Played || match.Completed ? seat.Score : 0;
}

// Needs the asking user's own seat, not just the match, because that seat decides whether the
// other scores are shown.
Models::SingleGameInfo Describe(Call& call, const MatchSeat& own) {
    const Match match = FindMatch(call, own.MatchID);
    Models::SingleGameInfo info{match.ID,
                                match.JoinUntil,
                                match.SubmitUntil,
                                match.Area,
                                match.Completed,
                                own.Played,
                                call.AddressOf(call.Server.Options.Address),
                                static_cast<Models::QueueType>(match.QueueType),
                                {}};
    for (const MatchSeat& seat : call.Db.List<MatchSeat>("WHERE MatchID = ? ORDER BY ID", match.ID)) {
        // AI seats have no user either, so the empty name is what marks a free seat: UserID -1
        // with a name is an AI, UserID -1 without one is open.
        const bool isOpen = seat.UserID < 0 && seat.BotName.empty();
        info.PlayerResults.push_back(
            {seat.ID, seat.UserID, GetVisibleScore(seat, own, match), isOpen, GetSeatName(call, seat), seat.Played});
    }
    return info;
}

// Prefers the match that closes soonest, so that its seats are filled in time. Private matches are
// excluded by their queue type, and players don't return to a match that they have left.
std::optional<Match> FindOpenMatch(Call& call) {
    return call.Db.LockFirstFree<Match>(
        "WHERE FreeSeats > 0 AND JoinUntil > ? AND QueueType = ? AND NOT EXISTS "
        "(SELECT 1 FROM matchseats WHERE MatchID = matches.ID AND UserID = ?) AND NOT EXISTS "
        "(SELECT 1 FROM leavers WHERE GameID = matches.ID AND UserID = ?) AND ID" +
            NotSetAside + "ORDER BY JoinUntil",
        call.Now.Ticks, Models::QueueType::Regular, call.User.ID, call.User.ID);
}

}  // namespace

Models::SingleGameLevelInfo FindSingleGame(Call& call) {
    // Without this lock, two simultaneous requests from one player could both find no recent seat
    // and both take one.
    LockPlayers(call, {call.User.ID});
    // If the player has just joined a game but the answer was lost, returns the same game.
    const auto last = call.Db.Find<MatchSeat>("WHERE UserID = ? AND Played = 0 AND Joined > ? ORDER BY Joined DESC",
                                              call.User.ID, call.In(-60).Ticks);
    if (last) return GetLevel(call, FindMatch(call, last->MatchID));
    // Comes after the search for a recent seat, so that a repeated request can't fail because its
    // own first attempt has used up the limit.
    CheckGameLimit(call);
    auto match = FindOpenMatch(call);
    if (!match)
        match = OpenMatch(call, DrawLevel(call), Models::QueueType::Regular, call.Server.Settings.SingleGameSeats);
    TakeSeat(call, *match, call.User.ID);
    return GetLevel(call, *match);
}

std::vector<Models::SingleGameInfo> GetActiveSingleGames(Call& call) {
    std::vector<Models::SingleGameInfo> games;
    // Because unplayed seats are sorted first, the limit cuts off finished games before unfinished
    // ones. With a limit of 2, unplayed seats joined at 5 and 7 are kept and a played one joined
    // at 9 is dropped.
    auto seats = call.Db.List<MatchSeat>("WHERE UserID = ? AND HasLeft = 0 AND Joined > ? AND MatchID" + NotSetAside +
                                             "ORDER BY Played, Joined DESC LIMIT ?",
                                         call.User.ID, call.InHours(-24.0 * call.Server.Settings.ListedDays).Ticks,
                                         call.Server.Settings.MostListed());
    // Puts the chosen seats in the order of the answer, newest first, whether played or not.
    std::ranges::stable_sort(seats, std::greater(), &MatchSeat::Joined);
    for (const MatchSeat& seat : seats) games.push_back(Describe(call, seat));
    return games;
}

Models::SingleGameLevelInfo GetSingleGameInfo(Call& call) {
    // Called only to refuse users who have no seat in this match.
    FindOwnSeat(call, call.Number("match"));
    return GetLevel(call, FindMatch(call, call.Number("match")));
}

void LeaveSingleGame(Call& call) {
    const auto match = call.Db.Lock<Match>("WHERE ID = ?", call.Number("match"));
    if (!match) return;  // a repeated request: the match was deleted when its last player left
    // A repeated request: the player has already left.
    if (call.Db.Find<Leaver>("WHERE GameID = ? AND UserID = ?", match->ID, call.User.ID)) return;
    // Players who have left were handled above, so a missing seat here means that the user never
    // belonged to the match.
    LeaveMatch(call, *match, FindOwnSeat(call, match->ID));
}

Models::GameServer GetSingleGameServer(Call& call) {
    FindMatch(call, call.Number("gameid"));
    return {call.AddressOf(call.Server.Options.Address)};
}

// Checks the recording before locking the match, so that other players' requests needn't wait for
// it. What was read before the check may be outdated afterwards, which is why the seat is read
// again under the lock.
void SubmitSingleGame(Call& call, const Models::SubmitSingleLevelModel& level) {
    const Match open = FindMatch(call, call.Number("match"));
    const std::string commands = PackRecording(level.ReplayCommandsBase64);
    // Returns false for an unplayed seat and true if the same recording is already stored. A
    // different recording for a played seat is refused, so nobody can replace a result with a
    // better one.
    const auto isRepeatedRequest = [&](const MatchSeat& seat) {
        if (seat.Played && !IsStored(call, {seat.MatchID, seat.ID, 0, commands})) {
            throw Refusal("singlegame_already_played");
        }
        return seat.Played;
    };
    if (isRepeatedRequest(FindOwnSeat(call, open.ID))) return;
    // Comes after the test for a repeated request, so that repeating an accepted submission still
    // succeeds when the time is up.
    if (open.SubmitUntil < call.Now.Ticks) throw Refusal("singlegame_time_is_up");
    const auto info = GetLevel(call, open);
    // All players must use the same version of the rules.
    if (level.ReplayVersion != info.ReplayVersion) throw Refusal("level_not_accepted");
    auto check = Multiplayer::LevelCheck::ForSingleLevel(
        call.Server.Rules.GetLevelRules(info.LevelConfig, info.Upgrades, info.Campaign), info.ToLevelGenInput(), {},
        level.ReplayCommandsBase64, level.ReplayVersion);
    call.Run(check);
    if (!check.Accepted()) throw Refusal("level_not_accepted");

    const auto match = call.Db.Lock<Match>("WHERE ID = ?", open.ID);
    const MatchSeat seat = FindOwnSeat(call, open.ID);  // refuses the request if the player has left in the meantime
    // An identical request may have been recorded while this one was being checked.
    if (isRepeatedRequest(seat)) return;
    RecordLevel(call, seat, check, commands);
    UpdateMatch(call, match.value());
}

// The answer stays empty until the user has played or the match is completed. Badges are chosen
// anew on each call from the candidates stored so far, so they can still move to another player
// while the match is running.
Models::SingleGameResult GetMatchResult(Call& call) {
    const Match match = FindMatch(call, call.Number("match"));
    const MatchSeat own = FindOwnSeat(call, match.ID);
    Models::SingleGameResult result;
    if (!own.Played && !match.Completed) return result;
    std::vector<Multiplayer::MpLevelBadge> deserved;
    for (const MatchBadge& badge : call.Db.List<MatchBadge>("WHERE MatchID = ? ORDER BY SeatID", match.ID)) {
        deserved.push_back({badge.Badge, badge.SeatID, Fix64::FromRaw(badge.Value), 0});
    }
    auto badges = AwardBadges(call.Server.Rules.Badges(), deserved);
    for (const MatchSeat& seat :
         call.Db.List<MatchSeat>("WHERE MatchID = ? AND Played = 1 ORDER BY Score DESC, ID", match.ID)) {
        // For a seat without a badge, the map's operator[] supplies an empty string.
        result.PlayerResults.push_back({seat.UserID, seat.ID, GetSeatName(call, seat), seat.Score, badges[seat.ID]});
    }
    return result;
}

// Returns a recording. Other players' recordings are available only when nobody can submit a result any more.
Models::GetChallengeReplay GetSingleGameReplay(Call& call) {
    const Match match = FindMatch(call, call.Number("match"));
    const MatchSeat own = FindOwnSeat(call, match.ID);
    const auto seat =
        call.Db.Find<MatchSeat>("WHERE ID = ? AND MatchID = ? AND Played = 1", call.Number("playerid"), match.ID);
    if (!seat || (!own.Played && !match.Completed)) throw Refusal(404);
    // Recordings stay hidden longer than scores: a user who has played sees the others' scores at
    // once, but could pass on their solutions while somebody is still playing.
    if (seat->ID != own.ID && !match.Completed) throw Refusal("singlegame_still_played");
    return {ReadRecording(call, match.ID, seat->ID, 0), FromJson<Models::GetChallengeLevelInput>(match.Level)};
}

}  // namespace Gushmere::Server
