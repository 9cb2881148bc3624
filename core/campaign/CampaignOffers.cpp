#include <algorithm>
#include <cmath>

#include "core/campaign/Campaign.hpp"
#include "core/campaign/CampaignLoans.hpp"
#include "core/campaign/Rounding.hpp"
#include "core/maths/Collections.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere::Campaign {
namespace {

// Returns a value from 0 to just below 1, most often near the middle.
Fix32 DrawVariation(LCPrng& random) {
    const Fix32 first = random.Range(Fix32::FromRaw(32768));
    const Fix32 second = random.Range(Fix32::FromRaw(19660));
    const Fix32 third = random.Range(Fix32::FromRaw(13107));
    return first + second + third;
}

// Chooses at random which offers the saloon has, and their terms.
class SaloonDealer {
public:
    SaloonDealer(const std::vector<SaloonOfferDefinition>& definitions, uint64_t seed, int areaIndex)
        : definitions(definitions), random(LCPrng::GushmereClassic(seed)), areaIndex(areaIndex) {}

    std::vector<SaloonOffer> OfferAll(int occasion) {
        for (const SaloonOfferDefinition& definition : definitions) {
            if (RollChance(definition, occasion)) Offer(definition);
        }
        return std::move(offers);
    }

    // Chooses saloon offers at random, at most one for each person and each resource. Offers about the oil price and
    // the petrol price are always made together.
    std::vector<SaloonOffer> OfferExclusively(int occasion) {
        for (const SaloonOfferDefinition& definition : definitions) {
            if (!RollChance(definition, occasion) || !IsNew(definition)) continue;
            OfferOnce(definition);
            for (const SaloonOfferDefinition& other : definitions) {
                const std::string& tag = Tag(other);
                const char* partner = tag == "oilprice" ? "petrolprice" : tag == "petrolprice" ? "oilprice" : nullptr;
                if (partner && Contains(resources, partner) && IsNew(other)) OfferOnce(other);
            }
        }
        return std::move(offers);
    }

private:
    static const std::string& Tag(const SaloonOfferDefinition& definition) {
        return definition.LevelModifiers.at(0).LzTag;
    }

    bool RollChance(const SaloonOfferDefinition& definition, int occasion) {
        const float draw = random.Range(0.0f, 1.0f);
        return draw <= definition.Chance.Float() && Fix32(occasion) >= definition.StartingOccasion;
    }
    bool IsNew(const SaloonOfferDefinition& definition) const {
        return !Contains(guys, definition.Guy) && !Contains(resources, Tag(definition));
    }
    void OfferOnce(const SaloonOfferDefinition& definition) {
        Offer(definition);
        guys.push_back(definition.Guy);
        resources.push_back(Tag(definition));
    }
    void Offer(const SaloonOfferDefinition& definition) {
        const int group = random.IntRange(0.0f, static_cast<float>(definition.MinPrices.size()) - 1);
        const Fix32 priceVariation = DrawVariation(random);
        std::vector<Fix32> modifierVariations;
        for (size_t i = 0; i < definition.LevelModifiers.size(); ++i)
            modifierVariations.push_back(DrawVariation(random));
        offers.emplace_back(static_cast<int>(offers.size()), definition, areaIndex, group, priceVariation,
                            std::move(modifierVariations));
    }

    const std::vector<SaloonOfferDefinition>& definitions;
    LCPrng random;
    int areaIndex;
    std::vector<SaloonOffer> offers;
    std::vector<std::string> guys;
    std::vector<std::string> resources;
};

}  // namespace

std::vector<SaloonOffer> Campaign::GenerateSaloonOffers(uint64_t seed, int areaIndex, int occasion) const {
    SaloonDealer dealer(SaloonOffers, seed, areaIndex);
    return HasExclusiveOffers ? dealer.OfferExclusively(occasion) : dealer.OfferAll(occasion);
}

