/*
 * Checks how players drop out of a campaign and when that decides the game. Shares, money and
 * years in debt are written straight into the players; SetupEndgame or ResolveBankruptcy then
 * knocks players out, puts shares up for sale in year 11 and sets EndDate once a winner stands.
 * Other cases call SkipTurn and KickPlayer, which may free a seat, give it to an AI or leave a
 * knocked-out player's seat alone. The cases about missed turns play whole years, resolving both
 * auctions before NextOccasion.
 */
#include <algorithm>

#include "tests/Test.hpp"
#include "tests/core/multiplayer/Game.hpp"

using namespace Gushmere;
using namespace Gushmere::Multiplayer;

TEST_CASE("the end game eliminates players without shares, then sells the weakest player's") {
    struct Case {
        const char* What;
        int Stocks[4], Money[4], Pool;
        int Out[4];  // the year in which each player is knocked out; 0 for those who stay
        // Winner is a PlayerID, which is 11 for the first seat and 14 for the fourth; 0 means that
        // the game goes on.
        int PoolAfter, Winner;
    };
    constexpr int E = 11;  // the first year of the end game, in which no levels are played
    // In the first case 60 shares end the game, so the 40 shares of player 12 don't go on sale.
    // With 50 shares each, 13 and 14 leave for lack of shares, then 12 leaves with 2 money against
    // 7, and those 50 shares do go on sale.
    const Case cases[] = {
        {"a majority wins at once", {60, 40, 0, 0}, {1, 2, 3, 4}, 0, {0, E, E, E}, 0, 11},
        {"a player without shares leaves, then the weakest", {40, 35, 25, 0}, {1, 2, 3, 4}, 0, {0, 0, E, E}, 25, 0},
        {"equal shares: the poorer player leaves", {40, 20, 20, 20}, {1, 5, 3, 4}, 0, {0, 0, E, 0}, 20, 0},
        {"equal shares and money: the earlier seat leaves", {40, 20, 20, 20}, {1, 3, 3, 3}, 0, {0, E, 0, 0}, 20, 0},
        {"shares of bankrupt players are already for sale", {30, 25, 20, 0}, {1, 2, 3, 4}, 25, {0, 0, 0, E}, 25, 0},
        {"two players with half of the shares each: the richer one wins",
         {50, 50, 0, 0},
         {7, 2, 3, 4},
         0,
         {0, E, E, E},
         50,
         11},
        {"nobody has shares: the richest player wins", {0, 0, 0, 0}, {1, 9, 3, 4}, 100, {E, 0, E, E}, 100, 12},
    };
    for (const Case& entry : cases) {
        CAPTURE(entry.What);
        MpCampaign game = Testing::NewGame(4);
        game.CampaignOccasion = 10;
        // Shares that are already for sale spare the weakest player: with 25 in the pool, only the
        // player without shares leaves, and the one with 20 stays.
        if (entry.Pool > 0) game.EndgameStocks[E] = entry.Pool;
        for (size_t i = 0; i < 4; ++i) {
            game.CampaignPlayers[i].Stocks = entry.Stocks[i];
            game.CampaignPlayers[i].Money = entry.Money[i];
        }
        game.SetupEndgame();
        for (size_t i = 0; i < 4; ++i) CHECK(game.CampaignPlayers[i].KnockoutOccasion.value_or(0) == entry.Out[i]);
        CHECK(game.GetStocks(E) == entry.PoolAfter);
        const MpPlayer* winner = game.GetWinner();
        CHECK((winner ? winner->PlayerID : 0) == entry.Winner);
        // The end date must be set exactly when there is a winner, so a game that goes on has
        // neither.
        CHECK((game.EndDate != DateTime()) == (entry.Winner != 0));
    }
}

