/*
 * Takes matches of one level from their opening to their result. OpenMatch creates the match with
 * its seats, TakeSeat gives a seat to a person, and RecordLevel stores what was played.
 * UpdateMatch then decides whether the match is complete and, if not, when it is due again.
 * FillMatchWithAIs, PlayAiLevel and EndExpiredMatch each handle one match per call and return
 * false if none is due. Seats with the user ID -1 are open or belong to an AI, which has a
 * BotName.
 */
#include "server/games/Matches.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <array>

#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "core/multiplayer/LevelCheck.hpp"
#include "core/multiplayer/MpCampaignStats.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "core/records/Json.hpp"
#include "server/games/Badges.hpp"
#include "server/games/Faces.hpp"
#include "server/games/Recordings.hpp"
#include "server/games/Statistics.hpp"

namespace Gushmere::Server {
namespace {

void RecordStatistics(Call& call, const std::vector<MatchSeat>& seats) {
    int best = INT32_MIN;
    // AIs count here, too: if one of them has the best score, no person wins. Seats that weren't
    // played can't raise the best score.
    for (const MatchSeat& seat : seats) best = std::max(best, seat.Played ? seat.Score : INT32_MIN);
    for (const MatchSeat& seat : seats) {
        if (!seat.Played || seat.UserID < 0) continue;
        CountForUser(call, seat.UserID, Multiplayer::UserStatLabels::SINGLE_GAMES_PLAYED);
        // Several players with the same best score all win.
        if (seat.Score == best) CountForUser(call, seat.UserID, Multiplayer::UserStatLabels::SINGLE_GAMES_WON);
    }
}

}  // namespace

// Both ends of the range are possible. From 3 to 5, there are 3 values, and the remainder 0, 1 or
// 2 is added to 3. If the maximum is below the minimum, the result is the minimum.
int32_t Draw(const Area::Range& range) {
    const int count = std::max(0, range.maxValue - range.minValue) + 1;
    return range.minValue + static_cast<int32_t>(RandomNumber() % static_cast<uint64_t>(count));
}

Models::SingleGameLevelInfo DescribeLevel(const Call& call, const Area& area) {
    constexpr uint64_t SeedDigits = 10;  // the seed's last decimal digit selects the area
    Models::SingleGameLevelInfo level;
    // The ID 1234 and the index 7 give 12347. The index must be a single digit, or it would change
    // the digits of the ID. The ID is widened first, because the product may not fit into 32 bits.
    level.Seed = static_cast<uint64_t>(RandomID()) * SeedDigits + static_cast<uint64_t>(area.seedIndex);
    level.Province = area.provinceName;
    level.Campaign = area.campaignConfig;
    level.StartingMoney = area.startingMoney;
    level.Upgrades = fmt::format("{}", fmt::join(area.startingUpgrades, ","));
    // OpenMatch stores these rules as part of the level, and PlayAiLevel takes them from there. A
    // match thus doesn't depend on later changes of the server's rules.
    level.LevelConfig =
        call.Server.Rules.GetOnlineLevelRules(call.Server.Rules.GetCampaign(area.campaignConfig)->LevelConfigName);
    level.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    return level;
}

Models::SingleGameLevelInfo DrawLevel(Call& call) {
    std::vector<const Area*> areas;
    for (const Area& area : call.Server.Rules.PrivateAreas()) {
        if (!area.isBonusIsland) areas.push_back(&area);
    }
    // Needs at least one private area that isn't a bonus island, since there is no remainder by 0.
    const Area& area = *areas[RandomNumber() % areas.size()];
    Models::SingleGameLevelInfo level = DescribeLevel(call, area);
    level.OilSupply = Draw(area.oilSupplyValue);
    level.GasSupply = Draw(area.gasSupplyValue);
    level.RockAmount = Draw(area.rockSupplyValue);
    level.LavaAmount = Draw(area.magmaSupplyValue);
    return level;
}

namespace {

// Gives a free seat to an AI, which gets the name of a character.
void GiveSeatToAI(Match& match, MatchSeat& seat, size_t place) {
    constexpr std::array<const char*, 3> Machines{"ricardo", "daisy", "blanche"};
    // The names repeat after three AIs: place 3 is "ricardo" again. The seat and the match change
    // only in memory, and the caller has to store them.
    seat.BotName = Machines[place % Machines.size()];
    --match.FreeSeats;
}

// Returns whether all players in this match have finished few matches before. Against experienced AIs, such players
// would usually come last.
bool IsForBeginners(Call& call, int32_t match) {
    constexpr int FirstGames = 5;
    // Counts the people who have finished at least five matches. Users without an entry in the
    // statistics count as 0. A single experienced player is enough to make the result false.
    return call.Db.Number(
               "SELECT COUNT(*) FROM matchseats WHERE MatchID = ? AND UserID <> -1 AND COALESCE((SELECT Value FROM "
               "userstats WHERE userstats.UserID = matchseats.UserID AND Label = ?), 0) >= ?",
               match, Multiplayer::UserStatLabels::SINGLE_GAMES_PLAYED, FirstGames) == 0;
}

}  // namespace

Match OpenMatch(Call& call, const Models::SingleGameLevelInfo& level, Models::QueueType queue, int seats) {
    Match match;
    match.Level = ToJson(level);
    match.Area = level.Province;
    match.JoinUntil = call.InHours(call.Server.Settings.JoinHours).Ticks;
    match.SubmitUntil = call.InHours(call.Server.Settings.SubmitHours).Ticks;
    match.QueueType = static_cast<int32_t>(queue);
    match.FreeSeats = seats;
    match.SettleAt = match.SubmitUntil;
    // The match comes first, because its seats refer to its new ID.
    call.InsertWithNewID(match);
    const bool fillsUp = call.Server.Settings.Alone && queue == Models::QueueType::Regular;
    for (int i = 0; i < seats; ++i) {
        MatchSeat seat;
        seat.MatchID = match.ID;
        // If a server is used alone, a regular match with 4 seats gets 3 AIs and one free seat.
        // The row was inserted before, so only the returned match has the lower FreeSeats until
        // TakeSeat or UpdateMatch stores it.
        if (fillsUp && i > 0) GiveSeatToAI(match, seat, static_cast<size_t>(i - 1));
        call.InsertWithNewID(seat);
    }
    return match;
}

void TakeSeat(Call& call, Match& match, int32_t user) {
    // Throws if no seat is open, so callers must make sure that there is one.
    MatchSeat seat = call.Db.Find<MatchSeat>("WHERE MatchID = ? AND UserID = -1 AND BotName = ''", match.ID).value();
    seat.UserID = user;
    seat.Joined = call.Now.Ticks;
    call.Db.Update(seat);
    --match.FreeSeats;
    // If everybody had played, the match was due at JoinUntil. The new player still has to play,
    // so it is now due at SubmitUntil.
    match.SettleAt = match.SubmitUntil;
    call.Db.Update(match);
    std::vector<int32_t> users;
    // Includes those who joined before, because a newcomer may affect which portraits are the
    // least used among them.
    for (const MatchSeat& one : call.Db.List<MatchSeat>("WHERE MatchID = ? AND UserID <> -1", match.ID)) {
        users.push_back(one.UserID);
    }
    AssignPortraits(call, std::move(users));
}

// Must follow each change that can complete a match, such as a result, a departure or a passed
// deadline. Expects the current row, since it stores the whole match.
void UpdateMatch(Call& call, Match match) {
    const auto seats = call.Db.List<MatchSeat>("WHERE MatchID = ?", match.ID);
    // Open seats don't hold up the match. Seats of AIs do until their levels are played.
    const bool allPlayed =
        std::ranges::all_of(seats, [](const MatchSeat& seat) { return seat.Played || seat.IsOpen(); });
    const bool isPublic = static_cast<Models::QueueType>(match.QueueType) == Models::QueueType::Regular;
    const bool canBeJoined = isPublic && match.FreeSeats > 0 && match.JoinUntil > call.Now.Ticks;
    const bool wasCompleted = match.Completed;
    // A regular match with a free seat stays open until JoinUntil, even if everybody has played.
    // At SubmitUntil, a match ends in any case.
    match.Completed = match.SubmitUntil <= call.Now.Ticks || (allPlayed && !canBeJoined);
    // A completed match is never due again. Otherwise, the new time is later than now, so
    // EndExpiredMatch doesn't find the same match over and over.
    match.SettleAt = match.Completed ? DateTime::MaxTicks : allPlayed ? match.JoinUntil : match.SubmitUntil;
    call.Db.Update(match);
    // Updates may come after the end, for example when a player leaves. The statistics must count
    // a match only once.
    if (match.Completed && !wasCompleted) RecordStatistics(call, seats);
}

void RecordLevel(Call& call, MatchSeat seat, const Multiplayer::LevelCheck& level, const std::string& commands) {
    seat.Played = true;
    seat.Score = level.Profit();
    call.Db.Update(seat);
    // The recording and the badges are stored under the seat's ID, because AIs share the user ID
    // -1.
    StoreRecording(call, {seat.MatchID, seat.ID, 0, commands, seat.UserID});
    for (const auto& badge : FindBadges(call.Server.Rules.Badges(), level.Readings(), seat.ID, 0)) {
        call.Db.Insert(MatchBadge{seat.MatchID, seat.ID, badge.ID, badge.Value.m_rawValue});
    }
}

bool FillMatchWithAIs(Call& call) {
    const Settings& settings = call.Server.Settings;
    // With 24 hours to join and 30 minutes until AIs come, this is 23.5 hours from now. A match
    // whose JoinUntil is no later than that has been open for at least 30 minutes.
    const DateTime closing = call.In(3600.0 * settings.JoinHours - 60.0 * settings.MinutesUntilMachines);
    auto match = call.FindDue<Match>(
        "FreeSeats > 0 AND JoinUntil > ? AND JoinUntil <= ? AND QueueType = ? AND Completed = 0 AND EXISTS "
        "(SELECT 1 FROM matchseats WHERE MatchID = matches.ID AND UserID <> -1) AND ID" +
            NotSetAside,
        "JoinUntil", call.Now.Ticks, closing.Ticks, Models::QueueType::Regular);
    if (!match) return false;
    size_t place = 0;
    for (MatchSeat& seat : call.Db.List<MatchSeat>("WHERE MatchID = ? ORDER BY ID", match->ID)) {
        if (!seat.IsOpen()) continue;
        GiveSeatToAI(*match, seat, place++);
        call.Db.Update(seat);
    }
    // No seat is open after the loop, whatever number was stored before.
    match->FreeSeats = 0;
    UpdateMatch(call, *match);
    return true;
}

// Plays one AI's level with a scripted player. Each seat has a different play style.
bool PlayAiLevel(Call& call) {
    const std::string isMachine = "BotName > ''", isMachines = "Played = 0 AND " + isMachine;
    const auto found = call.FindDue<Match>(
        "ID IN (SELECT MatchID FROM matchseats WHERE " + isMachines + ") AND ID" + NotSetAside, "JoinUntil");
    if (!found) return false;
    const auto seat = call.Db.Find<MatchSeat>("WHERE MatchID = ? AND " + isMachines, found->ID);
    if (!seat) return true;  // another server has played this AI's level in the meantime
    const auto given = FromJson<Models::SingleGameLevelInfo>(found->Level);
    const LevelConfig rules = call.Server.Rules.GetLevelRules(given.LevelConfig, given.Upgrades, given.Campaign);
    // Counts the AIs in seats with lower IDs, which gives 0 for the first AI, 1 for the second,
    // and so on.
    const auto place = static_cast<size_t>(call.Db.Number(
        "SELECT COUNT(*) FROM matchseats WHERE MatchID = ? AND ID < ? AND " + isMachine, found->ID, seat->ID));
    // Beginners compete with the three simplest styles, and other players with all except the idle and the careless
    // one.
    const auto styles = IsForBeginners(call, found->ID) ? PlayStyles().subspan(1, 3) : PlayStyles().subspan(2);
    // In match 100 with three styles, the AIs at places 0, 1 and 2 get the styles 1, 2 and 0. The
    // match's ID varies who comes first.
    const PlayStyle& style = styles[(static_cast<size_t>(found->ID) + place) % styles.size()];
    std::string commands;
    std::optional<Multiplayer::LevelCheck> check;
    const auto play = [&] {
        const auto level = Level::Create(rules, LevelGenConfig::Classic(), given.ToLevelGenInput(), TenantLevelInput{},
                                         true, true, false, given.ReplayVersion);
        PlayLevel(*level, style);
        level->StoreWagonAssignmentCommands();
        commands = ToBase64(level->Replay->Commands);
        // The score comes from a check that runs the recorded commands, not from the level as the
        // AI played it.
        check =
            Multiplayer::LevelCheck::ForSingleLevel(rules, given.ToLevelGenInput(), {}, commands, given.ReplayVersion);
        check->Run("");
    };
    // A level takes long to play, so this happens outside a transaction and at low priority.
    call.Db.RunBetweenTransactions([&] { RunWithLowPriority(play); });
    // The match may have changed during play. It is locked and read again, because UpdateMatch
    // would otherwise overwrite newer values with those in `found`.
    const auto match = call.Db.Lock<Match>("WHERE ID = ?", found->ID);
    if (!match) return true;  // all players have left in the meantime
    RecordLevel(call, *seat, *check, commands);
    UpdateMatch(call, *match);
    return true;
}

bool EndExpiredMatch(Call& call) {
    const auto match = call.FindDue<Match>("SettleAt <= ? AND ID" + NotSetAside, "SettleAt", call.Now.Ticks);
    if (!match) return false;
    // At JoinUntil, this completes matches that everybody has played. At SubmitUntil, it also
    // completes those with missing results.
    UpdateMatch(call, *match);
    return true;
}

}  // namespace Gushmere::Server
