#pragma once
#include <functional>

#include "core/multiplayer/MpCampaign.hpp"
#include "server/Call.hpp"

// Online campaigns in the database. The rules are in core/multiplayer; this file adds permissions, time limits, and
// summaries for quick answers.
namespace Gushmere::Server {

using Multiplayer::MpCampaign;
using Multiplayer::MpPlayer;

// What the list of games shows, without reading the campaign's record.
struct GameSummary {
    struct Seat {
        GUSHMERE_MEMBERS((std::string, TenantName), (int32_t, Money), (bool, HaveEstate), (bool, HaveDoneAuctions),
                         (bool, Lost), (int32_t, LeftUserID, -1))  // the player whose seat an AI has taken
    };
    GUSHMERE_MEMBERS((std::vector<Models::PlayerStatus>, Players), (std::vector<Seat>, Seats))
};
GameSummary ReadSummary(const Game& game);

// A campaign that is ready for a request. The constructor refuses users who don't play in it, and games that another
// server plays.
struct OpenCampaign {
    Game Row;
    MpCampaign Campaign;
    int32_t PlayerID = 0;  // the sender's seat
    MpPlayer& Player() { return *Campaign.FindPlayer(PlayerID); }
    bool IsOver() const { return Campaign.EndDate != DateTime(); }
};
Game FindGame(Call& call, int32_t id);  // reads only the summary
OpenCampaign ReadCampaign(Call& call, int32_t id);
OpenCampaign LockCampaign(Call& call, int32_t id);
std::optional<Game> LockGame(Call& call, int32_t id);
MpCampaign ReadRecord(Call& call, const Game& row);

// Continues until a player has to make a decision, and stores the result.
void AdvanceAndStore(Call& call, Game row, MpCampaign campaign);

// A player's decision in a running campaign. If the function throws, nothing changes. `isMade` returns whether the
// decision was already stored, in case the request is repeated; then nothing changes either.
using Decision = std::function<void(MpCampaign&, MpPlayer&)>;
using DecisionTest = std::function<bool(const MpCampaign&, const MpPlayer&)>;
void Decide(Call& call, const Decision& decision, const DecisionTest& isMade = {});

struct NewGame {
    int32_t DefinitionID = 0;
    Models::QueueType QueueType = Models::QueueType::Regular;
    std::vector<int32_t> UserIDs{};
    int Seats = 4, Bots = 0;
    int TurnMinutes = 0, StartingMoney = -1, Difficulty = -1;  // -1: the definition's value
};
Game StartGame(Call& call, const NewGame& wish);

// Background tasks.
bool EndTurn(Call& call);              // ends the turn of one game whose time has run out
bool FillWithMachines(Call& call);     // fills one game that nobody else joins
bool AdoptAbandonedGames(Call& call);  // from servers that don't respond any more
void UpdateHeartbeat(Call& call);

}  // namespace Gushmere::Server