DynamiteOffer Campaign::GenerateDynamiteOffer(LCPrng& rng, int timesBoughtBefore) const {
    DynamiteOffer offer;
    offer.Amount = rng.IntRange(static_cast<float>(DynamiteOfferMinAmount), static_cast<float>(DynamiteOfferMaxAmount));
    const int unitPrice =
        rng.IntRange(static_cast<float>(DynamiteOfferMinPrice), static_cast<float>(DynamiteOfferMaxPrice));
    offer.Price = Raw::Mul(offer.Amount, Raw::Add(unitPrice, Raw::Mul(timesBoughtBefore, DynamiteOffetPriceIncrease)));
    return offer;
}

int Campaign::GenerateDiamondPrice(uint64_t seed) const {
    if (!DiamondPriceVarietyFactors.Present()) return -1;
    LCPrng random = LCPrng::GushmereClassic(seed);
    float t = 0;
    for (const float factor : DiamondPriceVarietyFactors) t += random.Range(0.0f, factor);
    const auto band = static_cast<size_t>(random.IntRange(0.0f, static_cast<float>(DiamondPricesMin.size()) - 1));
    const float price =
        TMath::Lerp(static_cast<float>(DiamondPricesMin.at(band)), static_cast<float>(DiamondPricesMax.at(band)), t);
    // The result is rounded, not truncated, because DiamondPriceRounding is inexact: 10 / 0.1 could otherwise become
    // 99.
    const auto steps = static_cast<double>(std::ceil(price * DiamondPriceRounding));
    return TruncateToInt(std::round(steps / static_cast<double>(DiamondPriceRounding)));
}

float Campaign::GetTenantInterest(std::span<const SaloonOffer> takenOffers, int loanUnits) const {
    float factor = 1;
    for (const SaloonOffer& offer : takenOffers) {
        if (offer.DefinitionName.find("offer_saloon_interest") == std::string::npos) continue;
        const SaloonOfferDefinition* definition = FindSaloonOfferDefinition(SaloonOffers, offer.DefinitionName);
        if (!definition) continue;
        const auto group = static_cast<size_t>(offer.Group);
        for (size_t k = 0; k < definition->LevelModifiers.size(); ++k) {
            const SaloonModifier& modifier = definition->LevelModifiers[k];
            factor *=
                TMath::Lerp(modifier.MinValues.at(group), modifier.MaxValues.at(group), offer.ModifierVariations.at(k))
                    .Float();
        }
    }
    return TMath::Clamp(factor, 0.0f, 1.0f) * (LoanInterest + LoanInterestPerUnit * static_cast<float>(loanUnits));
}

int Campaign::GetTenantDebt(std::span<const SaloonOffer> takenOffers, int loanUnits) const {
    const auto loan = static_cast<float>(Raw::Mul(loanUnits, LoanUnitSize));
    return TMath::CeilInt((GetTenantInterest(takenOffers, loanUnits) + 1.0f) * loan);
}

float CampaignLoans::GetInterestRate(float baseInterest, int loanUnits, float interestPerUnit,
                                     float interestReduction) {
    const float interest = (static_cast<float>(loanUnits) * interestPerUnit + baseInterest) * interestReduction;
    return TMath::Clamp(interest, 0.0f, 9999.0f) + 1.0f;
}

int CampaignLoans::GetDebt(float baseInterest, int numLoanUnits, float interestPerUnit, float interestReduction,
                           int loanSize) {
    return TMath::CeilInt(GetInterestRate(baseInterest, numLoanUnits, interestPerUnit, interestReduction) *
                          static_cast<float>(numLoanUnits) * static_cast<float>(loanSize));
}

int CampaignLoans::GetDebt(const Campaign& campaign, int numLoanUnits, float interestReduction) {
    return GetDebt(campaign.LoanInterest, numLoanUnits, campaign.LoanInterestPerUnit, interestReduction,
                   campaign.LoanUnitSize);
}

}  // namespace Gushmere::Campaign
