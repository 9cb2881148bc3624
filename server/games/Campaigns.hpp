#pragma once
#include <functional>

#include "core/multiplayer/MpCampaign.hpp"
#include "server/Call.hpp"

// Online campaigns in the database. The rules are in core/multiplayer; this file adds permissions, time limits, and
// summaries for quick answers.
namespace Gushmere::Server {

using Multiplayer::MpCampaign;
using Multiplayer::MpPlayer;

// The data that the list of games shows. It can be read without the campaign's record.
struct GameSummary {
    struct Seat {
        GUSHMERE_MEMBERS((std::string, TenantName), (int32_t, Money), (bool, HaveEstate), (bool, HaveDoneAuctions),
                         // LeftUserID: the user who had the seat before an AI took over; -1 if there is none.
                         (bool, Lost), (int32_t, LeftUserID, -1))
    };
    GUSHMERE_MEMBERS((std::vector<Models::PlayerStatus>, Players), (std::vector<Seat>, Seats))
};
GameSummary ReadSummary(const Game& game);

// A campaign loaded for a request. ReadCampaign and LockCampaign refuse users who don't play in the campaign, and games
// that run on another server.
struct OpenCampaign {
    Game Row;
    MpCampaign Campaign;
    int32_t PlayerID = 0;  // the sender's seat
    MpPlayer& Player() { return *Campaign.FindPlayer(PlayerID); }
};
Game FindGame(Call& call, int32_t id);  // finds one of the sender's games; reads only its summary
OpenCampaign ReadCampaign(Call& call, int32_t id);
OpenCampaign LockCampaign(Call& call, int32_t id);
std::optional<Game> LockGame(Call& call, int32_t id);
MpCampaign ReadRecord(Call& call, const Game& row);

// Removes a player from the game's record, with an AI taking over if the game is still running. `isForgotten` is set
// for a deleted player, who also disappears from the results.
void RemovePlayer(const Game& row, MpCampaign& campaign, MpPlayer& player, bool isForgotten);

// Advances the game until a player has to make a decision, then stores the game.
void AdvanceAndStore(Call& call, Game row, MpCampaign campaign);

// A player's decision, which changes a running campaign. If the function throws, nothing is stored. The optional
// DecisionTest returns whether an earlier copy of the same request has already stored the decision; in that case,
// nothing changes.
using Decision = std::function<void(MpCampaign&, MpPlayer&)>;
using DecisionTest = std::function<bool(const MpCampaign&, const MpPlayer&)>;
void Decide(Call& call, const Decision& decision, const DecisionTest& isMade = {});

struct NewGame {
    int32_t DefinitionID = 0;
    Models::QueueType QueueType = Models::QueueType::Regular;
    std::vector<int32_t> UserIDs{};
    int Seats = 4, Bots = 0;
    int TurnMinutes = 0, StartingMoney = -1, Difficulty = -1;  // -1 uses the definition's value
};
Game StartGame(Call& call, const NewGame& wish);

int64_t FindFillTime(Call& call, const Game& game);  // returns when AIs take the free seats; 0 if there are none

// Background tasks.
bool EndTurn(Call& call);              // ends one turn whose time has run out
bool FillCampaignWithAIs(Call& call);  // fills the free seats of one waiting game with AI players
bool AdoptAbandonedGames(Call& call);  // takes over games from servers that have stopped responding
void UpdateHeartbeat(Call& call);

}  // namespace Gushmere::Server
