#include <array>

#include "client/campaign/CampaignManager.hpp"
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "engine/maths/Random.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

constexpr std::array Tenants{"joshua", "ricardo", "daisy", "blanche"};
constexpr int Years = 16, Auctions = 12;

// Distributes the land among the players at random, with rising prices.
static void SellLand(LedgerData& ledger, Multiplayer::Models::OccasionRecap& year, Engine::Random& random) {
    constexpr int Thousand = 1000, LeastOil = 15, MostOil = 95, LargestStep = 5;
    std::vector<size_t> left{0, 1, 2, 3};
    for (int bid = 2; !left.empty(); bid += random.Range(0, LargestStep + 1)) {
        const auto next = left.begin() + random.Range(0, static_cast<int>(left.size()));
        auto& buyer = year.PlayerRecaps[*next];
        left.erase(next);
        buyer.BoughtEstateIndex = static_cast<int32_t>(ledger.Estates.size());
        buyer.WinningLandAuctionBid = bid * Thousand;
        buyer.LandAuctionOffers.push_back({.CampaignPlayerID = buyer.PlayerID,
                                           .Offer = buyer.WinningLandAuctionBid,
                                           .Priority = 1,
                                           .EstateIndex = buyer.BoughtEstateIndex});
        ledger.Estates.push_back({.CampaignPlayerID = buyer.PlayerID,
                                  .EstateIndex = buyer.BoughtEstateIndex,
                                  .Occasion = year.Occasion + 1,
                                  .OilSupply = random.Range(LeastOil, MostOil + 1) * Thousand,
                                  .Played = true});
    }
}

// Creates random data for a campaign with four AIs.
static LedgerData CreateSampleLedger(Engine::Random& random) {
    constexpr int MostUpgrades = 11, LeastProfit = -1000, MostProfit = 100'000, LeastBid = 2000, MostBid = 60'000;
    constexpr int Shares = 100;
    LedgerData ledger;
    ledger.Definition = CampaignManager::Instance()->FindCampaign("gushmere_mpmap");
    for (const char* tenant : Tenants) {
        const auto id = static_cast<int32_t>(ledger.Players.size());
        ledger.Players.push_back({.UserID = -1, .PlayerID = id, .IsBot = true, .TenantName = tenant, .OldUserID = -1});
    }
    for (int occasion = 1; occasion <= Years; ++occasion) {
        auto& year = ledger.Years.emplace_back();
        year.Occasion = occasion;
        for (const auto& seat : ledger.Players) {
            auto& player = year.PlayerRecaps.emplace_back();
            player.PlayerID = seat.PlayerID;
            player.BoughtEstateIndex = -1;
            player.Profit = random.Range(LeastProfit, MostProfit + 1);
            for (int left = random.Range(0, MostUpgrades + 1); left > 0; --left) {
                player.BoughtUpgrades.push_back(random.Choose(ledger.Definition->Upgrades).Name);
            }
        }
        if (occasion > Auctions) continue;
        SellLand(ledger, year, random);
        year.StockAuctionWinner = random.Choose(ledger.Players).PlayerID;
        year.PlayerRecaps[static_cast<size_t>(year.StockAuctionWinner)].StockBid = random.Range(LeastBid, MostBid + 1);
    }
    for (int share = 0; share < Shares; ++share) {
        ++ledger.Years[static_cast<size_t>(random.Range(0, Auctions))].Stocks;
    }
    return ledger;
}

// Fills a CampaignOverviewMenu on the same node with random data, for designing its pages without an online campaign.
//
//   canvas.AddTemplate("mpcampaign/overview_sample");
class SampleLedger : public Engine::Component {
public:
    void Created() override {
        GetNode().Require<CampaignOverviewMenu>().Ledger = CreateSampleLedger(GetScene().Random);
    }
};
ENGINE_COMPONENT(SampleLedger);

}  // namespace Gushmere::Client
