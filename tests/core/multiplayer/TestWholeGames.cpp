/*
 * Plays whole campaigns, from the first turn to the winner. In each turn, PlayTurn makes the moves
 * of a person through Server::Do, and TurnEnds then does what is due at the deadline. After each
 * operation, Server stores the game and compares the money of the players still in it with the sum
 * of their records, so an unrecorded payment fails right where it happens. The loops have a
 * maximum number of turns, so that a game that never ends fails instead of hanging.
 */
#include <algorithm>

#include "core/level/BinaryRecords.hpp"
#include "tests/Test.hpp"
#include "tests/core/multiplayer/Game.hpp"

using namespace Gushmere;
using namespace Gushmere::Multiplayer;

namespace {

constexpr int MaxAfk = 3;

// Performs operations as a campaign server does, and stores the game's record after each one.
class Server {
public:
    // The new game is checked too, before any operation.
    explicit Server(MpCampaign game) : Game(std::move(game)) { Check(); }

    MpCampaign Game;

    template <class Operation>
    auto Do(Operation operation) {
        auto result = operation(Game);
        Check();
        return result;
    }

    // Players who are late are skipped first, so that the auctions see everybody's final state.
    // Then come land, stocks and bankruptcies, and last the next occasion. If the next occasion
    // belongs to the end game, its auction takes the place of all this.
    void TurnEnds() {
        Do([](MpCampaign& game) { return game.SkipTurn(MaxAfk, "").size(); });
        if (!Game.IsEndgame(Game.CampaignOccasion + 1)) {
            for (const auto step : {&MpCampaign::ResolveLandAuction, &MpCampaign::ResolveStockAuction}) Step(step);
            for (size_t i = 0; i < Game.CampaignPlayers.size(); ++i) {
                Do([i](MpCampaign& game) { return game.ResolveBankruptcy(game.CampaignPlayers[i]); });
            }
            // A bankruptcy can end the game, and then there is no next occasion.
            if (!Over()) Step(&MpCampaign::NextOccasion);
        } else {
            Step(&MpCampaign::ResolveEndgameAuction);
        }
    }
    bool Over() const { return Game.EndDate != DateTime(); }

private:
    // These methods return void, which Do couldn't keep in its result variable.
    void Step(void (MpCampaign::*step)()) {
        (Game.*step)();
        Check();
    }
    void Check() {
        Testing::Store(Game);
        for (const MpPlayer& player : Game.CampaignPlayers) {
            CAPTURE(Game.CampaignOccasion);
            CAPTURE(player.PlayerID);
            if (player.InGame()) REQUIRE(player.Money == Testing::ComputeRecordedMoney(Game, player));
        }
    }
};

// Plays a whole turn: the level, then the bids for the next year.
void PlayTurn(Server& server, int playerID, const std::function<void(Level&)>& play = Testing::PlaySensibly) {
    // Looks the player up again at each use, so that no reference has to outlast an operation that
    // changes the game.
    const auto player = [&]() -> const MpPlayer& { return *server.Game.FindPlayer(playerID); };
    if (!player().InGame()) return;
    if (!server.Game.IsEndgame(player().Occasion)) {
        const auto level = Testing::PlayLevel(server.Game, playerID, play);
        REQUIRE(server.Do([&](MpCampaign& game) { return game.SubmitLevel(playerID, level, ""); }).Succeeded);
        REQUIRE(player().LevelProfits.rbegin()->second == level.Profit);
    }
    // Submitting the level has moved the player on to the next occasion, so this condition can
    // differ from the same one above. The last level is followed by no bids for land.
    if (!server.Game.IsEndgame(player().Occasion)) {
        const auto bids = Testing::BidsForLand(server.Game, playerID);
        REQUIRE(server.Do([&](MpCampaign& game) { return game.MakeLandAuctionOffer(playerID, bids); }));
    }
    if (server.Game.GetStocks(player().Occasion) > 0) {
        // With less than 3 in money, a third rounds down to 0, so the offer is raised to 1.
        const int offer = std::max(1, player().Money / 3);
        REQUIRE(server.Do([&](MpCampaign& game) { return game.MakeStockAuctionOffer(playerID, offer); }));
    }
}

// Buys until a purchase is refused. Doing this in each level drives the player into the knockout
// that the test expects.
void Waste(Level& level) {
    while (level.BuyDowser(Fix32::Zero())) {
    }
}

}  // namespace

