#include "core/campaign/CampaignRecords.hpp"

#include <algorithm>
#include <stdexcept>

#include "core/level/BinaryRecords.hpp"

namespace Gushmere::Campaign {
namespace {

using Base::BinaryError;
using Base::BinaryReader;
using Base::BinaryWriter;

constexpr int32_t Absent = INT32_MIN;

template <class Items>
void WriteRecords(BinaryWriter& writer, const Items& items) {
    writer.Int32(static_cast<int32_t>(items.size()));
    for (const auto& item : items) Write(writer, item);
}

// `leastBytes` is what the shortest record of that kind takes.
template <class Read>
auto ReadRecords(BinaryReader& reader, size_t leastBytes, Read read) {
    std::vector<decltype(read())> items;
    const size_t count = reader.Count(leastBytes);
    items.reserve(count);
    for (size_t i = 0; i < count; ++i) items.push_back(read());
    return items;
}

std::optional<int32_t> PresentInt32(int32_t value) { return value == Absent ? std::nullopt : std::optional(value); }

}  // namespace

// ---- Offers

void Write(BinaryWriter& writer, const SaloonOffer& offer) {
    writer.Int32(offer.ID);
    writer.Int32(offer.Price);
    writer.String(offer.DefinitionName);
    Gushmere::Write(writer, offer.PriceVariation);
    Gushmere::Write(writer, offer.ModifierVariations);
    writer.Int32(offer.Group);
    writer.Int32(offer.AreaIndex);
}

SaloonOffer ReadSaloonOffer(BinaryReader& reader) {
    SaloonOffer offer;
    offer.ID = reader.Int32();
    offer.Price = reader.Int32();
    offer.DefinitionName = reader.String();
    offer.PriceVariation = ReadFix32(reader);
    offer.ModifierVariations = ReadFix32Array(reader);
    offer.Group = reader.Int32();
    offer.AreaIndex = reader.Int32();
    return offer;
}

void Write(BinaryWriter& writer, const ArtifactMarketOffer& offer) {
    writer.String(offer.ArtifactName);
    writer.Int32(offer.Price);
    writer.Byte(static_cast<uint8_t>(offer.Type));
    writer.Bool(offer.Taken);
    writer.String(offer.SellerName);
}

ArtifactMarketOffer ReadArtifactMarketOffer(BinaryReader& reader) {
    ArtifactMarketOffer offer;
    offer.ArtifactName = reader.String();
    offer.Price = reader.Int32();
    const uint8_t type = reader.Byte();
    if (type > static_cast<uint8_t>(ArtifactOfferType::Sell)) throw BinaryError("An unknown kind of artefact offer.");
    offer.Type = static_cast<ArtifactOfferType>(type);
    offer.Taken = reader.Bool();
    offer.SellerName = reader.String();
    return offer;
}

void Write(BinaryWriter& writer, const DynamiteOffer& offer) {
    writer.Int32(offer.Amount);
    writer.Int32(offer.Price);
}

DynamiteOffer ReadDynamiteOffer(BinaryReader& reader) {
    DynamiteOffer offer;
    offer.Amount = reader.Int32();
    offer.Price = reader.Int32();
    return offer;
}

void Write(BinaryWriter& writer, const SaloonModifier& modifier) {
    writer.String(modifier.LzTag);
    writer.String(modifier.Type);
    writer.String(modifier.Name);
    Gushmere::Write(writer, modifier.MinValues);
    Gushmere::Write(writer, modifier.MaxValues);
    writer.Int32(modifier.Tier);
    writer.Bool(modifier.IsPercentage);
}

SaloonModifier ReadSaloonModifier(BinaryReader& reader) {
    SaloonModifier modifier;
    modifier.LzTag = reader.String();
    modifier.Type = reader.String();
    modifier.Name = reader.String();
    modifier.MinValues = ReadFix32Array(reader);
    modifier.MaxValues = ReadFix32Array(reader);
    modifier.Tier = reader.Int32();
    modifier.IsPercentage = reader.Bool();
    return modifier;
}

void Write(BinaryWriter& writer, const SaloonOfferDefinition& definition) {
    writer.String(definition.Localization);
    writer.String(definition.Name);
    writer.String(definition.Guy);
    Gushmere::Write(writer, definition.Chance);
    Gushmere::Write(writer, definition.AreaPriceModifiers);
    Gushmere::Write(writer, definition.MinPrices);
    Gushmere::Write(writer, definition.MaxPrices);
    WriteRecords(writer, definition.LevelModifiers);
}

SaloonOfferDefinition ReadSaloonOfferDefinition(BinaryReader& reader) {
    SaloonOfferDefinition definition;
    definition.Localization = reader.String();
    definition.Name = reader.String();
    definition.Guy = reader.String();
    definition.Chance = ReadFix32(reader);
    definition.AreaPriceModifiers = ReadFix32Array(reader);
    definition.MinPrices = ReadFix32Array(reader);
    definition.MaxPrices = ReadFix32Array(reader);
    definition.LevelModifiers = ReadRecords(reader, 16, [&] { return ReadSaloonModifier(reader); });
    return definition;
}

// ---- Estates and tenants

void Write(BinaryWriter& writer, const Estate& estate) {
    writer.Int32(estate.ID);
    writer.Int32(estate.AreaIndex);
    Gushmere::Write(writer, estate.Position);
    writer.String(estate.Province);
    writer.UInt64(estate.Seed);
    writer.Int32(estate.Price);
    writer.Int32(estate.Profit.value_or(Absent));
    writer.Int32(estate.Occasion.value_or(Absent));
    writer.String(estate.TenantName);
    writer.Int32(estate.OilSupply);
    writer.Int32(estate.GasSupply);
    writer.Int32(estate.RockAmount);
    writer.Int32(estate.HardRockAmount);
    writer.Int32(estate.LavaAmount);
    writer.Bool(estate.HasDiamond);
    writer.Bool(estate.IsStartingEstate.has_value());
    if (estate.IsStartingEstate) writer.Bool(*estate.IsStartingEstate);
    writer.Int32(estate.WaterSupply);
}

Estate ReadEstate(BinaryReader& reader, int version) {
    Estate estate;
    estate.ID = reader.Int32();
    estate.AreaIndex = reader.Int32();
    estate.Position = ReadGamePosition(reader);
    estate.Province = reader.String();
    estate.Seed = reader.UInt64();
    estate.Price = reader.Int32();
    estate.Profit = PresentInt32(reader.Int32());
    estate.Occasion = PresentInt32(reader.Int32());
    estate.TenantName = reader.String();
    estate.OilSupply = reader.Int32();
    estate.GasSupply = reader.Int32();
    estate.RockAmount = reader.Int32();
    if (version >= 4) estate.HardRockAmount = reader.Int32();
    estate.LavaAmount = reader.Int32();
    estate.HasDiamond = reader.Bool();
    if (reader.Bool()) estate.IsStartingEstate = reader.Bool();
    if (version >= 4) estate.WaterSupply = reader.Int32();
    return estate;
}

void Write(BinaryWriter& writer, const TenantData& tenant) {
    writer.String(tenant.Name);
    writer.Int32(tenant.Money());
    writer.Int32(tenant.BankruptOccasions);
    writer.Int32(tenant.Diamonds);
    writer.Int32(tenant.Dynamites);
    writer.Bool(tenant.UsedDiamond);
    writer.Int32(tenant.CurrentEstateID);
    writer.Int32(tenant.LastEstateID);
    writer.Float(tenant.LastProfit);
    writer.Float(tenant.LastDepthReached);
    writer.Int32(tenant.Stocks);
    writer.Bool(tenant.Away);
    writer.Int32(tenant.LoanUnits);
    Gushmere::Write(writer, tenant.OwnedUpgrades);
    writer.Int32(static_cast<int32_t>(tenant.Artifacts.size()));
    for (const auto& [name, count] : tenant.Artifacts) {
        writer.String(name);
        writer.Int32(count);
    }
    Gushmere::Write(writer, tenant.PurchasedSaloonOfferIDs);
    Gushmere::Write(writer, tenant.MaxDepthReached);
    Gushmere::Write(writer, tenant.LastMaxDepthReached);
    writer.Int32(tenant.AIUpgradeProfileIndex);
}

TenantData ReadTenantData(BinaryReader& reader, int version) {
    TenantData tenant(reader.String());
    tenant.SetMoney(reader.Int32());
    tenant.BankruptOccasions = reader.Int32();
    tenant.Diamonds = reader.Int32();
    if (version >= 3) tenant.Dynamites = reader.Int32();
    tenant.UsedDiamond = reader.Bool();
    tenant.CurrentEstateID = reader.Int32();
    tenant.LastEstateID = reader.Int32();
    tenant.LastProfit = reader.Float();
    if (version >= 3) tenant.LastDepthReached = reader.Float();
    tenant.Stocks = reader.Int32();
    tenant.Away = reader.Bool();
    tenant.LoanUnits = reader.Int32();
    tenant.OwnedUpgrades = ReadStringArray(reader);
    const size_t artifacts = reader.Count(5);
    for (size_t i = 0; i < artifacts; ++i) {
        std::string name = reader.String();
        const int32_t count = reader.Int32();
        if (!tenant.Artifacts.emplace(std::move(name), count).second) {
            throw BinaryError("An artefact is listed twice.");
        }
    }
    tenant.PurchasedSaloonOfferIDs = ReadInt32Array(reader);
    if (version >= 3) tenant.MaxDepthReached = ReadFix32(reader);
    if (version >= 3) tenant.LastMaxDepthReached = ReadFix32(reader);
    if (version >= 5) tenant.AIUpgradeProfileIndex = reader.Int32();
    return tenant;
}

// ---- The campaign

void Write(BinaryWriter& writer, const CampaignData& data) {
    writer.Int32(CAMPAIGN_DATA_VERSION);
    writer.String(data.ID);
    WriteRecords(writer, data.Tenants);
    WriteRecords(writer, data.Estates);
    Gushmere::Write(writer, data.LevelStocks);
    WriteRecords(writer, data.SaloonOffers);
    WriteRecords(writer, data.ArtifactMarketOffers);
    writer.Int32(data.DiamondOffer);
    writer.UInt64(data.CurrentSeed);
    writer.UInt64(data.Seed);
    writer.Int32(data.Occasion);
    writer.Bool(data.BonusIslandPlayed);
    writer.Bool(data.HigherLowerPlayed);
    writer.Int32(data.LastDeepModeOccasion);
    writer.Bool(data.ArtifactCollectionBonus);
    writer.Int32(data.BankruptOccasions);
    writer.Int32(data.BestEstateIndex);
    writer.Bool(data.TotalCampaignStats.has_value());
    if (data.TotalCampaignStats) Gushmere::Write(writer, *data.TotalCampaignStats);
    writer.Int32(data.EndgameStocks);
    writer.Bool(data.DynamiteOffer.has_value());
    if (data.DynamiteOffer) Write(writer, *data.DynamiteOffer);
    Gushmere::Write(writer, data.EstatesDrilledForWater);
    writer.Int32(data.TimesDrilledForWaterThisOccasion);
    writer.Int32(data.DiceGamesPlayed);
    writer.Int32(data.TimesBoughtDynamite);
    writer.Int32(static_cast<int32_t>(data.TenantWonDepthStocksEvents.size()));
    for (const CampaignData::TenantWonDepthStocks& event : data.TenantWonDepthStocksEvents) {
        writer.Int32(event.Tenant);
        writer.Int32(event.Checkpoint.Depth);
        writer.Int32(event.Checkpoint.Stocks);
    }
    writer.UInt64(data.DiceSeed);
    writer.Int32(static_cast<int32_t>(data.EndGameEvents.size()));
    for (const EndGameEvent& event : data.EndGameEvents) {
        writer.Int32(event.Tenant);
        writer.Int32(static_cast<int32_t>(event.Type));
        writer.Int32(event.RoundNumber);
    }
}

CampaignData ReadCampaignData(BinaryReader& reader) {
    const int32_t version = reader.Version("CampaignData", CAMPAIGN_DATA_VERSION);
    CampaignData data;
    data.ID = reader.String();
    data.Tenants = ReadRecords(reader, 46, [&] { return ReadTenantData(reader, version); });
    data.Estates = ReadRecords(reader, 56, [&] { return ReadEstate(reader, version); });
    data.LevelStocks = ReadInt32Array(reader);
    data.SaloonOffers = ReadRecords(reader, 25, [&] { return ReadSaloonOffer(reader); });
    data.ArtifactMarketOffers = ReadRecords(reader, 8, [&] { return ReadArtifactMarketOffer(reader); });
    data.DiamondOffer = reader.Int32();
    data.CurrentSeed = reader.UInt64();
    data.Seed = data.DiceSeed = reader.UInt64();
    data.Occasion = reader.Int32();
    data.BonusIslandPlayed = reader.Bool();
    data.HigherLowerPlayed = reader.Bool();
    if (version >= 4) data.LastDeepModeOccasion = reader.Int32();
    data.ArtifactCollectionBonus = reader.Bool();
    data.BankruptOccasions = reader.Int32();
    data.BestEstateIndex = reader.Int32();
    if (reader.Bool()) data.TotalCampaignStats = ReadLevelStats(reader);
    if (version >= 2) data.EndgameStocks = reader.Int32();
    if (version < 4) return data;
    if (reader.Bool()) data.DynamiteOffer = ReadDynamiteOffer(reader);
    data.EstatesDrilledForWater = ReadInt32Array(reader);
    data.TimesDrilledForWaterThisOccasion = reader.Int32();
    data.DiceGamesPlayed = reader.Int32();
    if (version < 5) return data;
    data.TimesBoughtDynamite = reader.Int32();
    data.TenantWonDepthStocksEvents = ReadRecords(reader, 12, [&] {
        CampaignData::TenantWonDepthStocks event;
        event.Tenant = reader.Int32();
        event.Checkpoint.Depth = reader.Int32();
        event.Checkpoint.Stocks = reader.Int32();
        return event;
    });
    data.DiceSeed = reader.UInt64();
    if (version < 6) return data;
    const size_t notices = reader.Count(12);
    for (size_t i = 0; i < notices; ++i) {
        const int32_t tenant = reader.Int32(), type = reader.Int32(), round = reader.Int32();
        if (type < 0 || type > static_cast<int32_t>(EndGameEventType::Bankrupt)) {
            throw BinaryError("A notice of the end game is of no known kind.");
        }
        data.EndGameEvents.push_back({tenant, static_cast<EndGameEventType>(type), round});
    }
    return data;
}

void BindDefinition(CampaignData& data, CampaignPtr campaign) {
    const auto expect = [](bool holds, const char* fault) {
        if (!holds) throw std::invalid_argument(std::string("The campaign doesn't fit its definition: ") + fault);
    };
    const auto within = [](int index, int least, size_t end) {
        return index >= least && index < static_cast<int>(end);
    };

    expect(data.ID == campaign->Name, "the name differs.");
    expect(!data.Tenants.empty(), "nobody plays.");
    expect(!data.LevelStocks.empty(), "there are no stocks.");
    expect(data.Occasion >= 1 && data.Occasion < INT32_MAX / 2, "the occasion.");
    for (const TenantData& tenant : data.Tenants) {
        expect(within(tenant.CurrentEstateID, -1, data.Estates.size()), "an estate is missing.");
        expect(within(tenant.LastEstateID, -1, data.Estates.size()), "an estate is missing.");
        expect(within(tenant.AIUpgradeProfileIndex, -1, campaign->AIUpgradeProfiles.size()), "a rival's taste.");
    }
    for (size_t i = 0; i < data.Estates.size(); ++i) {
        expect(data.Estates[i].ID == static_cast<int>(i), "the estates are out of order.");
        expect(within(data.Estates[i].AreaIndex, 0, campaign->Areas.size()), "a province is missing.");
    }
    for (const SaloonOffer& offer : data.SaloonOffers) {
        const auto definition =
            std::ranges::find(campaign->SaloonOffers, offer.DefinitionName, &SaloonOfferDefinition::Name);
        if (definition == campaign->SaloonOffers.end()) continue;  // gives nothing
        expect(within(offer.Group, 0, definition->MinPrices.size()), "a saloon offer.");
        expect(offer.ModifierVariations.size() == definition->LevelModifiers.size(), "a saloon offer.");
    }
    for (const CampaignData::TenantWonDepthStocks& event : data.TenantWonDepthStocksEvents) {
        expect(within(event.Tenant, 0, data.Tenants.size()), "a reward has no owner.");
    }
    for (const EndGameEvent& event : data.EndGameEvents) {
        expect(within(event.Tenant, 0, data.Tenants.size()), "a notice speaks of nobody.");
    }
    expect(data.TimesDrilledForWaterThisOccasion >= 0, "the water drills.");
    data.Campaign = std::move(campaign);
}

}  // namespace Gushmere::Campaign
