#include <algorithm>

#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Campaign {

bool CampaignData::TenantBuyUpgrade(TenantData& tenant, const CampaignUpgrade& upgrade) {
    if (tenant.OwnsUpgrade(upgrade.Name) || !UpgradeAvailable(upgrade, tenant)) return false;
    if (tenant.Money() < upgrade.Price) return false;
    tenant.AddMoney(-int64_t{upgrade.Price});
    tenant.OwnedUpgrades.push_back(upgrade.Name);
    return true;
}

void CampaignData::BuySaloonOffer(TenantData& tenant, const SaloonOffer& offer) {
    if (tenant.Money() < offer.Price) return;
    tenant.AddMoney(-int64_t{offer.Price});
    tenant.PurchasedSaloonOfferIDs.push_back(offer.ID);
}

void CampaignData::UseDiamond(TenantData& tenant) {
    if (tenant.Diamonds <= 0) return;
    tenant.UsedDiamond = true;
    --tenant.Diamonds;
}

void CampaignData::BuyDynamite(TenantData& tenant) {
    if (!DynamiteOffer || tenant.Money() < DynamiteOffer->Price) return;
    tenant.AddMoney(-int64_t{DynamiteOffer->Price});
    tenant.Dynamites += DynamiteOffer->Amount;
    ++TimesBoughtDynamite;
    LCPrng random = LCPrng::GushmereClassic(SeedFor(SeedPurpose::Dynamite));
    DynamiteOffer = Campaign->GenerateDynamiteOffer(random, TimesBoughtDynamite);
    CurrentSeed = random.Seed;
}

void CampaignData::DrillForWater(std::span<const int32_t> estateIDs) {
    for (const int32_t id : estateIDs) {
        if (std::ranges::find(EstatesDrilledForWater, id) != EstatesDrilledForWater.end()) continue;
        if (TimesDrilledForWaterThisOccasion >= Campaign->WaterTestDrillMaxCount) continue;
        const int price = Campaign->WaterTestDrillPrices.at(static_cast<size_t>(TimesDrilledForWaterThisOccasion));
        EstatesDrilledForWater.push_back(id);
        ActivePlayer().AddMoney(-int64_t{static_cast<int>(Fix32(price) * Campaign->WaterTestDrillPriceMultiplier)});
        ++TimesDrilledForWaterThisOccasion;
    }
}

}  // namespace Gushmere::Campaign