TEST_CASE("with late, leaving, bankrupt and cheating players, all valid results remain") {
    constexpr int Late = 11, Leaver = 12, Bankrupt = 13, Cheat = 14;
    auto game = Testing::NewGame(4);
    game.FindPlayer(Late)->UserID = -1;  // nobody has taken this seat yet
    Server server(std::move(game));
    for (int turn = 1; !server.Over(); ++turn) {
        REQUIRE(turn < 20);
        if (turn == 1) {
            server.Do([](MpCampaign& game) { return game.FindPlayer(Late)->UserID = 101; });
        }
        // Missing only turn 3 explains the single entry in AfkOnOccasions below. AfkOccasions is
        // back at 0 by then, since the player returned.
        if (turn != 3) PlayTurn(server, Late);
        if (turn == 4) {
            server.Do([](MpCampaign& game) { return game.KickPlayer(Leaver, false, LeaveReason::Left); });
        } else if (turn < 4) {
            PlayTurn(server, Leaver);
        }
        PlayTurn(server, Bankrupt, Waste);
        // The seat loses its user once the player is kicked. Until then, each level is refused
        // because its replay contains a cheat command, so the player counts as absent and finally
        // leaves as AfkKicked.
        if (server.Game.FindPlayer(Cheat)->UserID != -1) {
            Models::SubmitGameModel level;
            level.Profit = 1000000;
            level.ReplayVersion = Level::LATEST_REPLAY_VERSION;
            level.ReplayCommandsBase64 = ToBase64({{0, CommandIDs::CHEATMONEY, -1, {Fix32(30000)}}});
            CHECK_FALSE(server.Do([&](MpCampaign& game) { return game.SubmitLevel(Cheat, level, ""); }).Succeeded);
        }
        server.TurnEnds();
    }
    const MpPlayer& late = *server.Game.FindPlayer(Late);
    CHECK(late.AfkOnOccasions == std::vector{3});
    CHECK(late.AfkOccasions == 0);
    CHECK(late.UserID == 101);
    CHECK(late.LevelReplays.size() >= 9);  // the last years may have no level, since the end game can begin early
    // The seat no longer belongs to user 102, but the ID is kept here.
    CHECK(server.Game.FindPlayer(Leaver)->OldUserID == 102);
    CHECK(server.Game.FindPlayer(Leaver)->LeaveReason == LeaveReason::Left);
    CHECK(server.Game.FindPlayer(Bankrupt)->KnockoutOccasion.has_value());
    CHECK(server.Game.FindPlayer(Cheat)->LeaveReason == LeaveReason::AfkKicked);
    CHECK(server.Game.GetWinner() != nullptr);
}

TEST_CASE("people and AIs in any combination finish a game") {
    for (int users = 0; users <= 4; ++users) {
        CAPTURE(users);
        Server server(Testing::NewGame(users, 4, Testing::ReleasedDefinition()));
        for (int turn = 1; !server.Over(); ++turn) {
            REQUIRE(turn < 25);
            // Only the first user plays. The others miss their turns until AIs take over.
            if (users > 0) PlayTurn(server, 11);
            server.TurnEnds();
        }
        const MpPlayer* winner = server.Game.GetWinner();
        REQUIRE(winner != nullptr);
        CHECK(winner->InGame());
        CHECK(server.Game.NumPlayersInGame() == 1);
        CHECK(server.Game.CampaignOccasion >= server.Game.Campaign->GetMaxOccasions());
    }
}

TEST_CASE("AIs can finish every online campaign") {
    for (const char* name : {"gushmere_mpmap", "gushmere_online", "vantrel_online"}) {
        CAPTURE(name);
        Server server(Testing::NewGame(0, 4, Testing::ReleasedDefinition(name)));
        for (int turn = 1; !server.Over(); ++turn) {
            REQUIRE(turn < 30);
            // No person has a seat, so ending the turns must be enough to bring the game to its
            // end.
            server.TurnEnds();
        }
        CHECK(server.Game.GetWinner() != nullptr);
        CHECK(server.Game.CampaignOccasion >= server.Game.Campaign->GetMaxOccasions());
    }
}
