#include "core/multiplayer/PlayMessages.hpp"

#include <algorithm>

#include "core/level/BinaryRecords.hpp"
#include "core/level/LandOf.hpp"
#include "core/multiplayer/MatchMessages.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"
#include "core/records/Json.hpp"

namespace Gushmere::Multiplayer::Models {

SaloonOffer SaloonOffer::FromOffer(const Gushmere::Campaign::SaloonOffer& offer) {
    SaloonOffer message{offer.ID, offer.PriceVariation.m_rawValue, offer.Group, {}, offer.DefinitionName};
    for (const Fix32 variation : offer.ModifierVariations) {
        message.ModifierVariationsRaw.push_back(variation.m_rawValue);
    }
    return message;
}

std::vector<SaloonOffer> SaloonOffer::FromOffers(std::span<const Gushmere::Campaign::SaloonOffer> offers) {
    std::vector<SaloonOffer> messages;
    std::ranges::transform(offers, std::back_inserter(messages), FromOffer);
    return messages;
}

Gushmere::Campaign::SaloonOffer SaloonOffer::ToOffer(const Gushmere::Campaign::SaloonOfferDefinition& definition,
                                                     int areaIndex) const {
    std::vector<Fix32> variations;
    std::ranges::transform(ModifierVariationsRaw, std::back_inserter(variations), Fix32::FromRaw);
    return {ID, definition, areaIndex, Group, Fix32::FromRaw(PriceVariationRaw), std::move(variations)};
}

LevelInputConfig LevelInputConfig::FromLevelGenInput(const LevelGenInput& input) {
    auto config = LandOf<LevelInputConfig>(input);
    config.Artifact = input.Artifact;
    return config;
}

LevelGenInput LevelInputConfig::ToLevelGenInput(const Gushmere::Campaign::Campaign& campaign) {
    if (Province.empty()) {
        const auto area = static_cast<size_t>(CampaignAreaIndex);
        if (area >= campaign.Areas.size()) throw JsonError("the land lies in no area of this campaign");
        Province = campaign.Areas[area].Province;
    }
    LevelGenInput input = ToLevelGenInput();
    input.StartingMoney = campaign.LevelStartingMoney;
    input.Artifact = Artifact;
    return input;
}

LevelGenInput LevelInputConfig::ToLevelGenInput() const { return LandOf(*this); }

LevelGenInput SingleGameLevelInfo::ToLevelGenInput() const { return LandOf(*this); }

LevelGenInput GetChallengeLevelInput::ToLevelGenInput() const { return LandOf(*this); }

DeepModeLevelGenInput GetChallengeLevelInput::ToDeepModeLevelGenInput() const {
    return {Seed, StartingMoney, RockSupplyPerCheckpoint, WaterSupplyPerCheckpoint, Province};
}

DateTime ActiveCampaign::timeStamp() const { return MySQLTimeStampToDateTime(TimeStamp.Bytes); }

}  // namespace Gushmere::Multiplayer::Models
