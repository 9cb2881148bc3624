/*
 * Runs the yearly bidding for land against computer rivals and computes its price steps. The
 * constructor collects the estates of the current province and the tenants who aren't away,
 * poorest first. StartAuction gives the turn to the first of them, then each successful MakeBid
 * raises an estate's price, frees the tenant who held it and passes the turn on. The vectors
 * tenants and tenantBids share their indices with turn, so their order must not change after
 * construction. Land is paid for only in Finish, once every tenant holds an estate.
 */
#include "core/campaign/LandAuction.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "core/campaign/RivalAI.hpp"

namespace Gushmere::Campaign {

// ---- The price steps

bool LandAuctionConfig::Valid() const {
    // Positive increments make each step raise the price. A zero could keep the loops in
    // FirstValidBid and PreviousBidPrice from ending.
    return BidStart > 0 && !BidThresholds.empty() && !BidIncrements.empty() &&
           std::ranges::all_of(BidIncrements, [](int increment) { return increment > 0; });
}

// Finds the highest threshold that the bid has reached and adds the increment at the same index.
// With thresholds {0, 1000} and increments {100, 250}, a bid of 900 leads to 1000 and a bid of
// 1000 to 1250. The thresholds need not be sorted.
int LandAuctionHelper::NextBidPrice(const LandAuctionConfig& config, int currentBid) {
    if (!config.Valid()) throw std::invalid_argument("LandAuctionConfig is invalid");
    if (currentBid == 0) return config.BidStart;
    const auto& thresholds = config.BidThresholds;
    const int* reached = nullptr;
    for (const int& threshold : thresholds) {
        if (threshold <= currentBid && (!reached || threshold > *reached)) reached = &threshold;
    }
    if (!reached) throw std::out_of_range("No threshold of the ladder lies below the bid");
    // Adds in 64 bits, because a bid near INT32_MAX would overflow an int. at() throws if the
    // threshold has no increment at its index.
    const int64_t next =
        int64_t{currentBid} + config.BidIncrements.at(static_cast<size_t>(reached - thresholds.data()));
    return static_cast<int>(std::min<int64_t>(next, INT32_MAX));
}

// Climbs the steps from the starting price. With a start of 500 and steps of 100, a desired 650
// passes 500 and 600 and returns 700, and a desired 0 returns 500.
int LandAuctionHelper::FirstValidBid(const LandAuctionConfig& config, int desiredBid) {
    int bid = NextBidPrice(config, 0);
    while (bid < desiredBid) bid = NextBidPrice(config, bid);
    return bid;
}

int LandAuctionHelper::PreviousBidPrice(const LandAuctionConfig& config, int currentBid) {
    int bid = config.BidStart;
    // Stops at the last step whose successor is no longer below currentBid: for 700 on the steps
    // 500, 600, 700 it returns 600.
    for (int next = NextBidPrice(config, bid); next < currentBid; next = NextBidPrice(config, bid)) bid = next;
    return bid;
}

// ---- The auction

LandAuctionLocal::LandAuctionLocal(LandAuctionConfig config, LandAuctionAIConfig aiConfig, CampaignData& campaignData,
                                   TenantData& playerTenant, int aiSeed)
    : config(std::move(config)),
      aiConfig(aiConfig),
      campaignData(campaignData),
      playerTenant(playerTenant),
      province(campaignData.CurrentProvince()),
      aiRandom(LCPrng::GushmereClassic(aiSeed)) {
    constexpr Base::Log log("LandAuctionLocal");
    log.Info("Current province: {}", province);
    if (province.empty()) return;
    for (Estate& estate : campaignData.Estates) {
        if (estate.Province == province) (estate.Played() ? playedEstates : availableEstates).push_back(&estate);
    }
    // Discards bids left behind by an auction that was interrupted and saved. All estates are checked, because the
    // player may also have bid for land left over from earlier provinces.
    if (!campaignData.LandAuctionFinished()) {
        for (Estate& estate : campaignData.Estates) {
            if (!estate.Played()) estate.Price = 0;
        }
    }
    const int areaIndex = Campaign().ProvinceOrder(province);
    if (areaIndex >= 0) area = &Campaign().Areas[static_cast<size_t>(areaIndex)];
    for (TenantData& tenant : campaignData.Tenants) {
        if (!tenant.Away) tenants.push_back(&tenant);
    }
    SortTenantsByMoney();
    tenantBids.resize(tenants.size());
}

// Sorts with an exchange sort instead of std::sort, because the resulting order of equal balances is part of the rules.
void LandAuctionLocal::SortTenantsByMoney() {
    // Ends in ascending order although it compares with less-than, because the outer position
    // takes each larger value it meets: 300, 100, 200 becomes 100, 300, 200 and then 100, 200,
    // 300.
    for (TenantData*& a : tenants) {
        for (TenantData*& b : tenants) {
            if (a->Money() < b->Money()) std::swap(a, b);
        }
    }
}

bool LandAuctionLocal::CanStartAuction() const {
    return area && playerTenant.Money() >= config.BidStart && availableEstates.size() >= tenants.size();
}

int LandAuctionLocal::EstateBidPrice(const Estate& estate) const {
    return LandAuctionHelper::NextBidPrice(config, estate.Price);
}

TenantData* LandAuctionLocal::EstateHasBid(const Estate& estate) const {
    const auto held = std::ranges::find(tenantBids, &estate);
    return held == tenantBids.end() ? nullptr : tenants[static_cast<size_t>(held - tenantBids.begin())];
}

int LandAuctionLocal::TurnOrder(const TenantData& tenant) const {
    const auto found = std::ranges::find(tenants, &tenant);
    return found == tenants.end() ? -1 : static_cast<int>(found - tenants.begin());
}

// A tenant who doesn't take part has the order -1, which becomes a huge index, so at() throws. A
// participant without an estate gets null.
Estate* LandAuctionLocal::TenantEstate(const TenantData& tenant) const {
    return tenantBids.at(static_cast<size_t>(TurnOrder(tenant)));
}

bool LandAuctionLocal::StartAuction() {
    if (playerTenant.Money() < config.BidStart && !IgnoreTenantBalances) InsufficientPlayerFunds.Raise(*this, {});
    if (!CanStartAuction() && !IgnoreTenantBalances) return false;
    // With fewer estates than tenants the auction would never end.
    if (tenants.empty() || availableEstates.size() < tenants.size()) return false;
    // Set before the event, so that listeners can already ask for CurrentTurnTenant.
    turn = 0;
    AuctionStarted.Raise(*this, {});
    return true;
}

bool LandAuctionLocal::MakeBid(Estate& estate, TenantData& tenant) {
    // turn has to be tested first, because IsTenantTurn indexes tenants with it and throws for -1.
    if (turn < 0 || done || !IsTenantTurn(tenant)) return false;
    const int price = EstateBidPrice(estate);
    // Only the active player is refused for lack of money. For a rival, a shortage merely changes
    // the estate's priority in CalculateAIEstatePriorities.
    if (!IgnoreTenantBalances && &tenant == &campaignData.ActivePlayer() && tenant.Money() < price) {
        constexpr Base::Log log("LandAuctionLocal");
        log.Warn("Active player is trying to bid more than their available money. Canceling bid.");
        return false;
    }
    TenantData* previous = EstateHasBid(estate);
    // The outbid tenant's slot is emptied before NextTurn runs, so that its search finds them
    // again.
    if (previous) tenantBids[static_cast<size_t>(TurnOrder(*previous))] = nullptr;
    tenantBids[static_cast<size_t>(turn)] = &estate;
    estate.Price = price;
    BidMade.Raise(*this, {previous, tenant, estate, price});
    NextTurn();
    return true;
}

// Passes the turn to the next tenant without an estate. If there is none, the auction is over.
void LandAuctionLocal::NextTurn() {
    if (turn < 0 || done) return;
    const auto count = static_cast<int>(tenants.size());
    for (int step = 0; step < count; ++step) {
        // Starts behind the current tenant and wraps around: with three tenants and turn 2, tenant
        // 0 is checked first.
        turn = (turn + 1) % count;
        if (!tenantBids[static_cast<size_t>(turn)]) return;
    }
    done = true;
    Finish();
}

void LandAuctionLocal::Finish() {
    for (size_t i = 0; i < tenants.size(); ++i) {
        Estate& estate = *tenantBids[i];
        tenants[i]->CurrentEstateID = estate.ID;
        tenants[i]->AddMoney(-int64_t{estate.Price});
        estate.TenantName = tenants[i]->Name;
    }
    campaignData.ActivePlayer().UsedDiamond = false;  // the diamond's effect only lasts for one auction
    AuctionEnded.Raise(*this, {});
    // Runs after the land is paid for, so rivals can spend only what is left.
    campaignData.RivalAIBuyUpgrades();
}

void LandAuctionLocal::AssignFreeEstates(GamePosition closestTo) {
    if (availableEstates.size() <= tenants.size()) return;
    std::vector<Estate*> nearest = availableEstates;
    // The stable sort keeps the list's order for estates at equal distances. As tenants are sorted
    // by money, the poorest gets the nearest.
    std::ranges::stable_sort(
        nearest, {}, [&](const Estate* estate) { return GamePosition::DistanceSquared(closestTo, estate->Position); });
    for (size_t i = 0; i < tenants.size(); ++i) {
        tenants[i]->CurrentEstateID = nearest[i]->ID;
        nearest[i]->TenantName = tenants[i]->Name;
        EstateAssigned.Raise(*this, {nullptr, *tenants[i], *nearest[i], 0});
    }
    done = true;
    campaignData.RivalAIBuyUpgrades();
}

// ---- Rivals

bool LandAuctionLocal::ProcessAITurn() {
    if (turn < 0 || done || !IsAITurn()) return false;
    TenantData& tenant = CurrentTurnTenant();
    return MakeBid(BestAIEstate(tenant), tenant);
}

Estate& LandAuctionLocal::BestAIEstate(const TenantData& tenant) {
    const std::vector<float> priorities = CalculateAIEstatePriorities(tenant);
    const auto best = std::ranges::max_element(priorities);  // the first one if several are equal
    return *availableEstates.at(static_cast<size_t>(best - priorities.begin()));
}

std::vector<float> LandAuctionLocal::CalculateAIEstatePriorities(const TenantData& tenant) {
    std::vector<float> priorities =
        RivalAI::JudgeEstates(aiConfig, Campaign(), *area, campaignData.Occasion, playedEstates, availableEstates);
    for (size_t i = 0; i < availableEstates.size(); ++i) {
        const int price = EstateBidPrice(*availableEstates[i]);
        if (tenant.Money() < price) priorities[i] += aiConfig.RivalEstateUnaffordablePrio;
        priorities[i] += aiConfig.RivalEstatePricePrioFactor * static_cast<float>(price);
        // One number is drawn per estate, in list order, even for unaffordable ones. Skipping any
        // would shift the results of later turns.
        priorities[i] += aiRandom.Range(-aiConfig.RivalEstatePrioRandomness, aiConfig.RivalEstatePrioRandomness);
    }
    return priorities;
}

std::unique_ptr<ILandAuction> LandAuctionFactory::CreateLocal(LandAuctionConfig config, LandAuctionAIConfig aiConfig,
                                                              CampaignData& campaignData, TenantData& playerTenant,
                                                              int aiSeed) {
    // The auction keeps references to campaignData and playerTenant, so both must outlive it.
    return std::make_unique<LandAuctionLocal>(std::move(config), aiConfig, campaignData, playerTenant, aiSeed);
}

}  // namespace Gushmere::Campaign
