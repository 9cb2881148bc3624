#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "base/Event.hpp"
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Campaign {

// The price steps that all land auctions use. These functions throw for an invalid configuration.
namespace LandAuctionHelper {
int NextBidPrice(const LandAuctionConfig& config, int currentBid);
// Returns the lowest valid price that is at least `desiredBid`.
int FirstValidBid(const LandAuctionConfig& config, int desiredBid);
int PreviousBidPrice(const LandAuctionConfig& config, int currentBid);  // never below the starting price
}  // namespace LandAuctionHelper

struct LandAuctionEventArgs {};
struct LandAuctionBidEventArgs {
    TenantData* PreviousTenant;  // the tenant who was outbid, or null
    TenantData& Tenant;
    Gushmere::Campaign::Estate& Estate;
    int Bid;  // 0 if the estate was handed out for free
};

// The interface between a land auction and its screen. The auction may run locally or on a server.
class ILandAuction {
public:
    virtual ~ILandAuction() = default;
    virtual bool AuctionAvailable() const = 0;  // not called by the game itself, but there for other editions
    virtual bool CanStartAuction() const = 0;
    virtual TenantData& CurrentTurnTenant() const = 0;  // valid once the auction has started
    virtual bool Done() const = 0;
    virtual bool IsAITurn() const = 0;
    virtual const std::vector<Estate*>& PlayableEstates() const = 0;
    virtual bool Started() const = 0;
    virtual int EstateBidPrice(const Estate& estate) const = 0;
    virtual TenantData* EstateHasBid(const Estate& estate) const = 0;  // the tenant with the highest bid, or null
    virtual bool IsTenantTurn(const TenantData& tenant) const = 0;
    virtual bool MakePlayerBid(Estate& estate) = 0;
    virtual bool ProcessAITurn() = 0;
    virtual bool StartAuction() = 0;
    virtual bool MakeBid(Estate& estate, TenantData& tenant) = 0;
    virtual Estate* TenantEstate(const TenantData& tenant) const = 0;
    virtual int TurnOrder(const TenantData& tenant) const = 0;

    Base::Event<ILandAuction, LandAuctionBidEventArgs> BidMade;
    Base::Event<ILandAuction, LandAuctionEventArgs> AuctionStarted;
    Base::Event<ILandAuction, LandAuctionEventArgs> AuctionEnded;
    Base::Event<ILandAuction, LandAuctionEventArgs> InsufficientPlayerFunds;
    Base::Event<ILandAuction, LandAuctionEventArgs> AllEstatesPlayed;  // for other editions
};

// The land auction of one year against computer rivals. The poorest tenant begins, tenants who are outbid bid again,
// and the auction ends when each tenant holds an estate.
class LandAuctionLocal : public ILandAuction {
public:
    bool IgnoreTenantBalances = false;  // if true, the player can bid more than they have
    Base::Event<ILandAuction, LandAuctionBidEventArgs> EstateAssigned;

    LandAuctionLocal(LandAuctionConfig config, LandAuctionAIConfig aiConfig, CampaignData& campaignData,
                     TenantData& playerTenant, int aiSeed);

    const Gushmere::Campaign::Campaign& Campaign() const { return *campaignData.Campaign; }
    bool AuctionAvailable() const override { return !province.empty(); }
    bool CanStartAuction() const override;
    TenantData& CurrentTurnTenant() const override { return *tenants.at(static_cast<size_t>(turn)); }
    bool Done() const override { return done; }
    bool IsAITurn() const override { return &CurrentTurnTenant() != &playerTenant; }
    const std::vector<Estate*>& PlayableEstates() const override { return availableEstates; }
    bool Started() const override { return turn >= 0; }
    int EstateBidPrice(const Estate& estate) const override;
    TenantData* EstateHasBid(const Estate& estate) const override;
    bool IsTenantTurn(const TenantData& tenant) const override { return &CurrentTurnTenant() == &tenant; }
    bool MakePlayerBid(Estate& estate) override { return MakeBid(estate, playerTenant); }
    bool ProcessAITurn() override;
    bool StartAuction() override;
    bool MakeBid(Estate& estate, TenantData& tenant) override;
    Estate* TenantEstate(const TenantData& tenant) const override;
    int TurnOrder(const TenantData& tenant) const override;

    // If there are more free estates than tenants, gives each tenant one of those nearest to a point, without bids or
    // payment.
    void AssignFreeEstates(GamePosition closestTo);
    // Returns the estate that a rival would bid for in the tenant's place. Advances the rivals' random generator.
    Estate& BestAIEstate(const TenantData& tenant);

private:
    void SortTenantsByMoney();
    void NextTurn();
    void Finish();
    std::vector<float> CalculateAIEstatePriorities(const TenantData& tenant);

    LandAuctionConfig config;
    LandAuctionAIConfig aiConfig;
    CampaignData& campaignData;
    TenantData& playerTenant;
    std::vector<TenantData*> tenants;  // in the order of their turns
    std::vector<Estate*> tenantBids;   // for each entry of `tenants`, the estate that this tenant holds
    std::vector<Estate*> availableEstates;
    std::vector<Estate*> playedEstates;
    const CampaignArea* area = nullptr;
    int turn = -1;
    std::string province;
    LCPrng aiRandom;
    bool done = false;
};

namespace LandAuctionFactory {
std::unique_ptr<ILandAuction> CreateLocal(LandAuctionConfig config, LandAuctionAIConfig aiConfig,
                                          CampaignData& campaignData, TenantData& playerTenant, int aiSeed);
}

}  // namespace Gushmere::Campaign
