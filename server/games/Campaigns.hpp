#pragma once
#include <functional>

#include "core/multiplayer/MpCampaign.hpp"
#include "server/Call.hpp"

// Online campaigns in the database. Their rules are those of core/multiplayer; here is what turns them into a game that
// many people play: who may do what, when turns end, and what is kept for quick answers.
namespace Gushmere::Server {

using Multiplayer::MpCampaign;
using Multiplayer::MpPlayer;

// What the lobby shows, without the campaign's record.
struct GameSummary {
    struct Seat {
        GUSHMERE_MEMBERS((std::string, TenantName), (int32_t, Money), (bool, HaveEstate), (bool, HaveDoneAuctions),
                         (bool, Lost), (int32_t, LeftUserID, -1))  // whose seat the machine has taken
    };
    GUSHMERE_MEMBERS((std::vector<Models::PlayerStatus>, Players), (std::vector<Seat>, Seats))
};
GameSummary ReadSummary(const Game& game);

// A campaign as it stands. Refuses who doesn't play there, and where another server plays it.
struct OpenCampaign {
    Game Row;
    MpCampaign Campaign;
    int32_t PlayerID = 0;  // of who asks
    MpPlayer& Player() { return *Campaign.FindPlayer(PlayerID); }
    bool IsOver() const { return Campaign.EndDate != DateTime(); }
};
Game FindGame(Call& call, int32_t id);  // by its summary alone
OpenCampaign ReadCampaign(Call& call, int32_t id);
OpenCampaign LockCampaign(Call& call, int32_t id);
std::optional<Game> LockGame(Call& call, int32_t id);
MpCampaign ReadRecord(Call& call, const Game& row);

// Plays on until somebody has to decide something, then stores it all.
void SettleAndStore(Call& call, Game row, MpCampaign campaign);

// A player's decision in a running campaign. Refuse from within, and nothing has happened. Where the answer to it got
// lost and it is sent again, `isMade` says so: nothing changes then.
using Decision = std::function<void(MpCampaign&, MpPlayer&)>;
using DecisionTest = std::function<bool(const MpCampaign&, const MpPlayer&)>;
void Decide(Call& call, const Decision& decision, const DecisionTest& isMade = {});

struct NewGame {
    int32_t DefinitionID = 0;
    Models::QueueType QueueType = Models::QueueType::Regular;
    std::vector<int32_t> UserIDs{};
    int Seats = 4, Bots = 0;
    int TurnMinutes = 0, StartingMoney = -1, Difficulty = -1;  // -1: the definition's
};
Game StartGame(Call& call, const NewGame& wish);

// What nobody asks for.
bool EndTurn(Call& call);           // of one game whose time ran out
bool FillWithMachines(Call& call);  // one game that nobody else joins
bool TakeOverGames(Call& call);     // of servers that don't answer any more
void SayAlive(Call& call);

}  // namespace Gushmere::Server
