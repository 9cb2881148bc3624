/*
 * Checks the land and share auctions and the bids that AIs make in them. BeforeAuction provides
 * the common starting point, a game whose players have been moved to their second occasion without
 * playing a level. Offers take money from the player at once, an auction can be resolved only when
 * all players have made theirs, and resolving settles the accounts. Money and stored text are
 * compared before and after these steps.
 */
#include "core/multiplayer/MultiplayerAI.hpp"
#include "tests/Test.hpp"
#include "tests/core/multiplayer/Game.hpp"

using namespace Gushmere;
using namespace Gushmere::Multiplayer;

namespace {

// Returns a game in its second year, before the auctions. Each player has 20,000.
MpCampaign BeforeAuction() {
    MpCampaign game = Testing::NewGame(4);
    for (MpPlayer& player : game.CampaignPlayers) {
        player.Occasion = 2;
        // The share auction settles equal bids by this amount, not by the current money, which
        // changes as bids are made.
        player.StartOfOccasionMoney[2] = player.Money;
    }
    return game;
}

}  // namespace

TEST_CASE("invalid land offers are refused and change nothing") {
    MpCampaign game = BeforeAuction();
    // The stored text serves as a snapshot of the whole game, so a refused offer that left a
    // partial change would be noticed.
    const std::string before = game.ToStoredText();
    const auto sound = Testing::BidsForLand(game, 11, 6000);
    // Each entry spoils one aspect of a valid offer. Every one is applied to a fresh copy, so a
    // refusal can have only the named cause.
    const std::pair<const char*, std::function<void(std::vector<MpEstateBid>&)>> slips[] = {
        {"fewer bids than players", [](auto& bids) { bids.pop_back(); }},
        {"no such estate", [](auto& bids) { bids[0].EstateIndex = 4000; }},
        {"a negative index", [](auto& bids) { bids[0].EstateIndex = -1; }},
        {"another player's bid", [](auto& bids) { bids[0].PlayerID = 12; }},
        {"another year", [](auto& bids) { bids[0].Occasion = 3; }},
        {"an estate twice", [](auto& bids) { bids[0].EstateIndex = bids[1].EstateIndex; }},
        {"a priority twice", [](auto& bids) { bids[0].Priority = bids[1].Priority; }},
        {"an estate that is already leased",
         [&](auto& bids) { bids[0].EstateIndex = game.WinningEstateBids[0].EstateIndex; }},
        {"another province", [&](auto& bids) { bids[0].EstateIndex = static_cast<int>(game.Estates.size()) - 5; }},
        {"more money than the player has", [](auto& bids) { bids[0].Bid = 20001; }},
        {"less than the start price", [](auto& bids) { bids[0].Bid = 1999; }},
        {"negative bids",
         [](auto& bids) {
             for (auto& bid : bids) bid.Bid = -1000000;
         }},
    };
    for (const auto& [name, slip] : slips) {
        // CAPTURE puts its argument into a lambda, and not all compilers let a lambda capture a
        // structured binding.
        const auto& what = name;
        CAPTURE(what);
        auto bids = sound;
        slip(bids);
        CHECK_FALSE(game.MakeLandAuctionOffer(11, bids));
        CHECK(game.ToStoredText() == before);
    }
    CHECK(game.MakeLandAuctionOffer(11, sound));
    // All bids are 6000, but only one estate can be won, so the amount is reserved once: 20000 -
    // 6000.
    CHECK(game.FindPlayer(11)->Money == 14000);
    // The same offer was valid a moment ago. It is refused now because a player may bid only once
    // per auction.
    CHECK_FALSE(game.MakeLandAuctionOffer(11, sound));

    // A player without enough money can still bid the starting price, and then goes into debt.
    game.FindPlayer(12)->Money = 500;
    // Bids above the starting price must be covered by the player's money, and 3000 exceeds 500.
    CHECK_FALSE(game.MakeLandAuctionOffer(12, Testing::BidsForLand(game, 12, 3000)));
    CHECK(game.MakeLandAuctionOffer(12, Testing::BidsForLand(game, 12, 2000)));
    CHECK(game.FindPlayer(12)->Money == -1500);
}

