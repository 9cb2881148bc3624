#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "base/Event.hpp"
#include "core/campaign/RivalAI.hpp"

namespace Gushmere::Campaign {

struct StockAuctionConfig {
    int MinStockValue = 0;
    float TenantMoneyStartPriceFactor = 0;
    float StartingPriceRounding = 0;
    int MaxTicks = 1200;
    int RivalReaction = 0;  // ticks until a rival buys after the price has fallen to their limit
    static StockAuctionConfig Classic() { return {1000, 1.02f, 4000, 1200}; }
    // Returns slower settings for human players, who need time to see the price before they can click.
    static StockAuctionConfig ForHumanPlayers() { return {1000, 1.02f, 4000, 1200, 40}; }
};

struct StockAuctionEventArgs {
    TenantData* Winner;  // null at the start of the auction
};

// A Dutch auction: the price falls tick by tick until somebody buys the stocks.
class StockAuction {
public:
    Base::Event<StockAuction, StockAuctionEventArgs> Started;
    Base::Event<StockAuction, StockAuctionEventArgs> Stopped;

    StockAuction(StockAuctionConfig config, const StockAuctionAIConfig& aiConfig, CampaignData& data,
                 TenantData& playerTenant, uint64_t aiSeed);

    bool Running() const { return running; }
    bool Done() const { return winner != nullptr; }
    int Stocks() const { return stocks; }
    int StartingPrice() const { return startingPrice; }
    int CurrentPrice() const { return currentPrice; }
    TenantData* Winner() const { return winner; }
    int CurrentTick() const { return currentTick; }
    const RivalAI::RivalBids& RivalBids() const { return rivalBids; }

    void Start();
    void DoTick();
    void MakeBid(TenantData& tenant);
    void MakePlayerBid() { MakeBid(playerTenant); }

private:
    int PriceAt(int tick) const;

    StockAuctionConfig config;
    CampaignData& campaignData;
    TenantData& playerTenant;
    std::vector<TenantData*> tenants;
    RivalAI::RivalBids rivalBids;
    bool running = false;
    TenantData* winner = nullptr;
    int stocks = 0;
    int startingPrice = 0;
    int currentPrice = 0;
    int currentTick = 0;
};

// A sealed-bid auction: each tenant makes one offer, and the highest bidder pays their own offer.
class StockAuctionBlind {
public:
    StockAuctionBlind(CampaignData& data, uint64_t seed);

    bool IsFinished() const { return isFinished; }
    void MakePlayerBid(int bid);
    void MakeBid(const TenantData& tenant, int bid);
    void DoAiBids();  // makes the rivals' offers and determines the winner; call only once
    TenantData& GetWinner() const;
    int GetOffer(const TenantData& tenant) const;

private:
    CampaignData& campaignData;
    std::vector<int> tenantOffers;  // one per tenant; -1 if there is none yet
    uint64_t aiSeed;
    bool isFinished = false;
    bool settled = false;
};

}  // namespace Gushmere::Campaign
