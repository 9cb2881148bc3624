#include "server/games/Campaigns.hpp"

#include <algorithm>
#include <array>
#include <climits>
#include <cstdlib>
#include <new>
#include <numeric>

#include "core/campaign/TenantData.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/records/JsonFields.hpp"
#include "server/games/CampaignAnswers.hpp"
#include "server/games/Clearing.hpp"
#include "server/games/Faces.hpp"
#include "server/games/Recordings.hpp"
#include "server/games/Statistics.hpp"

GUSHMERE_JSON_RECORD(Gushmere::Server::GameSummary)

namespace Gushmere::Server {
namespace {

constexpr double HeartbeatSeconds = 2, HeartbeatTimeoutSeconds = 10;
constexpr int64_t MostPlausiblePauseDays = 30;

// Reads only the owner of a game, which is also stored in the database index. This works even if the game's row is
// damaged.
struct OwnerOfGame {
    static constexpr auto Table = "games";
    GUSHMERE_MEMBERS((std::string, Owner))
};

// Returns the record without the definition, which is stored in a separate table.
std::string WriteRecord(MpCampaign& campaign) {
    static const auto nothing = std::make_shared<const Campaign::Campaign>();
    const Campaign::CampaignPtr definition = std::exchange(campaign.Campaign, nothing);
    std::string text = campaign.ToStoredText();
    campaign.Campaign = definition;
    return text;
}

// Moves the recordings out of the campaign's record and stores them separately, because they would slow down each
// access to the record.
void ExtractRecordings(Call& call, int32_t game, MpCampaign& campaign) {
    for (MpPlayer& player : campaign.CampaignPlayers) {
        for (auto& [occasion, level] : player.LevelReplays) {
            if (!level.LevelCommands) continue;
            StoreRecording(call, {game, player.PlayerID, occasion, ToBase64(*level.LevelCommands)});
            level.LevelCommands.reset();
        }
    }
}

// Ends the game if a player owns the majority of the shares. The campaign's rules alone check this only at the
// beginning of the last year. The other players count as knocked out from the next year on, since they have still taken
// part in the current one.
bool WinByMajority(Call& call, MpCampaign& campaign) {
    const MpPlayer* winner = campaign.GetWinner();
    if (!winner || !Campaign::HasMajority(winner->Stocks) || !winner->InGame()) return false;
    for (MpPlayer& player : campaign.CampaignPlayers) {
        if (&player != winner && player.InGame()) player.KnockoutOccasion = campaign.CampaignOccasion + 1;
    }
    campaign.EndDate = call.Now;
    return true;
}

// Advances the game by one step. Returns false if a player has to make a decision first.
bool AdvanceOneStep(Call& call, MpCampaign& campaign) {
    for (MpPlayer& player : campaign.CampaignPlayers) campaign.ResolveBankruptcy(player);
    if (campaign.IsOver() || WinByMajority(call, campaign)) return false;
    const int occasion = campaign.CampaignOccasion;
    if (campaign.IsEndgame(occasion + 1)) {
        campaign.ResolveEndgameAuction();
    } else if (campaign.CanResolveLandAuction() && campaign.CanResolveStockAuction()) {
        campaign.ResolveLandAuction();
        campaign.ResolveStockAuction();
        campaign.NextOccasion();
    }
    return campaign.CampaignOccasion != occasion;
}

std::vector<int32_t> UsersOf(const MpCampaign& campaign) {
    std::vector<int32_t> users;
    for (const MpPlayer& player : campaign.CampaignPlayers) {
        // A player who left after being knocked out keeps their place in the results.
        if (player.UserID != -1 && player.LeaveReason == Multiplayer::LeaveReason::NotLeft) {
            users.push_back(player.UserID);
        }
    }
    return users;
}

// Removes players from the game's record who left or were deleted while the record couldn't be read.
void RemoveDepartedPlayers(Call& call, const Game& row, MpCampaign& campaign) {
    for (MpPlayer& player : campaign.CampaignPlayers) {
        if (player.UserID == -1) continue;
        const bool isDeleted = !call.Db.Find<User>("WHERE ID = ?", player.UserID);
        if (!isDeleted && !call.Db.Find<Leaver>("WHERE GameID = ? AND UserID = ?", row.ID, player.UserID)) continue;
        RemovePlayer(row, campaign, player, isDeleted);
    }
}

// Updates the seats in the database. Players who aren't in the record any more have left or were replaced by an AI.
void StoreSeats(Call& call, const Game& row, const std::vector<int32_t>& users) {
    const auto seats = call.Db.List<GameSeat>("WHERE GameID = ?", row.ID);
    for (const GameSeat& seat : seats) {
        if (std::ranges::find(users, seat.UserID) != users.end()) continue;
        call.Db.Insert(Leaver{row.ID, seat.UserID});
        call.Db.Do("DELETE FROM gameseats WHERE GameID = ? AND UserID = ?", row.ID, seat.UserID);
    }
    bool isJoined = false;
    for (const int32_t user : users) {
        if (std::ranges::find(seats, user, &GameSeat::UserID) == seats.end()) {
            isJoined |= call.Db.Insert(GameSeat{row.ID, user, call.Now.Ticks});
        }
    }
    if (isJoined) AssignPortraits(call, users);
}

void RecordStatistics(Call& call, const MpCampaign& campaign) {
    using namespace Multiplayer::UserStatLabels;
    constexpr std::array Places{CAMPAIGN_FIRST_TOTAL, CAMPAIGN_SECOND_TOTAL, CAMPAIGN_THIRD_TOTAL,
                                CAMPAIGN_FOURTH_TOTAL};
    const auto ranked = RankPlayers(campaign);
    for (size_t place = 0; place < ranked.size(); ++place) {
        // A player who left after being knocked out may have been deleted since.
        if (!call.Db.Find<User>("WHERE ID = ?", ranked[place]->UserID)) continue;
        CountForUser(call, ranked[place]->UserID, CAMPAIGNS_PLAYED_TOTAL);
        if (place < Places.size()) CountForUser(call, ranked[place]->UserID, Places[place]);
    }
}

// Returns the year that all remaining players have reached. The next year begins when the last of them has finished
// this year's level.
int FindYear(const GameSummary& summary) {
    int year = INT_MAX;
    for (const auto& player : summary.Players) {
        if (player.KnockoutOccasion == 0) year = std::min(year, player.PlayerOccasion);
    }
    return year;
}

int64_t GetTurnEnd(const Call& call, const Game& row) {
    constexpr double SecondsPerMinute = 60;
    return row.TurnMinutes > 0 ? call.In(row.TurnMinutes * SecondsPerMinute).Ticks : DateTime::MaxTicks;
}

// Each new player restarts the time after which AIs fill the free seats. In total, a game waits at most LongestWait
// times this time.
constexpr int LongestWait = 6;
double GetFillSeconds(const Call& call) { return 60.0 * call.Server.Settings.MinutesUntilMachines; }

OpenCampaign Open(Call& call, const Game& row) {
    if (row.Owner != call.Server.Options.Address) throw Refusal(491);
    OpenCampaign open{row, ReadRecord(call, row), 0};
    const auto& players = open.Campaign.CampaignPlayers;
    const auto own = std::ranges::find(players, call.User.ID, &MpPlayer::UserID);
    if (own == players.end()) throw Refusal(404);
    open.PlayerID = own->PlayerID;
    return open;
}

}  // namespace

GameSummary ReadSummary(const Game& game) {
    try {
        return FromJson<GameSummary>(game.Summary);
    } catch (const JsonError& error) {
        throw DamagedGame(game.ID, error.what());
    }
}

// Returns the game's row as read by `find`. Throws a DamagedGame if the row can't be read.
template <class Find>
std::optional<Game> ReadRow(int32_t id, Find find) {
    try {
        return find();
    } catch (const DatabaseError& error) {
        if (error.Fault == DatabaseFault::Damaged) throw DamagedGame(id, error.what());
        throw;
    }
}

Game FindGame(Call& call, int32_t id) {
    return Require(ReadRow(id, [&] {
        return call.Db.Find<Game>(
            "WHERE ID = ? AND EXISTS (SELECT 1 FROM gameseats WHERE GameID = games.ID AND UserID = ?)", id,
            call.User.ID);
    }));
}

OpenCampaign ReadCampaign(Call& call, int32_t id) { return Open(call, FindGame(call, id)); }
OpenCampaign LockCampaign(Call& call, int32_t id) { return Open(call, Require(LockGame(call, id))); }

std::optional<Game> LockGame(Call& call, int32_t id) {
    return ReadRow(id, [&] { return call.Db.Lock<Game>("WHERE ID = ?", id); });
}

MpCampaign ReadRecord(Call& call, const Game& row) {
    const auto define = [&](int id) { return call.Server.Definitions.Get(call.Db, id); };
    try {
        const auto record = call.Db.Find<GameRecord>("WHERE ID = ?", row.ID);
        if (!record) throw DamagedGame(row.ID, "The campaign's record is missing.");
        return MpCampaign::FromStoredText(record->Record, define);
    } catch (const DatabaseError& error) {
        if (error.Fault == DatabaseFault::Damaged) throw DamagedGame(row.ID, error.what());
        throw;
    } catch (const std::bad_alloc&) {
        throw;
    } catch (const std::exception& error) {
        throw DamagedGame(row.ID, error.what());
    }
}

void RemovePlayer(const Game& row, MpCampaign& campaign, MpPlayer& player, bool isForgotten) {
    if (!row.IsOver) campaign.KickPlayer(player.PlayerID, false, Multiplayer::LeaveReason::Left);
    if (!isForgotten) return;
    player.OldUserID = player.UserID = -1;
    player.IsBot = true;
}

void AdvanceAndStore(Call& call, Game row, MpCampaign campaign) {
    RemoveDepartedPlayers(call, row, campaign);
    std::vector<int32_t> users = UsersOf(campaign);
    const bool wasOver = row.IsOver;
    if (wasOver) {  // removes players who have left, but are still listed in the results
        std::erase_if(users, [&](int32_t user) {
            return !call.Db.Find<GameSeat>("WHERE GameID = ? AND UserID = ?", row.ID, user);
        });
    }
    if (users.empty()) {  // no player is left, so the game can be deleted
        if (!wasOver) RecordStatistics(call, campaign);
        return DeleteGame(call, row.ID);
    }
    while (AdvanceOneStep(call, campaign)) continue;
    row.IsOver = campaign.IsOver();
    if (row.IsOver && !wasOver) RecordStatistics(call, campaign);
    const GameSummary summary = Summarize(campaign);
    // If a new player takes a free seat, the year's time limit doesn't start again. Otherwise, players who join and
    // leave could delay the game for ever.
    const int year = FindYear(summary);
    const bool isNew = row.Occasion != campaign.CampaignOccasion || year > row.Year;
    row.Year = std::max(row.Year, year);
    if (isNew) row.TurnEnd = GetTurnEnd(call, row);
    if (row.IsOver) row.TurnEnd = DateTime::MaxTicks;
    row.Occasion = campaign.CampaignOccasion;
    row.Changed = call.Now.Ticks;
    row.FreeSeats = static_cast<int32_t>(std::ranges::count_if(campaign.CampaignPlayers, &MpPlayer::IsFree));
    row.Summary = ToJson(summary);
    ExtractRecordings(call, row.ID, campaign);
    StoreSeats(call, row, users);
    call.Db.Update(row);
    call.Db.Update(GameRecord{row.ID, WriteRecord(campaign)});
}

void Decide(Call& call, const Decision& decision, const DecisionTest& isMade) {
    OpenCampaign open = LockCampaign(call, call.Number("game"));
    if (isMade && isMade(open.Campaign, open.Player())) return;
    if (open.Campaign.IsOver() || !open.Player().InGame()) throw Refusal("campaign_is_over");
    decision(open.Campaign, open.Player());
    AdvanceAndStore(call, std::move(open.Row), std::move(open.Campaign));
}

Game StartGame(Call& call, const NewGame& wish) {
    std::vector<int32_t> playerIDs(static_cast<size_t>(wish.Seats));
    std::iota(playerIDs.begin(), playerIDs.end(), 1);
    Game row;
    row.DefinitionID = wish.DefinitionID;
    row.QueueType = static_cast<int32_t>(wish.QueueType);
    row.Owner = call.Server.Options.Address;
    row.Opened = call.Now.Ticks;
    row.TurnMinutes = wish.TurnMinutes;
    row.Difficulty = wish.Difficulty;
    call.InsertWithNewID(row);
    const auto money = wish.StartingMoney < 0 ? std::nullopt : std::optional(wish.StartingMoney);
    MpCampaign campaign =
        MpCampaign::StartNewCampaign(call.Server.Definitions.Get(call.Db, wish.DefinitionID), wish.DefinitionID, row.ID,
                                     wish.UserIDs, playerIDs, wish.Bots, money);
    row.StartingMoney = campaign.GameSettings.TenantStartingMoney.value();
    call.Db.Insert(GameRecord{row.ID, ""});
    AdvanceAndStore(call, row, std::move(campaign));
    return row;
}

// ---- Background tasks

bool EndTurn(Call& call) {
    // Finds a game whose time limit has passed; finished games have none. The query reads only indexed columns, so it
    // finds the game's ID even if the rest of the row is damaged.
    const auto due = call.FindDue<Game>("TurnEnd <= ? AND ID" + NotSetAside, "TurnEnd", call.Now.Ticks);
    if (!due) return false;
    const MpCampaign before = ReadRecord(call, *due);
    std::vector<Multiplayer::LevelCheck> untouched;
    call.Db.RunBetweenTransactions([&] { RunWithLowPriority([&] { untouched = before.PlayUntouchedLevels(""); }); });
    auto row = call.Db.Lock<Game>("WHERE ID = ? AND TurnEnd <= ?", due->ID, call.Now.Ticks);
    if (!row) return true;  // a player has acted in the meantime
    // Extends only the current turn, not the year. Otherwise, a player could extend the year for ever by acting at the
    // last moment.
    row->TurnEnd = GetTurnEnd(call, *row);
    MpCampaign campaign = ReadRecord(call, *row);
    for (const MpPlayer* kicked : campaign.SkipTurn(call.Server.Settings.MissedTurns, "", untouched)) {
        call.Db.Insert(LostSeat{row->ID, kicked->OldUserID});
    }
    AdvanceAndStore(call, *row, std::move(campaign));
    return true;
}

int64_t FindFillTime(Call& call, const Game& game) {
    if (game.FreeSeats == 0 || game.IsOver) return 0;
    const int64_t joined = call.Db.Number("SELECT MAX(Joined) FROM gameseats WHERE GameID = ?", game.ID);
    const int64_t wait = call.In(GetFillSeconds(call)).Ticks - call.Now.Ticks;
    return std::min(joined + wait, game.Opened + LongestWait * wait);
}

// Fills free seats with AIs if nobody has joined for a while, or if the game has waited too long in total because
// players join and leave. FindFillTime announces this time.
bool FillCampaignWithAIs(Call& call) {
    const double seconds = GetFillSeconds(call);
    const auto row = call.FindDue<Game>(
        "FreeSeats > 0 AND IsOver = 0 AND (Opened <= ? OR NOT EXISTS (SELECT 1 FROM gameseats WHERE GameID = games.ID "
        "AND Joined > ?)) AND ID" +
            NotSetAside,
        "Opened", call.In(-LongestWait * seconds).Ticks, call.In(-seconds).Ticks);
    if (!row) return false;
    MpCampaign campaign = ReadRecord(call, *row);
    for (MpPlayer& player : campaign.CampaignPlayers) {
        if (player.UserID == -1) player.IsBot = true;
    }
    campaign.FillDate = call.Now;
    campaign.DoAiStuff();
    AdvanceAndStore(call, *row, std::move(campaign));
    return true;
}

void UpdateHeartbeat(Call& call) {
    call.Db.Do(
        "INSERT INTO processes (Address, Seen) VALUES (?, ?) ON CONFLICT (Address) DO UPDATE SET Seen = excluded.Seen "
        "WHERE processes.Seen < ?",
        call.Server.Options.Address, call.Now.Ticks, call.In(-HeartbeatSeconds).Ticks);
}

// If no server was running for a while, extends all time limits by the duration of this pause. If the clock was set
// back, moves them back by as much. If it moved by many days, it is or was probably wrong. Then games and accounts
// don't count as older either, so that none is deleted too early. Does nothing if another server's clock is ahead: they
// would otherwise move all times back and forth, and games would end in between.
void ExtendTimeLimits(Call& call) {
    if (call.Db.IsPostgres()) call.Db.Number("SELECT 1 FROM (SELECT pg_advisory_xact_lock(2)) AS alone");
    const std::string& own = call.Server.Options.Address;
    if (call.Db.Find<Process>("WHERE Address <> ? AND Seen > ?", own, call.Now.Ticks)) return;
    const int64_t last = call.Db.Number("SELECT COALESCE(MAX(Seen), 0) FROM processes");
    const int64_t slept = call.Now.Ticks - last;  // negative if the clock was set back
    if (last == 0 || std::abs(slept) <= HeartbeatTimeoutSeconds * DateTime::TicksPerSecond) return;
    const bool isLong = std::abs(slept) > MostPlausiblePauseDays * 24 * 3600 * DateTime::TicksPerSecond;
    call.Db.Do("UPDATE games SET TurnEnd = TurnEnd + ? WHERE IsOver = 0 AND TurnEnd < ?", slept,
               DateTime::MaxTicks - std::abs(slept));
    call.Db.Do("UPDATE games SET Opened = Opened + ? WHERE FreeSeats > 0 AND IsOver = 0", slept);
    call.Db.Do(
        "UPDATE gameseats SET Joined = Joined + ? WHERE GameID IN (SELECT ID FROM games WHERE FreeSeats > 0 AND IsOver "
        "= 0)",
        slept);
    call.Db.Do(
        std::string("UPDATE matches SET JoinUntil = JoinUntil + ?, SubmitUntil = SubmitUntil + ?, SettleAt = SettleAt "
                    "+ ?") +
            (isLong ? "" : " WHERE Completed = 0"),
        slept, slept, slept);
    call.Db.Do("UPDATE processes SET Seen = ? WHERE Address = ?", call.Now.Ticks, own);
    if (!isLong) return;
    // If the clock was set back, rows that have been written since aren't moved.
    const int64_t after = slept < 0 ? call.Now.Ticks : 0;
    call.Db.Do("UPDATE games SET Changed = Changed + ? WHERE Changed > ?", slept, after);
    call.Db.Do("UPDATE lobbies SET Created = Created + ? WHERE Created > ?", slept, after);
    call.Db.Do("UPDATE users SET Seen = Seen + ? WHERE Seen > ?", slept, after);
    call.News.push_back("The clock has moved by " + std::to_string(slept / DateTime::TicksPerSecond / 3600 / 24) +
                        " days since the server was last active. Nothing counts as older because of that.");
}

bool AdoptAbandonedGames(Call& call) {
    ExtendTimeLimits(call);
    UpdateHeartbeat(call);
    // Takes over the games of servers that have stopped. Checks each server instead of each game, because searching
    // through all games every second would block requests that write.
    const std::string& own = call.Server.Options.Address;
    auto game = call.Db.Find<OwnerOfGame>("ORDER BY Owner");
    for (; game; game = call.Db.Find<OwnerOfGame>("WHERE Owner > ? ORDER BY Owner", game->Owner)) {
        const bool isAlive = game->Owner == own || call.Db.Find<Process>("WHERE Address = ? AND Seen >= ?", game->Owner,
                                                                         call.In(-HeartbeatTimeoutSeconds).Ticks);
        if (!isAlive) call.Db.Do("UPDATE games SET Owner = ? WHERE Owner = ?", own, game->Owner);
    }
    return false;
}

}  // namespace Gushmere::Server
