/*
 * Loads the input as a stored campaign, repairs it, lets each player act, and then resolves the
 * auctions and moves on, storing the game before and after. Any step may throw a std::exception,
 * so only crashes and other kinds of failure count.
 */
#include "tests/core/multiplayer/Game.hpp"

// Tests loading with arbitrary text, which must either be rejected or result in an online campaign that can continue.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere;
    using namespace Gushmere::Multiplayer;
    static const MpCampaign sound = Testing::NewGame(2);
    try {
        // Ignores the requested id, so that a damaged id doesn't end the test before the game is
        // used.
        MpCampaign game =
            MpCampaign::FromStoredText({reinterpret_cast<const char*>(data), size}, [](int) { return sound.Campaign; });
        game.FixCompatibilityErrors();
        Testing::Store(game);
        for (MpPlayer& player : game.CampaignPlayers) {
            game.TakeLoan(player.PlayerID, 1);
            game.BuyUpgrade(player.PlayerID, sound.Campaign->Upgrades.front().Name);
            game.BuySaloonOffer(player.PlayerID, 0);
            game.AutoResolveLandAuctionOffer(player);
            game.AutoResolveStockAuctionOffer(player);
            game.ResolveBankruptcy(player);
        }
        game.ResolveLandAuction();
        game.ResolveStockAuction();
        game.NextOccasion();
        game.ResolveEndgameAuction();
        Testing::Store(game);
    } catch (const std::exception&) {
    }
    return 0;
}