TEST_CASE("land goes to the highest bidder, who pays the required price") {
    MpCampaign game = BeforeAuction();
    const int bids[] = {6000, 8000, 2000, 2000};
    for (int i = 0; i < 4; ++i) {
        CHECK_FALSE(game.CanResolveLandAuction());
        // Resolving too early must have no effect, which the count of winning bids shows in each
        // round.
        game.ResolveLandAuction();
        // Only the starting estates are assigned until all bids have arrived.
        CHECK(game.WinningEstateBids.size() == 4);
        REQUIRE(game.MakeLandAuctionOffer(11 + i, Testing::BidsForLand(game, 11 + i, bids[i])));
    }
    game.ResolveLandAuction();
    const std::string resolved = game.ToStoredText();
    // A second resolution must not charge anyone or assign land again.
    game.ResolveLandAuction();
    CHECK(game.ToStoredText() == resolved);

    const Estate* best = game.GetPlayerOwnedEstate(12, 2);
    REQUIRE(best);
    // A fresh game is used for the comparison because it has the same estates, all still free. In
    // the resolved game, BidsForLand would skip the one that was won. The highest bidder gets the
    // estate of priority 0.
    CHECK(best->ID == Testing::BidsForLand(BeforeAuction(), 12)[0].EstateIndex);
    CHECK(best->TenantName == game.FindPlayer(12)->TenantName);
    for (const MpPlayer& player : game.CampaignPlayers) {
        // The reserved bids have been replaced by the price of the estate that the player
        // received.
        CHECK(player.Money == 20000 - game.GetPlayerOwnedEstate(player.PlayerID, 2)->Price);
    }
}

TEST_CASE(
    "equal bids for shares go to the poorer player, then to the one with fewer shares, then to the earlier seat") {
    struct Case {
        int Bids[4], StartMoney[4], Stocks[4], Winner;
    };
    // Column i belongs to player 11 + i. In the first row the highest bid wins despite more money
    // and shares. In the second, three bids are equal and player 12 has the least money, 5. In the
    // third, money is equal too, and 3 shares beat 9. In the last, players 12 to 14 are equal in
    // everything, so the earliest seat wins.
    const Case cases[] = {
        {{10, 30, 20, 5}, {1, 9, 1, 1}, {0, 9, 0, 0}, 12},
        {{30, 30, 30, 5}, {9, 5, 7, 1}, {0, 9, 0, 0}, 12},
        {{30, 30, 30, 5}, {5, 5, 5, 1}, {9, 9, 3, 0}, 13},
        {{5, 30, 30, 30}, {5, 5, 5, 5}, {3, 3, 3, 3}, 12},
    };
    for (const Case& entry : cases) {
        MpCampaign game = BeforeAuction();
        // Index 1 belongs to occasion 2. All 12 shares go to one winner.
        game.LevelStocks[1] = 12;
        for (size_t i = 0; i < 4; ++i) {
            MpPlayer& player = game.CampaignPlayers[i];
            // Only the recorded starting money differs. The current money stays at 20000, so
            // everyone can pay their bid.
            player.StartOfOccasionMoney[2] = entry.StartMoney[i];
            player.Stocks = entry.Stocks[i];
            CHECK_FALSE(game.CanResolveStockAuction());
            // One more than the player has. Refused offers must not use up the player's turn, as
            // the valid one below is still accepted.
            CHECK_FALSE(game.MakeStockAuctionOffer(player.PlayerID, 20001));
            CHECK_FALSE(game.MakeStockAuctionOffer(player.PlayerID, -1));
            REQUIRE(game.MakeStockAuctionOffer(player.PlayerID, entry.Bids[i]));
        }
        game.ResolveStockAuction();
        for (size_t i = 0; i < 4; ++i) {
            const MpPlayer& player = game.CampaignPlayers[i];
            const bool won = player.PlayerID == entry.Winner;
            CHECK(player.Money == 20000 - (won ? entry.Bids[i] : 0));
            CHECK(player.Stocks == entry.Stocks[i] + (won ? 12 : 0));
        }
    }
}

