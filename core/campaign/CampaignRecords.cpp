#include "core/campaign/CampaignRecords.hpp"

#include <algorithm>
#include <stdexcept>
#include <type_traits>

#include "core/level/BinaryRecords.hpp"

// Lists the stored fields of each record. To store a new field, add a line and raise CAMPAIGN_DATA_VERSION by one.
namespace Gushmere {

using namespace Gushmere::Campaign;

GUSHMERE_STORED_LAYOUT(SaloonOffer, ID, Price, DefinitionName, PriceVariation, ModifierVariations, Group, AreaIndex)

template <>
struct Stored::Layout<ArtifactMarketOffer> {
    template <class Self, class Field>
    static void Visit(Self& offer, Field&& field) {
        field(1, offer.ArtifactName);
        field(1, offer.Price);
        field(1, OneOf<uint8_t, ArtifactOfferType::Sell>(offer.Type));
        field(1, offer.Taken);
        field(1, offer.SellerName);
    }
};

GUSHMERE_STORED_LAYOUT(DynamiteOffer, Amount, Price)

GUSHMERE_STORED_LAYOUT(SaloonModifier, LzTag, Type, Name, MinValues, MaxValues, Tier, IsPercentage)

GUSHMERE_STORED_LAYOUT(SaloonOfferDefinition, Localization, Name, Guy, Chance, AreaPriceModifiers, MinPrices, MaxPrices,
                       LevelModifiers)

template <>
struct Stored::Layout<Estate> {
    template <class Self, class Field>
    static void Visit(Self& estate, Field&& field) {
        field(1, estate.ID);
        field(1, estate.AreaIndex);
        field(1, estate.Position);
        field(1, estate.Province);
        field(1, estate.Seed);
        field(1, estate.Price);
        field(1, LowestIfAbsent{estate.Profit});
        field(1, LowestIfAbsent{estate.Occasion});
        field(1, estate.TenantName);
        field(1, estate.OilSupply);
        field(1, estate.GasSupply);
        field(1, estate.RockAmount);
        field(4, estate.HardRockAmount);
        field(1, estate.LavaAmount);
        field(1, estate.HasDiamond);
        field(1, estate.IsStartingEstate);
        field(4, estate.WaterSupply);
    }
};

template <>
struct Stored::Layout<TenantData> {
    template <class Self, class Field>
    static void Visit(Self& tenant, Field&& field) {
        field(1, tenant.Name);
        int32_t money = tenant.Money();
        field(1, money);
        if constexpr (!std::is_const_v<Self>) tenant.SetMoney(money);
        field(1, tenant.BankruptOccasions);
        field(1, tenant.Diamonds);
        field(3, tenant.Dynamites);
        field(1, tenant.UsedDiamond);
        field(1, tenant.CurrentEstateID);
        field(1, tenant.LastEstateID);
        field(1, tenant.LastProfit);
        field(3, tenant.LastDepthReached);
        field(1, tenant.Stocks);
        field(1, tenant.Away);
        field(1, tenant.LoanUnits);
        field(1, tenant.OwnedUpgrades);
        field(1, tenant.Artifacts);
        field(1, tenant.PurchasedSaloonOfferIDs);
        field(3, tenant.MaxDepthReached);
        field(3, tenant.LastMaxDepthReached);
        field(5, tenant.AIUpgradeProfileIndex);
    }
};

template <>
struct Stored::Layout<CampaignData::TenantWonDepthStocks> {
    template <class Self, class Field>
    static void Visit(Self& event, Field&& field) {
        field(1, event.Tenant);
        field(1, event.Checkpoint.Depth);
        field(1, event.Checkpoint.Stocks);
    }
};

template <>
struct Stored::Layout<EndGameEvent> {
    template <class Self, class Field>
    static void Visit(Self& event, Field&& field) {
        field(1, event.Tenant);
        field(1, OneOf<int32_t, EndGameEventType::Bankrupt>(event.Type));
        field(1, event.RoundNumber);
    }
};

template <>
struct Stored::Layout<CampaignData> {
    static constexpr int Newest = CAMPAIGN_DATA_VERSION;
    static constexpr const char* Name = "CampaignData";

