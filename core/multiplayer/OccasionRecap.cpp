#include "core/multiplayer/OccasionRecap.hpp"

#include <algorithm>

#include "core/level/BinaryRecords.hpp"

namespace Gushmere::Multiplayer {
namespace {

constexpr int RecapVersion = 5;

template <class Items>
void WriteRecords(Base::BinaryWriter& writer, const Items& items) {
    writer.Int32(static_cast<int32_t>(items.size()));
    for (const auto& item : items) Write(writer, item);
}

template <class Item, class Read>
void ReadRecords(Base::BinaryReader& reader, std::vector<Item>& items, size_t leastBytes, Read read) {
    const size_t count = reader.Count(leastBytes);
    items.reserve(count);
    for (size_t i = 0; i < count; ++i) items.push_back(read());
}

}  // namespace

const Models::PlayerRecap* Models::OccasionRecap::GetPlayerRecapByUserID(int userID) const {
    const auto found = std::ranges::find(PlayerRecaps, userID, &PlayerRecap::UserID);
    return found == PlayerRecaps.end() ? nullptr : &*found;
}

void Write(Base::BinaryWriter& writer, const Models::CampaignLandAuctionOffer& offer) {
    writer.Int32(offer.CampaignPlayerID);
    writer.Int32(offer.Offer);
    writer.Int32(offer.Priority);
    writer.Int32(offer.EstateIndex);
}

Models::CampaignLandAuctionOffer ReadCampaignLandAuctionOfferModel(Base::BinaryReader& reader) {
    Models::CampaignLandAuctionOffer offer;
    offer.CampaignPlayerID = reader.Int32();
    offer.Offer = reader.Int32();
    offer.Priority = reader.Int32();
    offer.EstateIndex = reader.Int32();
    return offer;
}

void Write(Base::BinaryWriter& writer, const Models::SaloonOffer& offer) {
    writer.String(offer.DefinitionName);
    writer.Int32(offer.ID);
    writer.Int32(offer.Group);
    writer.Int32(offer.PriceVariationRaw);
    Gushmere::Write(writer, offer.ModifierVariationsRaw);
}

Models::SaloonOffer ReadSaloonOfferModel(Base::BinaryReader& reader) {
    Models::SaloonOffer offer;
    offer.DefinitionName = reader.String();
    offer.ID = reader.Int32();
    offer.Group = reader.Int32();
    offer.PriceVariationRaw = reader.Int32();
    offer.ModifierVariationsRaw = ReadInt32Array(reader);
    return offer;
}

void Write(Base::BinaryWriter& writer, const Models::PlayerRecap& recap) {
    writer.Int32(recap.Occasion);
    writer.Int32(recap.UserID);
    writer.Int32(recap.PlayerID);
    writer.Int32(recap.OldBalance);
    writer.Int32(recap.NewBalance);
    writer.Int32(recap.LandAuctionBalance);
    writer.Int32(recap.WinningLandAuctionBid);
    Gushmere::Write(writer, recap.BoughtUpgrades);
    writer.Int32(recap.StockBid);
    WriteRecords(writer, recap.LandAuctionOffers);
    writer.Int32(recap.LoanUnits);
    writer.Int32(recap.BoughtEstateIndex);
    writer.Int32(recap.Profit);
    writer.String(recap.EarnedBadge);
    Gushmere::Write(writer, recap.TakenSaloonOffers);
}

Models::PlayerRecap ReadPlayerRecapModel(Base::BinaryReader& reader, int version) {
    Models::PlayerRecap recap;
    recap.Occasion = reader.Int32();
    recap.UserID = reader.Int32();
    recap.PlayerID = reader.Int32();
    recap.OldBalance = reader.Int32();
    recap.NewBalance = reader.Int32();
    recap.LandAuctionBalance = reader.Int32();
    if (version >= 2) recap.WinningLandAuctionBid = reader.Int32();
    recap.BoughtUpgrades = ReadStringArray(reader);
    recap.StockBid = reader.Int32();
    ReadRecords(reader, recap.LandAuctionOffers, 16, [&] { return ReadCampaignLandAuctionOfferModel(reader); });
    recap.LoanUnits = reader.Int32();
    recap.BoughtEstateIndex = reader.Int32();
    recap.Profit = reader.Int32();
    recap.EarnedBadge = reader.String();
    if (version >= 4) recap.TakenSaloonOffers = ReadInt32Array(reader);
    return recap;
}

void Write(Base::BinaryWriter& writer, const Models::OccasionRecap& recap) {
    writer.Int32(RecapVersion);
    writer.Int32(recap.CampaignID);
    writer.Int32(recap.Occasion);
    writer.Int32(recap.Stocks);
    writer.Int32(recap.PlayerMoney);
    writer.Int32(recap.StockAuctionWinner);
    WriteRecords(writer, recap.PlayerRecaps);
    WriteRecords(writer, recap.SaloonOffers);
    WriteRecords(writer, recap.LandAuctionCourse.Value);
}

Models::OccasionRecap ReadOccasionRecapModel(Base::BinaryReader& reader) {
    const int32_t version = reader.Version("OccasionRecap", RecapVersion);
    Models::OccasionRecap recap;
    recap.CampaignID = reader.Int32();
    recap.Occasion = reader.Int32();
    recap.Stocks = reader.Int32();
    recap.PlayerMoney = reader.Int32();
    if (version >= 3) recap.StockAuctionWinner = reader.Int32();
    ReadRecords(reader, recap.PlayerRecaps, 49, [&] { return ReadPlayerRecapModel(reader, version); });
    if (version >= 4) ReadRecords(reader, recap.SaloonOffers, 17, [&] { return ReadSaloonOfferModel(reader); });
    if (version >= 5) {
        ReadRecords(reader, recap.LandAuctionCourse.Value, 16,
                    [&] { return ReadCampaignLandAuctionOfferModel(reader); });
    }
    return recap;
}

}  // namespace Gushmere::Multiplayer
