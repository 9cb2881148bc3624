#include "server/games/Challenges.hpp"

#include <algorithm>
#include <tuple>

#include "core/level/CommandTable.hpp"
#include "core/level/Level.hpp"
#include "core/multiplayer/LevelCheck.hpp"
#include "core/multiplayer/MpCampaignStats.hpp"
#include "core/records/Json.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/Recordings.hpp"
#include "server/games/Statistics.hpp"

// The challenge of the day and its leaderboard.
namespace Gushmere::Server {
namespace {

constexpr int ShownHighscores = 10, LongestPage = 100;

Challenge FindChallenge(Call& call, int32_t id) {
    return Require(call.Db.Find<Challenge>("WHERE ID = ? AND StartDate <= ?", id, call.Now.Ticks));
}
Challenge FindChallenge(Call& call) { return FindChallenge(call, call.Number("challenge")); }

std::optional<ChallengeScore> FindScore(Call& call, int32_t challenge, int32_t user) {
    return call.Db.Find<ChallengeScore>("WHERE ChallengeID = ? AND UserID = ?", challenge, user);
}

// Combines depth and money into one number, where lower is better, so that a single index can sort the results.
int64_t GetPlace(int depth, int score) { return -((int64_t{depth} << 32) + score); }

constexpr const char* BestFirst = " ORDER BY Place, Sent, ID";

// Returns a page of the leaderboard. Results before the page are only read from the index, which is fast.
std::vector<ChallengeScore> ListPage(Call& call, int32_t challenge, bool banned, int limit, int offset) {
    return call.Db.List<ChallengeScore>(
        std::string("WHERE ID IN (SELECT ID FROM challengescores WHERE ChallengeID = ? AND Banned = ?") + BestFirst +
            " LIMIT ? OFFSET ?)" + BestFirst,
        challenge, banned, limit, offset);
}

std::vector<Models::PlayerScore> Show(Call& call, const std::vector<ChallengeScore>& scores) {
    std::vector<Models::PlayerScore> shown;
    for (const ChallengeScore& score : scores) {
        shown.push_back({score.ID, call.NameOf(score.UserID), score.Score, score.Depth, score.UserID,
                         Level::LATEST_REPLAY_VERSION});
    }
    return shown;
}

int GetLimit(const Call& call) { return std::clamp(call.Number("limit", ShownHighscores), 1, LongestPage); }
int GetOffset(const Call& call) { return std::max(0, call.Number("offset", 0)); }

bool RequestsBanned(const Call& call) {
    const bool asks = call.Text("banned") == "True";
    if (asks && !IsAdministrator(call.Server.Settings, call.User)) throw Refusal(403);
    return asks;
}

Models::RowCount CountScores(Call& call, bool banned) {
    return {
        static_cast<int32_t>(call.Db.Number("SELECT COUNT(*) FROM challengescores WHERE ChallengeID = ? AND Banned = ?",
                                            call.Number("challenge"), banned))};
}

int CountBetter(Call& call, const ChallengeScore& own) {
    return static_cast<int>(call.Db.Number(
        "SELECT COUNT(*) FROM challengescores WHERE ChallengeID = ? AND Banned = 0 AND (Place, Sent, ID) < (?, ?, ?)",
        own.ChallengeID, own.Place, own.Sent, own.ID));
}

const std::string AmongFriends =
    " ChallengeID = ? AND Banned = 0 AND UserID IN "
    "(SELECT FriendID FROM friendships WHERE friendships.UserID = ? UNION ALL SELECT CAST(? AS BIGINT))";

Models::GetChallengeInfo Describe(Call& call, const Challenge& challenge) {
    const auto best = ListPage(call, challenge.ID, false, ShownHighscores, 0);
    return {challenge.ID,       Show(call, best),    challenge.Province,
            challenge.Campaign, challenge.StartDate, challenge.EndDate};
}

// Recordings are available after the player's own attempt or when the challenge is over, and always to administrators.
Models::GetChallengeReplay ShowRecording(Call& call, const ChallengeScore& score) {
    const Challenge challenge = FindChallenge(call, score.ChallengeID);
    const bool mayWatch = challenge.EndDate <= call.Now.Ticks || FindScore(call, challenge.ID, call.User.ID) ||
                          IsAdministrator(call.Server.Settings, call.User);
    if (!mayWatch) throw Refusal("challenge_play_first");
    return {ReadRecording(call, challenge.ID, score.ID, 0), FromJson<Models::GetChallengeLevelInput>(challenge.Level)};
}

// Returns the commands of a recording that a level can refuse, such as purchases, except for the scanner's preview. All
// others are free, so that anybody could add thousands of them. If the recording is damaged, returns none; the level's
// check then reports the error.
std::vector<LevelCommand> ReadPurchases(const std::string& recording) try {
    auto commands = Multiplayer::LevelCheck::Unpack(recording);
    std::erase_if(commands, [](const LevelCommand& command) {
        const CommandRow* row = FindCommand(command.CommandID);
        return !row || !row->Refusal || row->ID == CommandIDs::CREATESCANNERGHOST;
    });
    return commands;
} catch (const Base::BinaryError&) {
    return {};
}

// Returns whether two recordings share this percentage of the shorter one's purchases, at one common delay from which
// each purchase may deviate by some ticks. Recordings that share fewer than `fewestMoments` never count, because their
// times could match by chance.
bool SharePurchases(const std::vector<LevelCommand>& own, const std::vector<LevelCommand>& known, size_t percentage,
                    int deviation, int fewestMoments) {
    constexpr size_t MostCompared = 64;  // limits the work; of longer recordings, evenly distributed commands are used
    struct Shared {
        int Commands = 0, Moments = 0;
        const LevelCommand* Last = nullptr;
    };
    const auto& [shorter, longer] = own.size() < known.size() ? std::tie(own, known) : std::tie(known, own);
    const size_t step = shorter.size() / MostCompared + 1;
    const size_t compared = (shorter.size() + step - 1) / step;
    std::vector<Shared> byDelay(1 << 16);  // delays that differ by a multiple of this size share an entry
    for (size_t i = 0; i < shorter.size(); i += step) {
        const LevelCommand& command = shorter[i];
        for (const LevelCommand& other : longer) {
            if (other.CommandID != command.CommandID) continue;
            for (int ticks = deviation; ticks >= -deviation; --ticks) {
                Shared& shared = byDelay[static_cast<uint16_t>(int64_t{other.Age} - command.Age + ticks)];
                if (shared.Last == &command) break;  // an earlier command has already counted for the rest
                ++shared.Commands;
                if (!shared.Last || shared.Last->Age != command.Age) ++shared.Moments;
                shared.Last = &command;
            }
        }
    }
    return std::ranges::any_of(byDelay, [&](const Shared& shared) {
        return shared.Moments >= fewestMoments && static_cast<size_t>(shared.Commands) * 100 >= compared * percentage;
    });
}

// Returns whether one recording is a copy of the other. Neither added purchases nor other places hide a copy, nor does
// moving the purchases by a few ticks. Honest players may do the same things in the same order, but not at the same
// times. The more the times may deviate, the more purchases must match.
bool IsCopy(const std::vector<LevelCommand>& own, const std::vector<LevelCommand>& known) {
    return SharePurchases(own, known, 75, 0, 8) || SharePurchases(own, known, 90, 1, 8) ||
           SharePurchases(own, known, 90, 4, 16);
}

// Returns whether a player submits a recording by somebody else. Players can watch others after their own attempt, and
// could submit those recordings with a second account. Only the best recordings are compared, because others aren't
// worth copying.
bool IsCopied(Call& call, const Challenge& challenge, const std::string& commands) {
    const std::vector<LevelCommand> own = ReadPurchases(commands);
    const auto best = call.Db.List<Recording>(
        std::string("WHERE GameID = ? AND PlayerID IN (SELECT ID FROM challengescores WHERE ChallengeID = ?") +
            BestFirst + " LIMIT ?)",
        challenge.ID, challenge.ID, LongestPage);
    bool isKnown = false;
    call.RunOutsideTransaction([&] {
        isKnown = std::ranges::any_of(
            best, [&](const Recording& known) { return IsCopy(own, ReadPurchases(known.Commands)); });
    });
    return isKnown;
}

Multiplayer::LevelCheck MakeCheck(const Call& call, const Challenge& challenge,
                                  const Models::PostChallengeScore& played) {
    const auto level = FromJson<Models::GetChallengeLevelInput>(challenge.Level);
    const LevelConfig rules = call.Server.Rules.GetLevelRules(level.LevelConfig, level.Upgrades, level.Campaign);
    const TenantLevelInput brought{level.Dynamites};
    const auto check = [&](const auto& input) {
        return Multiplayer::LevelCheck::ForSingleLevel(rules, input, brought, played.ReplayCommandsBase64,
                                                       played.ReplayVersion);
    };
    return level.DeepMode ? check(level.ToDeepModeLevelGenInput()) : check(level.ToLevelGenInput());
}

}  // namespace

// ---- The level

std::vector<Models::GetChallenge> GetChallenges(Call& call) {
    std::vector<Models::GetChallenge> listed;
    for (const Challenge& challenge :
         call.Db.List<Challenge>("WHERE StartDate <= ? ORDER BY StartDate DESC LIMIT ? OFFSET ?", call.Now.Ticks,
                                 GetLimit(call), GetOffset(call))) {
        listed.push_back({challenge.ID, challenge.StartDate, challenge.EndDate, challenge.Province});
    }
    return listed;
}

Models::GetChallengeInfo GetCurrentChallenge(Call& call) { return Describe(call, Require(FindCurrentChallenge(call))); }

Models::GetChallengeInfo GetChallengeInfo(Call& call) { return Describe(call, FindChallenge(call)); }

Models::GetChallengeLevelInput GetChallengeLevelInput(Call& call) {
    return FromJson<Models::GetChallengeLevelInput>(FindChallenge(call).Level);
}

// Replays the level and records the resulting score. Each player can submit only one score per challenge.
void SumbitChallengeScore(Call& call, const Models::PostChallengeScore& played) {
    const Challenge challenge = FindChallenge(call, played.ChallengeID);
    // Identifies the player by their login secret, because the account's number may have belonged to somebody else
    // before.
    const ChallengePlay play{challenge.ID, HashSecret(call.User.Account + " " + call.User.TokenHash)};
    const std::string commands = PackRecording(played.ReplayCommandsBase64);
    const auto isRepeatedRequest = [&] {
        if (!call.Db.Find<ChallengePlay>("WHERE ChallengeID = ? AND Player = ?", play.ChallengeID, play.Player)) {
            return false;
        }
        const auto score = FindScore(call, challenge.ID, call.User.ID);
        if (!score || !IsStored(call, {challenge.ID, score->ID, 0, commands}))
            throw Refusal("challenge_already_played");
        return true;
    };
    if (isRepeatedRequest()) return;
    if (challenge.EndDate <= call.Now.Ticks) throw Refusal("challenge_is_over");
    const int version = FromJson<Models::GetChallengeLevelInput>(challenge.Level).ReplayVersion;  // the same for all
    if (played.ReplayVersion != version) throw Refusal("level_not_accepted");
    if (IsCopied(call, challenge, commands)) throw Refusal("challenge_recording_known");
    auto check = MakeCheck(call, challenge, played);
    call.Run(check);
    if (!check.Accepted()) throw Refusal("level_not_accepted");

    if (!call.Db.Insert(play)) {
        isRepeatedRequest();
        return;
    }
    ChallengeScore score{0, challenge.ID, call.User.ID, check.Profit(), check.Depth(), 0, call.Now.Ticks, false};
    score.Place = GetPlace(score.Depth, score.Score);
    call.InsertWithNewID(score);
    StoreRecording(call, {challenge.ID, score.ID, 0, commands, call.User.ID});
    CountForUser(call, call.User.ID, Multiplayer::UserStatLabels::CHALLENGES_PLAYED_TOTAL);
}

Models::GetChallengeReplay GetChallengeReplay(Call& call) {
    return ShowRecording(call, Require(FindScore(call, call.Number("challenge"), call.Number("user"))));
}
Models::GetChallengeReplay GetChallengeReplayByID(Call& call) {
    return ShowRecording(call, Require(call.Db.Find<ChallengeScore>("WHERE ID = ?", call.Number("score"))));
}

// ---- The leaderboard

Models::GetChallengeScore GetChallengeScore(Call& call) {
    const ChallengeScore score = Require(FindScore(call, call.Number("challengeid"), call.Number("userid")));
    return {score.ID, score.ChallengeID, score.UserID, score.Score, score.Depth, CountBetter(call, score) + 1};
}

std::vector<Models::PlayerScore> GetTopScores(Call& call) {
    return Show(call, ListPage(call, call.Number("challenge"), RequestsBanned(call), GetLimit(call), GetOffset(call)));
}
Models::RowCount GetTopScoresNumRows(Call& call) { return CountScores(call, RequestsBanned(call)); }

std::vector<Models::PlayerScore> GetFriendScores(Call& call) {
    return Show(call, call.Db.List<ChallengeScore>("WHERE" + AmongFriends + BestFirst + " LIMIT ? OFFSET ?",
                                                   call.Number("challenge"), call.User.ID, call.User.ID, GetLimit(call),
                                                   GetOffset(call)));
}
Models::RowCount GetFriendScoresNumRows(Call& call) {
    return {static_cast<int32_t>(call.Db.Number("SELECT COUNT(*) FROM challengescores WHERE" + AmongFriends,
                                                call.Number("challenge"), call.User.ID, call.User.ID))};
}

// Returns a page of the leaderboard. If the request contains no page, returns the one with the player's own result.
Models::MyNearHighscore GetMyNearScores(Call& call) {
    const auto own = FindScore(call, call.Number("challenge"), call.User.ID);
    if (!own) throw Refusal("challenge_not_submitted_score");
    const int limit = GetLimit(call);
    const int offset = call.Number("offset", -1);
    const int page = (offset < 0 ? CountBetter(call, *own) : offset) / limit;
    return {Show(call, ListPage(call, own->ChallengeID, false, limit, page * limit)), page};
}
Models::RowCount GetMyScoresNumRows(Call& call) { return CountScores(call, false); }

// Returns the user's best ranks among the last hundred challenges that they played.
Models::UserRankedChallengeScores GetTopUserScores(Call& call) {
    Models::UserRankedChallengeScores best{{}, call.Number("id")};
    const auto scores =
        call.Db.List<ChallengeScore>("WHERE UserID = ? AND Banned = 0 ORDER BY Sent DESC LIMIT 100", best.UserID);
    for (const ChallengeScore& score : scores) {
        const Challenge challenge = FindChallenge(call, score.ChallengeID);
        best.RankedChallengeScores.push_back({challenge.ID, challenge.Province, challenge.StartDate, challenge.EndDate,
                                              score.Depth, score.Score, CountBetter(call, score) + 1});
    }
    std::ranges::stable_sort(best.RankedChallengeScores, {}, &Models::RankedChallengeScore::Position);
    const auto count = static_cast<size_t>(std::clamp(call.Number("count", ShownHighscores), 0, LongestPage));
    if (best.RankedChallengeScores.size() > count) best.RankedChallengeScores.resize(count);
    return best;
}

}  // namespace Gushmere::Server