    template <class Self, class Field>
    static void Visit(Self& data, Field&& field) {
        field(1, data.ID);
        field(1, data.Tenants);
        field(1, data.Estates);
        field(1, data.LevelStocks);
        field(1, data.SaloonOffers);
        field(1, data.ArtifactMarketOffers);
        field(1, data.DiamondOffer);
        field(1, data.CurrentSeed);
        field(1, data.Seed);
        if constexpr (!std::is_const_v<Self>) data.DiceSeed = data.Seed;  // saves of older versions have no dice seed
        field(1, data.Occasion);
        field(1, data.BonusIslandPlayed);
        field(1, data.HigherLowerPlayed);
        field(4, data.LastDeepModeOccasion);
        field(1, data.ArtifactCollectionBonus);
        field(1, data.BankruptOccasions);
        field(1, data.BestEstateIndex);
        field(1, data.TotalCampaignStats);
        field(2, data.EndgameStocks);
        field(4, data.DynamiteOffer);
        field(4, data.EstatesDrilledForWater);
        field(4, data.TimesDrilledForWaterThisOccasion);
        field(4, data.DiceGamesPlayed);
        field(5, data.TimesBoughtDynamite);
        field(5, data.TenantWonDepthStocksEvents);
        field(5, data.DiceSeed);
        field(5, data.EndGameEvents);
    }
};

template struct Stored::Form<CampaignData>;
template struct Stored::Form<TenantData>;
template struct Stored::Form<Estate>;
template struct Stored::Form<SaloonOffer>;
template struct Stored::Form<ArtifactMarketOffer>;
template struct Stored::Form<DynamiteOffer>;
template struct Stored::Form<SaloonOfferDefinition>;
template struct Stored::Form<SaloonModifier>;

}  // namespace Gushmere

namespace Gushmere::Campaign {

void BindDefinition(CampaignData& data, CampaignPtr campaign) {
    const auto expect = [](bool holds, const char* fault) {
        if (!holds) throw std::invalid_argument(std::string("The campaign doesn't fit its definition: ") + fault);
    };
    const auto within = [](int index, int least, size_t end) {
        return index >= least && index < static_cast<int>(end);
    };

    expect(data.ID == campaign->Name, "the name differs.");
    expect(!data.Tenants.empty(), "there are no players.");
    expect(!data.LevelStocks.empty(), "there are no stocks.");
    expect(data.Occasion >= 1 && data.Occasion < INT32_MAX / 2, "the year is out of range.");
    for (const TenantData& tenant : data.Tenants) {
        expect(within(tenant.CurrentEstateID, -1, data.Estates.size()), "an estate is missing.");
        expect(within(tenant.LastEstateID, -1, data.Estates.size()), "an estate is missing.");
        expect(within(tenant.AIUpgradeProfileIndex, -1, campaign->AIUpgradeProfiles.size()),
               "a rival's upgrade profile is missing.");
    }
    for (size_t i = 0; i < data.Estates.size(); ++i) {
        expect(data.Estates[i].ID == static_cast<int>(i), "the estates are out of order.");
        expect(within(data.Estates[i].AreaIndex, 0, campaign->Areas.size()), "a province is missing.");
    }
    for (const SaloonOffer& offer : data.SaloonOffers) {
        const auto definition =
            std::ranges::find(campaign->SaloonOffers, offer.DefinitionName, &SaloonOfferDefinition::Name);
        if (definition == campaign->SaloonOffers.end()) continue;  // an offer without a definition has no effect
        expect(within(offer.Group, 0, definition->MinPrices.size()), "a saloon offer's price is missing.");
        expect(offer.ModifierVariations.size() == definition->LevelModifiers.size(),
               "a saloon offer's effect is missing.");
    }
    for (const CampaignData::TenantWonDepthStocks& event : data.TenantWonDepthStocksEvents) {
        expect(within(event.Tenant, 0, data.Tenants.size()), "a reward names a missing player.");
    }
    for (const EndGameEvent& event : data.EndGameEvents) {
        expect(within(event.Tenant, 0, data.Tenants.size()), "an event names a missing player.");
    }
    expect(data.TimesDrilledForWaterThisOccasion >= 0, "the number of water drills is negative.");
    data.Campaign = std::move(campaign);
}

}  // namespace Gushmere::Campaign