TEST_CASE("AIs bid most for the land that they rank highest") {
    MpCampaign game = BeforeAuction();
    const Campaign::Campaign& definition = *game.Campaign;
    MpPlayer& ai = game.CampaignPlayers[0];
    ai.Money = 45000;
    std::vector<const Estate*> free;
    for (const Estate& estate : game.Estates) {
        // The pointers refer to elements of game.Estates, so that list must not change while they
        // are in use.
        if (estate.AreaIndex == 0 && estate.TenantName.empty()) free.push_back(&estate);
    }
    LCPrng random = LCPrng::GushmereClassic(3);
    // A copy in the same state, which is advanced by hand later to count the random numbers that
    // the AI used.
    LCPrng draws = random;
    const auto offers = [&](int count) {
        return MultiplayerLandAuctionAI::CalculateAIEstateOffers(
            random, definition, definition.Areas[0], definition.LandAuctionConfig,
            Campaign::LandAuctionAIConfig::Multiplayer(), ai, {}, free, count);
    };
    const auto bids = offers(4);
    REQUIRE(bids.size() == 4);
    CHECK(bids.front().Bid == 5000);  // the AI wants to bid 4000, but the next valid bid is 5000
    CHECK(bids.back().Bid == 2000);
    // One random number is used for each free estate, not for each of the four offers.
    for (size_t i = 0; i < free.size(); ++i) draws.Next();
    CHECK(random == draws);
    // More offers than free estates cannot be made, so the result is empty rather than shorter.
    CHECK(offers(static_cast<int>(free.size()) + 1).empty());

    game.LevelStocks = {0, 10, 10, 10};
    for (int i = 0; i < 50; ++i) {
        const int bid =
            MultiplayerStockAuctionAI::CalculateRivalBids(Campaign::StockAuctionAIConfig::Classic(), ai, game, random);
        // 0.3 * 45000 is 13500, but 0.3 is slightly smaller in fixed-point, so rounding down can
        // give 13499. The upper limit of 18000 is 0.4 of the money.
        CHECK(bid >= 13499);  // the AI bids at least 0.3 of its money in the first share auction
        CHECK(bid <= 18000);
    }
    // Without money the AI still makes the lowest offer of 1, since the auction waits for all
    // players.
    ai.Money = -5;
    CHECK(MultiplayerStockAuctionAI::CalculateRivalBids(Campaign::StockAuctionAIConfig::Classic(), ai, game, random) ==
          1);
}

TEST_CASE("an AI without money borrows for land up to the limit") {
    MpCampaign game = BeforeAuction();
    // The shared definition is constant, so its rules are changed in a copy.
    auto definition = *game.Campaign;
    MpPlayer& ai = game.CampaignPlayers[0];
    ai.Money = -7000;
    game.AISubmitLandAuctionOffer(ai);
    // Two units raise the money from -7000 to 3000, so a unit is worth 5000. One unit would leave
    // -2000, too little for the starting price.
    CHECK(ai.GetLoanUnits(2) == 2);
    CHECK(ai.Money == 1000);  // a loan raises the money to 3000; the bid costs 2000

    definition.LoanUnitSize = 0;
    // The game holds a pointer to a constant definition and has to be given a new one before the
    // change takes effect.
    game.Campaign = std::make_shared<const Campaign::Campaign>(definition);
    game.CampaignPlayers[1].Money = -7000;
    game.AISubmitLandAuctionOffer(game.CampaignPlayers[1]);
    // With loan units worth nothing the AI cannot borrow. It still bids the starting price and
    // goes further into debt: -7000 - 2000.
    CHECK(game.CampaignPlayers[1].Money == -9000);
}
