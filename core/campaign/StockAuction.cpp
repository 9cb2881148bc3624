#include "core/campaign/StockAuction.hpp"

#include <algorithm>
#include <cmath>

#include "base/Log.hpp"
#include "core/campaign/Rounding.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere::Campaign {

// ---- The falling clock

StockAuction::StockAuction(StockAuctionConfig config, const StockAuctionAIConfig& aiConfig, CampaignData& data,
                           TenantData& playerTenant, uint64_t aiSeed)
    : config(config), campaignData(data), playerTenant(playerTenant), stocks(data.GetStocks()) {
    if (stocks == 0) {
        constexpr Base::Log log("StockAuction");
        log.Warn("Creating auction with 0 stocks.");
    }
    // The starting price is above every tenant's money, so that nobody can buy at once. The factor is truncated to a
    // whole number.
    const int moneyFactor = TruncateToInt(static_cast<double>(config.TenantMoneyStartPriceFactor));
    startingPrice = Raw::Mul(stocks, config.MinStockValue);
    for (TenantData& tenant : data.Tenants) {
        startingPrice = std::max(startingPrice, Raw::Mul(tenant.Money(), moneyFactor));
        if (!tenant.Away) tenants.push_back(&tenant);
    }
    const float steps = std::ceil(static_cast<float>(startingPrice) / config.StartingPriceRounding);
    startingPrice = TruncateToInt(static_cast<double>(steps) * static_cast<double>(config.StartingPriceRounding));
    currentPrice = startingPrice;
    rivalBids = RivalAI::CalculateRivalBids(aiConfig, static_cast<float>(stocks), data, aiSeed);
}

void StockAuction::Start() {
    if (running || Done()) return;
    running = true;
    Started.Raise(*this, {nullptr});
}

int StockAuction::PriceAt(int tick) const {
    const float passed = TMath::Clamp(static_cast<float>(tick) / static_cast<float>(config.MaxTicks), 0.0f, 1.0f);
    const double left = 1.0 - static_cast<double>(passed);
    return TruncateToInt(std::ceil(left * left * startingPrice));
}

void StockAuction::DoTick() {
    if (!running) return;
    ++currentTick;
    currentPrice = PriceAt(currentTick);
    const int seenPrice = PriceAt(currentTick - config.RivalReaction);
    for (const auto& [rival, limit] : rivalBids) {
        if (seenPrice < limit) MakeBid(*rival);
    }
    if (currentPrice <= 0 && !Done() && !tenants.empty()) {
        MakeBid(**std::ranges::max_element(tenants, {}, [](const TenantData* tenant) { return tenant->Money(); }));
    }
}

void StockAuction::MakeBid(TenantData& tenant) {
    if (Done() || !running || tenant.Away) return;
    if (currentPrice > 0 && tenant.Money() < currentPrice) return;
    winner = &tenant;
    running = false;
    campaignData.HandleStockAuctionWinner(tenant, currentPrice);
    Stopped.Raise(*this, {winner});
}

// ---- Sealed offers

StockAuctionBlind::StockAuctionBlind(CampaignData& data, uint64_t seed)
    : campaignData(data), tenantOffers(data.Tenants.size(), -1), aiSeed(seed) {}

void StockAuctionBlind::MakePlayerBid(int bid) {
    if (settled) return;
    MakeBid(campaignData.ActivePlayer(), bid);
    DoAiBids();
}

void StockAuctionBlind::MakeBid(const TenantData& tenant, int bid) {
    const auto found = std::ranges::find(campaignData.Tenants, tenant.Name, &TenantData::Name);
    if (found == campaignData.Tenants.end() || found->Away) return;
    tenantOffers[static_cast<size_t>(found - campaignData.Tenants.begin())] = bid;
}

void StockAuctionBlind::DoAiBids() {
    if (settled) return;
    settled = true;
    const auto bids = RivalAI::CalculateRivalBids(StockAuctionAIConfig::Classic(),
                                                  static_cast<float>(campaignData.GetStocks()), campaignData, aiSeed);
    for (const auto& [rival, bid] : bids) MakeBid(*rival, bid);
    isFinished = std::ranges::find(tenantOffers, -1) == tenantOffers.end();
    TenantData& winner = GetWinner();
    campaignData.HandleStockAuctionWinner(winner, GetOffer(winner));
}

TenantData& StockAuctionBlind::GetWinner() const {
    const auto highest = std::ranges::max_element(tenantOffers);  // the first one if several are equal
    return campaignData.Tenants[static_cast<size_t>(highest - tenantOffers.begin())];
}

int StockAuctionBlind::GetOffer(const TenantData& tenant) const {
    const auto found = std::ranges::find(campaignData.Tenants, tenant.Name, &TenantData::Name);
    return found == campaignData.Tenants.end()
               ? -1
               : tenantOffers[static_cast<size_t>(found - campaignData.Tenants.begin())];
}

}  // namespace Gushmere::Campaign