TEST_CASE("players who stay in debt too long are eliminated, and their shares are sold at the end") {
    // Returns whether a player with this many bankrupt years is knocked out under the given limit,
    // and checks that the shares and the player's state agree with the answer.
    const auto outAfter = [](int most, int occasions) {
        MpCampaign game = Testing::NewGame(4);
        // The game holds its definition as a pointer to const, so the limit is changed in a copy
        // that then replaces it.
        auto definition = *game.Campaign;
        definition.MaxBankruptOccasions = most;
        game.Campaign = std::make_shared<const Campaign::Campaign>(definition);
        MpPlayer& player = game.CampaignPlayers[2];
        player.Stocks = 12;
        player.BankruptOccasions = occasions;
        const bool out = game.ResolveBankruptcy(player);
        CHECK(out != player.InGame());
        // The 12 shares are put up for sale in year 11, the first of the end game, although the
        // campaign has only just begun.
        CHECK(game.GetStocks(11) == (out ? 12 : 0));
        // A second call must report nothing new, whether the player is already out or was allowed
        // to stay.
        CHECK_FALSE(game.ResolveBankruptcy(player));
        return out;
    };
    CHECK(outAfter(3, 3));
    CHECK_FALSE(outAfter(3, 2));
    CHECK_FALSE(outAfter(0, 5));  // a limit of 0 means that nobody is knocked out
    CHECK_FALSE(outAfter(-1, 0));

    MpCampaign game = Testing::NewGame(4);
    for (MpPlayer& player : game.CampaignPlayers) player.BankruptOccasions = 3;
    for (size_t i = 0; i < 3; ++i) {
        CHECK(game.EndDate == DateTime());
        CHECK(game.ResolveBankruptcy(game.CampaignPlayers[i]));
    }
    // The last player has as many bankrupt years as the others but stays, because somebody has to
    // win.
    CHECK_FALSE(game.ResolveBankruptcy(game.CampaignPlayers[3]));
    CHECK(game.EndDate != DateTime());
    CHECK(game.GetWinner()->PlayerID == 14);
}

TEST_CASE(
    "if the last players go bankrupt together, the one with the smallest debt wins, then the one with most shares") {
    struct Case {
        int Money[3], Stocks[3], Winner;
    };
    for (const Case& entry : {Case{{-100, -900, -500}, {0, 40, 20}, 11}, Case{{-900, -100, -500}, {30, 1, 20}, 12},
                              Case{{-500, -500, -500}, {5, 30, 20}, 12}, Case{{-500, -500, -900}, {30, 5, 40}, 11}}) {
        MpCampaign game = Testing::NewGame(4);
        // Leaves three players in the game, so that all who remain are bankrupt at once.
        game.CampaignPlayers[3].KnockoutOccasion = 1;
        for (size_t i = 0; i < 3; ++i) {
            MpPlayer& player = game.CampaignPlayers[i];
            player.BankruptOccasions = 3;
            player.StartOfOccasionMoney[player.Occasion] = entry.Money[i];
            player.Money = 0;  // must have no effect: only the money at the start of the year counts
            player.Stocks = entry.Stocks[i];
        }
        // The players are resolved in seat order, yet the first seat can win: in the first case 11
        // owes 100 against 900 and 500 and must survive its own call. Shares only break ties, so
        // in the last case 13 loses with 40 shares because its debt is 900.
        for (MpPlayer& player : game.CampaignPlayers) game.ResolveBankruptcy(player);
        CHECK(game.NumPlayersInGame() == 1);
        CHECK(game.GetWinner()->PlayerID == entry.Winner);
        CHECK(game.EndDate != DateTime());
    }
}

TEST_CASE("nobody waits for eliminated players, and no AI replaces them") {
    MpCampaign game = Testing::NewGame(4);
    game.CampaignOccasion = 2;
    MpPlayer& player = game.CampaignPlayers[1];
    player.KnockoutOccasion = 2;
    game.SkipTurn(0, "");
    CHECK(player.AfkOnOccasions.empty());
    CHECK(player.UserID == 102);
    const int money = player.Money;
    // The call succeeds and notes the reason for leaving, but user, money and seat stay as they
    // were, since the player is already out.
    CHECK(game.KickPlayer(12, true, LeaveReason::Left));
    CHECK(player.LeaveReason == LeaveReason::Left);
    CHECK(player.UserID == 102);
    CHECK_FALSE(player.IsBot);
    CHECK(player.Money == money);
}

