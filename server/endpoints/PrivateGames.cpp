#include <algorithm>

#include "core/multiplayer/RoomLimits.hpp"
#include "core/records/Json.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/Campaigns.hpp"
#include "server/games/Clearing.hpp"
#include "server/games/Matches.hpp"

// Games among friends. A game begins when all invited players have accepted. If somebody declines, the host can play
// without them, invite somebody else, or cancel the game.
namespace Gushmere::Server {
namespace {

constexpr size_t MostPlayers = 4;
constexpr int MostShownLobbies = 100;

// Returns the invited players with the host in the first seat, whether or not the list contains the host.
std::vector<int32_t> ReadPlayers(Call& call, const std::vector<int32_t>& wished) {
    std::vector<int32_t> players{call.User.ID};
    for (const int32_t user : wished) {
        if (std::ranges::find(players, user) != players.end()) continue;
        if (!IsHere(call, user)) throw Refusal("user_with_name_not_found");
        players.push_back(user);
        if (players.size() > MostPlayers) throw Refusal("privategame_wrong_number");
    }
    if (players.size() < 2) throw Refusal("privategame_wrong_number");
    return players;
}

std::vector<Invitation> ListInvitations(Call& call, int32_t lobby) {
    return call.Db.List<Invitation>("WHERE LobbyID = ? ORDER BY Seat", lobby);
}

std::vector<int32_t> ListGuests(Call& call, int32_t lobby) {
    std::vector<int32_t> guests;
    for (const Invitation& invitation : ListInvitations(call, lobby)) guests.push_back(invitation.UserID);
    return guests;
}

// Locks the lobby together with all players who may get a seat.
std::optional<Lobby> LockLobby(Call& call, int32_t id) {
    LockPlayers(call, ListGuests(call, id));
    return call.Db.Lock<Lobby>("WHERE ID = ?", id);
}

std::optional<Lobby> FindOwnLobby(Call& call, int32_t id) {
    const auto lobby = call.Db.Find<Lobby>("WHERE ID = ?", id);
    if (lobby && lobby->CreatorID != call.User.ID) throw Refusal(404);
    return lobby;
}

Models::MpCampaignSettings SettingsOf(const Models::MakePrivateRoom& wish) {
    return Multiplayer::Limit(
        {wish.StartingMoney, wish.Difficulty, wish.TurnTimerMinutes, wish.CampaignName, !wish.EnableAI});
}

void StartCampaign(Call& call, const Models::MakePrivateRoom& wish, const std::vector<int32_t>& users) {
    const int people = static_cast<int>(users.size());
    const int seats = wish.EnableAI ? static_cast<int>(MostPlayers) : people;
    const int32_t definition = call.Server.Definitions.FindCurrentID(wish.CampaignName, wish.Difficulty);
    if (!definition) throw Refusal("bad_request");  // an update has removed the campaign since the invitation
    StartGame(call, {.DefinitionID = definition,
                     .QueueType = Models::QueueType::Private,
                     .UserIDs = users,
                     .Seats = seats,
                     .Bots = seats - people,
                     .TurnMinutes = wish.TurnTimerMinutes,
                     .StartingMoney = wish.StartingMoney,
                     .Difficulty = wish.Difficulty});
}

void StartSingleGame(Call& call, const Models::MakePrivateSingleGame& wish, const std::vector<int32_t>& users) {
    const auto areas = call.Server.Rules.PrivateAreas();
    const auto area = std::ranges::find(areas, wish.Province, &Area::provinceName);
    if (area == areas.end()) throw Refusal("bad_request");  // an update has removed the province since the invitation
    Models::SingleGameLevelInfo level = DescribeLevel(call, *area);
    level.Seed = wish.Seed;
    level.OilSupply = wish.OilSupply;
    level.GasSupply = wish.GasSupply;
    level.RockAmount = wish.RockAmount;
    level.LavaAmount = wish.LavaAmount;
    Match match = OpenMatch(call, level, Models::QueueType::Private, static_cast<int>(users.size()));
    for (const int32_t user : users) TakeSeat(call, match, user);
}

// Starts the game if all players have accepted.
void StartIfReady(Call& call, const Lobby& lobby) {
    const auto invitations = ListInvitations(call, lobby.ID);
    if (!std::ranges::all_of(invitations, &Invitation::Accepted)) return;
    const std::vector<int32_t> users = ListGuests(call, lobby.ID);
    // If a player's account was deleted, the game can't start.
    if (!std::ranges::all_of(users, [&](int32_t user) { return IsHere(call, user); })) return;
    if (lobby.IsSingleGame) {
        StartSingleGame(call, FromJson<Models::MakePrivateSingleGame>(lobby.Wish), users);
    } else {
        StartCampaign(call, FromJson<Models::MakePrivateRoom>(lobby.Wish), users);
    }
    DeleteLobby(call, lobby.ID);
}

// Returns the settings that players agree to when they accept an invitation: the game's land and its rules.
std::string GetTerms(const Lobby& lobby) {
    const auto withoutGuests = [&](auto wish) {
        wish.UserIDs.clear();
        return ToJson(wish);
    };
    return lobby.IsSingleGame ? withoutGuests(FromJson<Models::MakePrivateSingleGame>(lobby.Wish))
                              : withoutGuests(FromJson<Models::MakePrivateRoom>(lobby.Wish));
}

void OpenLobby(Call& call, bool isSingleGame, const std::string& wish, const std::vector<int32_t>& players) {
    call.Limit(Limits::Use::Invitations);
    const int32_t replaced = call.Number("replaces", 0);
    std::vector<int32_t> all = replaced ? ListGuests(call, replaced) : std::vector<int32_t>();
    all.insert(all.end(), players.begin(), players.end());
    LockPlayers(call, all);
    CheckGameLimit(call);
    Lobby lobby{0, call.User.ID, isSingleGame, wish, call.Now.Ticks};
    std::vector<int32_t> accepted{call.User.ID};
    if (replaced) {
        const auto former = FindOwnLobby(call, replaced);
        if (!former) return;  // a repeated request: the old lobby has already been replaced
        if (former->IsSingleGame == isSingleGame && GetTerms(*former) == GetTerms(lobby)) {
            for (const Invitation& invitation : ListInvitations(call, replaced)) {
                if (invitation.Accepted && !invitation.Declined) accepted.push_back(invitation.UserID);
            }
        }
        DeleteLobby(call, replaced);
    }
    call.InsertWithNewID(lobby);
    int32_t seat = 0;
    for (const int32_t user : players) {
        const bool hasAccepted = std::ranges::find(accepted, user) != accepted.end();
        call.Db.Insert(Invitation{lobby.ID, user, seat++, hasAccepted, false});
    }
    StartIfReady(call, lobby);
}

// Accepts an invitation. If the request is repeated after the game has begun, the lobby no longer exists and nothing
// happens.
void Accept(Call& call, bool isSingleGame) {
    const auto lobby = LockLobby(call, call.Number("lobby"));
    if (!lobby) return;
    const auto invitations = ListInvitations(call, lobby->ID);
    const auto own = std::ranges::find(invitations, call.User.ID, &Invitation::UserID);
    if (own == invitations.end() || lobby->IsSingleGame != isSingleGame) throw Refusal(404);
    const auto host = std::ranges::find(invitations, lobby->CreatorID, &Invitation::UserID);
    if (own->Declined || host == invitations.end() || host->Declined) throw Refusal("privategame_declined");
    if (own->Accepted) return;
    CheckGameLimit(call);
    call.Db.Do("UPDATE invitations SET Accepted = 1 WHERE LobbyID = ? AND UserID = ?", lobby->ID, call.User.ID);
    StartIfReady(call, *lobby);
}

// Declines an invitation. Also succeeds if the player is no longer invited.
void Decline(Call& call) {
    call.Db.Lock<Lobby>("WHERE ID = ?", call.Number("lobby"));
    call.Db.Do("UPDATE invitations SET Declined = 1, Accepted = 0 WHERE LobbyID = ? AND UserID = ?",
               call.Number("lobby"), call.User.ID);
}

}  // namespace

void MakePrivateRoom(Call& call, const Models::MakePrivateRoom& wish) {
    constexpr int UsualTurnMinutes = 48 * 60, UsualMoney = 20000, UsualDifficulty = 20;
    const auto choose = [](int value, int usual) { return value < 0 ? usual : value; };
    Models::MakePrivateRoom room = wish;
    room.TurnTimerMinutes = choose(wish.TurnTimerMinutes, UsualTurnMinutes);
    room.TurnTimerMinutes = *SettingsOf(room).TurnTimerMinutes;  // the money is limited when the game begins
    room.StartingMoney = choose(wish.StartingMoney, UsualMoney);
    room.Difficulty = choose(wish.Difficulty, UsualDifficulty);
    if (room.CampaignName.empty()) room.CampaignName = call.Server.Settings.PublicCampaign;
    if (!call.Server.Definitions.FindCurrentID(room.CampaignName, room.Difficulty)) throw Refusal("bad_request");
    room.UserIDs = ReadPlayers(call, wish.UserIDs);
    OpenLobby(call, false, ToJson(room), room.UserIDs);
}

// Creates a private game of one level. Refuses amounts of oil, gas, rock or lava that the province doesn't allow.
void MakePrivateSingleGame(Call& call, const Models::MakePrivateSingleGame& wish) {
    const auto areas = call.Server.Rules.PrivateAreas();
    const auto area = std::ranges::find(areas, wish.Province, &Area::provinceName);
    const auto holds = [](const Area::Range& range, int amount) {
        return amount >= range.minValue && amount <= range.maxValue;
    };
    if (area == areas.end() || !holds(area->oilSupplyValue, wish.OilSupply) ||
        !holds(area->gasSupplyValue, wish.GasSupply) || !holds(area->rockSupplyValue, wish.RockAmount) ||
        !holds(area->magmaSupplyValue, wish.LavaAmount)) {
        throw Refusal("bad_request");
    }
    Models::MakePrivateSingleGame game = wish;
    game.UserIDs = ReadPlayers(call, wish.UserIDs);
    OpenLobby(call, true, ToJson(game), game.UserIDs);
}

// Returns the user's invitations. Those from friends come first, so that strangers can't hide them.
Models::RoomInvitesResponse GetRoomInvites(Call& call) {
    Models::RoomInvitesResponse invites;
    const auto lobbies = call.Db.List<Lobby>(
        "JOIN invitations ON invitations.LobbyID = lobbies.ID WHERE invitations.UserID = ? AND Created > ? "
        "ORDER BY CASE WHEN CreatorID = ? OR CreatorID IN (SELECT FriendID FROM friendships WHERE friendships.UserID = "
        "?) THEN 0 ELSE 1 END, Created DESC LIMIT ?",
        call.User.ID, call.InHours(-24.0 * call.Server.Settings.ListedDays).Ticks, call.User.ID, call.User.ID,
        MostShownLobbies);
    for (const Lobby& lobby : lobbies) {
        auto& info = (lobby.IsSingleGame ? invites.SingleGameLobbies : invites.Lobbies).emplace_back();
        info.ID = lobby.ID;
        info.CreatorName = call.NameOf(lobby.CreatorID);
        for (const Invitation& invitation : ListInvitations(call, lobby.ID)) {
            info.Users.push_back(
                {call.NameOf(invitation.UserID), invitation.Accepted, invitation.Declined, invitation.UserID});
        }
        if (lobby.IsSingleGame) {
            info.SingleGameLevelInfo = FromJson<Models::MakePrivateSingleGame>(lobby.Wish);
            info.SingleGameLevelInfo->UserIDs = ListGuests(call, lobby.ID);
        } else {
            info.MpCampaignSettings = SettingsOf(FromJson<Models::MakePrivateRoom>(lobby.Wish));
        }
    }
    return invites;
}

// Starts the game without the players who declined. It still waits for players who haven't answered.
void StartWithoutDeclined(Call& call) {
    LockLobby(call, call.Number("lobby"));
    const auto lobby = FindOwnLobby(call, call.Number("lobby"));
    if (!lobby) return;  // a repeated request: the game has already begun
    call.Db.Do("DELETE FROM invitations WHERE LobbyID = ? AND Declined = 1 AND UserID <> ?", lobby->ID, call.User.ID);
    if (ListInvitations(call, lobby->ID).size() < 2) throw Refusal("privategame_wrong_number");
    StartIfReady(call, *lobby);
}

void AcceptInvite(Call& call) { Accept(call, false); }
void AcceptSingleGameInvite(Call& call) { Accept(call, true); }
void DeclineInvite(Call& call) { Decline(call); }
void DeclineSingleGameInvite(Call& call) { Decline(call); }

}  // namespace Gushmere::Server
