#include <algorithm>
#include <functional>
#include <stdexcept>

#include "base/Binary.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/Campaigns.hpp"
#include "server/games/Clearing.hpp"

// Finds, lists and leaves online campaigns.
namespace Gushmere::Server {
namespace {

using Models::QueueType;

Models::RoomBegin Describe(Call& call, const Game& game) {
    Models::RoomBegin room;
    room.GameID = game.ID;
    room.ServerAdress = call.AddressOf(game.Owner);
    room.QueueType = static_cast<QueueType>(game.QueueType);
    for (const auto& player : ReadSummary(game).Players) {
        room.UserIDs.push_back(player.UserID);
        room.UserNames.push_back(call.NameOf(player.UserID));
    }
    return room;
}

// Returns a game in which the user is still waiting for others or hasn't finished a year. Also finds a game that the
// user joined a moment ago, because the server's answer may have been lost.
std::optional<Game> FindOwnGame(Call& call) {
    const int begun = call.Server.Settings.Alone ? MpCampaign::STARTING_OCCASION : 0;
    return call.Db.Find<Game>(
        "JOIN gameseats ON gameseats.GameID = games.ID WHERE gameseats.UserID = ? AND QueueType = ? AND IsOver = 0 "
        "AND (FreeSeats > 0 OR Occasion <= ? OR Joined > ?) AND games.ID" +
            NotSetAside + "ORDER BY Joined DESC, Opened DESC",
        call.User.ID, QueueType::Regular, begun, call.In(-60).Ticks);
}

// Joins a public game that waits for players. The time limit of the first year has already started, so only games with
// at least a quarter of this time left are considered.
bool JoinOpenGame(Call& call, int32_t definition) {
    const DateTime leastTime = call.In(60.0 * call.Server.Settings.TurnMinutes / 4);
    const auto row = call.Db.LockFirstFree<Game>(
        "WHERE FreeSeats > 0 AND QueueType = ? AND DefinitionID = ? AND Occasion = ? AND IsOver = 0 AND TurnEnd > ? "
        "AND NOT EXISTS "
        "(SELECT 1 FROM gameseats WHERE GameID = games.ID AND UserID = ?) AND NOT EXISTS "
        "(SELECT 1 FROM leavers WHERE GameID = games.ID AND UserID = ?) AND ID" +
            NotSetAside + "ORDER BY Opened",
        QueueType::Regular, definition, MpCampaign::STARTING_OCCASION, leastTime.Ticks, call.User.ID, call.User.ID);
    if (!row) return false;
    MpCampaign campaign = ReadRecord(call, *row);
    std::ranges::find_if(campaign.CampaignPlayers, &MpPlayer::IsFree)->UserID = call.User.ID;
    if (std::ranges::none_of(campaign.CampaignPlayers, &MpPlayer::IsFree)) campaign.FillDate = call.Now;
    AdvanceAndStore(call, *row, std::move(campaign));
    return true;
}

Models::ActiveCampaign ListWithoutSummary(Call& call, const Game& game) {
    Models::ActiveCampaign listed;
    listed.ID = game.ID;
    listed.GameFinished = game.IsOver;
    listed.QueueType = static_cast<QueueType>(game.QueueType);
    listed.CampaignServerUrl = call.AddressOf(game.Owner);
    for (int shift = 56; shift >= 0; shift -= 8) {
        listed.TimeStamp.Bytes.push_back(static_cast<uint8_t>(game.Changed >> shift));
    }
    listed.TurnEnd = game.TurnEnd;
    return listed;
}

Models::ActiveCampaign List(Call& call, const Game& game) {
    const GameSummary summary = ReadSummary(game);
    Definition definition;
    std::string levelRules;
    try {
        definition = call.Server.Definitions.Describe(call.Db, game.DefinitionID);
        levelRules = call.Server.Definitions.Get(call.Db, definition.ID)->LevelConfigName;
    } catch (const std::out_of_range& gone) {
        throw DamagedGame(game.ID, gone.what());
    }
    Models::ActiveCampaign listed = ListWithoutSummary(call, game);
    listed.PlayerStatuses = summary.Players;
    listed.SeatsFilled = FindFillTime(call, game);
    for (size_t i = 0; i < summary.Players.size(); ++i) {
        const auto& player = summary.Players[i];
        const auto& seat = summary.Seats[i];
        listed.PlayerNames.push_back(call.NameOf(player.IsBot ? seat.LeftUserID : player.UserID));
        listed.TenantNames.push_back(seat.TenantName);
        if (player.UserID != call.User.ID) continue;
        listed.Money = seat.Money;
        listed.Stocks = player.NumStocks;
        listed.HaveEstate = seat.HaveEstate;
        listed.PlayerOccasion = static_cast<int8_t>(player.PlayerOccasion);
        listed.HaveDoneAuctions = seat.HaveDoneAuctions;
        listed.Lost = seat.Lost;
    }
    listed.DefinitionID = definition.ID;
    listed.DefinitionName = definition.Name;
    listed.DefinitionVersion = definition.Version;
    listed.LevelConfigID = definition.LevelRulesID;
    listed.LevelConfigName = levelRules;
    listed.LevelConfigVersion = definition.LevelRulesID;
    return listed;
}

std::vector<Game> ListUndamagedGames(Call& call) {
    try {
        return call.Db.List<Game>(
            "JOIN gameseats ON gameseats.GameID = games.ID WHERE gameseats.UserID = ? AND gameseats.GameID" +
                NotSetAside + "AND (IsOver = 0 OR Changed > ?) ORDER BY IsOver, Changed DESC LIMIT ?",
            call.User.ID, call.InHours(-24.0 * call.Server.Settings.ListedDays).Ticks,
            call.Server.Settings.MostListed());
    } catch (const DatabaseError& error) {
        if (error.Fault != DatabaseFault::Damaged) throw;
        // Reads the user's games one by one, to find the damaged one. FindGame throws for this game, and the server
        // then excludes it from later lists.
        for (const auto& seat : call.Db.List<GameSeat>("WHERE UserID = ? AND GameID" + NotSetAside, call.User.ID)) {
            FindGame(call, seat.GameID);
        }
        throw;
    }
}

}  // namespace

Models::RoomBegin FindRoom(Call& call) {
    const Settings& settings = call.Server.Settings;
    LockPlayers(call, {call.User.ID});
    if (const auto game = FindOwnGame(call)) return Describe(call, *game);
    CheckGameLimit(call);
    const int32_t definition = call.Server.Definitions.FindCurrentID(settings.PublicCampaign);
    if (!definition) throw Refusal("no_public_campaign");
    constexpr int Seats = 4;
    const int bots = settings.Alone ? Seats - 1 : std::clamp(call.Number("numbots", 0), 0, Seats - 1);
    if (bots > 0 || !JoinOpenGame(call, definition)) {
        StartGame(call, {.DefinitionID = definition,
                         .UserIDs = {call.User.ID},
                         .Seats = Seats,
                         .Bots = bots,
                         .TurnMinutes = settings.Alone ? 0 : settings.TurnMinutes});
    }
    return Describe(call, FindOwnGame(call).value());
}

// Returns the user's campaigns, including recently finished ones. Damaged games are listed without rules, so that their
// players learn about them; older clients ignore such entries.
std::vector<Models::ActiveCampaign> GetActiveCampaigns(Call& call) {
    const auto aside = call.Db.List<AsideGame>(
        "JOIN gameseats ON gameseats.GameID = asidegames.GameID WHERE gameseats.UserID = ?", call.User.ID);
    auto games = ListUndamagedGames(call);
    // Adds the damaged games to the list without reading their rows, because SQLite can't commit a transaction that has
    // read damaged data.
    for (const AsideGame& damaged : aside) {
        Game& game = games.emplace_back();
        game.ID = damaged.GameID;
        game.Owner = call.Server.Options.Address;
        game.Changed = damaged.Since;
    }
    std::ranges::stable_sort(games, std::greater(), &Game::Changed);
    std::vector<Models::ActiveCampaign> listed;
    for (const Game& game : games) {
        const bool isAside = std::ranges::find(aside, game.ID, &AsideGame::GameID) != aside.end();
        listed.push_back(isAside ? ListWithoutSummary(call, game) : List(call, game));
    }
    return listed;
}

Models::CampaignInfo GetActiveGame(Call& call) {
    const Game game = FindGame(call, call.Number("id"));
    const auto listed = List(call, game);
    return {game.ID,
            listed.DefinitionName,
            listed.DefinitionVersion,
            listed.LevelConfigName,
            listed.LevelConfigVersion,
            listed.CampaignServerUrl,
            listed.QueueType};
}

// Leaves a game. In the first year of a public game, the seat becomes free for others; in later years and in private
// games, an AI takes over. There is no penalty. Leaving a game twice is not an error.
Models::LeaveGameResponse LeaveGame(Call& call) {
    if (call.Db.Find<Leaver>("WHERE GameID = ? AND UserID = ?", call.Number("game"), call.User.ID)) return {false};
    if (call.Db.Find<AsideGame>("WHERE GameID = ?", call.Number("game"))) {  // a damaged game can't be played any more
        LeaveFinishedCampaign(call, call.Number("game"), call.User.ID);
        return {false};
    }
    // The game no longer exists, because the last player has left.
    if (!call.Db.Find<Game>("WHERE ID = ?", call.Number("game"))) return {false};
    OpenCampaign open = LockCampaign(call, call.Number("game"));
    const bool isPublic = static_cast<QueueType>(open.Row.QueueType) == QueueType::Regular;
    if (open.Campaign.IsOver()) {
        LeaveFinishedCampaign(call, open.Row.ID, call.User.ID);
        return {false};
    }
    open.Campaign.KickPlayer(open.PlayerID, isPublic, Multiplayer::LeaveReason::Left);
    AdvanceAndStore(call, std::move(open.Row), std::move(open.Campaign));
    return {false};
}

Models::GameServer GetGameServer(Call& call) { return {call.AddressOf(FindGame(call, call.Number("gameid")).Owner)}; }

}  // namespace Gushmere::Server