TEST_CASE("a seat that was given up at the start is free again; later an AI takes it") {
    MpCampaign game = Testing::NewGame(4);
    // Remembered because the seat must get the same land back after it is given up.
    const int estate = game.GetPlayerOwnedEstate(12, 1)->ID;
    game.SkipTurn(3, "");  // makes the server finish the turn for all players
    game.LevelBadges = {{"ach_most_oil", 11, Fix64(1), 1}, {"ach_most_oil", 12, Fix64(2), 1}};
    REQUIRE(game.FindPlayer(12)->Occasion == 2);
    CHECK_FALSE(game.KickPlayer(99, true, LeaveReason::Left));
    CHECK(game.KickPlayer(12, true, LeaveReason::Left));
    const MpPlayer& seat = *game.FindPlayer(12);
    CHECK(seat.UserID == -1);
    CHECK_FALSE(seat.IsBot);
    REQUIRE(game.LevelBadges.size() == 1);  // the badge of the seat's former player was removed
    CHECK(game.LevelBadges[0].PlayerID == 11);
    // Player 12 had reached year 2; giving up the seat takes it back to year 1 with the starting
    // money and an unplayed estate.
    CHECK(seat.Occasion == 1);
    CHECK(seat.Money == game.Campaign->TenantStartingMoney);
    CHECK(game.GetPlayerOwnedEstate(12, 1)->ID == estate);
    CHECK_FALSE(game.Estates[static_cast<size_t>(estate)].Occasion.has_value());
    // The reset seat still has to play year 1, so the auction can't be resolved yet.
    CHECK_FALSE(game.CanResolveLandAuction());

    // With false as the second argument an AI takes the seat, and OldUserID keeps the user who had
    // it.
    CHECK(game.KickPlayer(13, false, LeaveReason::Left));
    CHECK(game.FindPlayer(13)->IsBot);
    CHECK(game.FindPlayer(13)->OldUserID == 103);
}

TEST_CASE("a player who misses too many consecutive turns is replaced") {
    MpCampaign game = Testing::NewGame(2);
    // Plays one year and returns whether player 11 was kicked in it. Player 11 acts before
    // SkipTurn, which finishes the turn for whoever hasn't; only then can the auctions be resolved
    // and the next year begin.
    const auto turn = [&](bool plays) {
        if (plays) {
            const MpPlayer& player = *game.FindPlayer(11);
            REQUIRE(game.AutoResolveSubmitLevel(player, ""));
            REQUIRE(game.AutoResolveLandAuctionOffer(player));
            game.AutoResolveStockAuctionOffer(player);
        }
        const auto kicked = game.SkipTurn(3, "");
        game.ResolveLandAuction();
        game.ResolveStockAuction();
        game.NextOccasion();
        return std::ranges::count(kicked, 11, &MpPlayer::PlayerID) == 1;
    };
    // Three misses, a played turn and three more misses: six in total, but not more than three in
    // a row, so nobody kicks player 11. The eighth turn is the fourth miss in a row.
    for (const bool plays : {false, false, false, true, false, false, false}) CHECK_FALSE(turn(plays));
    CHECK(game.FindPlayer(11)->AfkOnOccasions == std::vector{1, 2, 3, 5, 6, 7});
    CHECK(turn(false));
    CHECK(game.FindPlayer(11)->LeaveReason == LeaveReason::AfkKicked);
    // Player 12 doesn't act in any of these turns and is therefore replaced as well.
    CHECK(game.FindPlayer(12)->IsBot);
}

TEST_CASE("a completed turn resets the number of missed ones") {
    MpCampaign game = Testing::NewGame(2);
    for (const bool plays : {false, true, true, false, true, true, false}) {
        if (plays) {
            // Both seats have to act here, because SkipTurn isn't called in a played year to
            // finish the turn for them.
            for (const int seat : {11, 12}) {
                const MpPlayer& player = *game.FindPlayer(seat);
                REQUIRE(game.AutoResolveSubmitLevel(player, ""));
                REQUIRE(game.AutoResolveLandAuctionOffer(player));
                game.AutoResolveStockAuctionOffer(player);
            }
        } else {
            CHECK(game.SkipTurn(3, "", game.PlayUntouchedLevels("")).empty());
        }
        // Played years lie between the missed ones, so the count goes from 1 back to 0 and doesn't
        // reach 2.
        CHECK(game.FindPlayer(11)->AfkOccasions == (plays ? 0 : 1));
        game.ResolveLandAuction();
        game.ResolveStockAuction();
        game.NextOccasion();
    }
}
