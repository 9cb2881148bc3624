/*
 * Answers questions about the state of a campaign: money, stocks, the calendar, seeds, deep
 * levels, upgrades and debts. Most answers are worked out on each call from Occasion, the tenants'
 * records and the shared definition in Campaign, so they change as soon as the year advances. The
 * best estate is the exception, since it is cached until the market is renewed.
 */
#include "core/campaign/CampaignData.hpp"

#include <algorithm>
#include <stdexcept>

namespace Gushmere::Campaign {

// A value outside the enumeration gives an empty string.
const char* EndGameEventTypeName(EndGameEventType type) {
    switch (type) {
        case EndGameEventType::PlayerLost:
            return "PlayerLost";
        case EndGameEventType::PlayerWon:
            return "PlayerWon";
        case EndGameEventType::RivalLost:
            return "RivalLost";
        case EndGameEventType::RivalWon:
            return "RivalWon";
        case EndGameEventType::PreEndgameWin:
            return "PreEndgameWin";
        case EndGameEventType::Bankrupt:
            return "Bankrupt";
    }
    return "";
}

// ---- Tenants

void TenantData::SetMoney(int32_t value) {
    // Stored before the event is raised, so that listeners already see the new amount. The event
    // is raised even if the amount is the same as before.
    money = value;
    if (MoneyChanged) MoneyChanged.Raise(*this, {});
}

Estate* TenantData::GetCurrentEstate(CampaignData& data) const {
    // An ID outside the list makes at() throw std::out_of_range. The pointer refers to an element
    // of data.Estates and becomes invalid if that vector reallocates.
    return HasEstate() ? &data.Estates.at(static_cast<size_t>(CurrentEstateID)) : nullptr;
}

Estate* TenantData::GetLastEstate(CampaignData& data) const {
    return LastEstateID == -1 ? nullptr : &data.Estates.at(static_cast<size_t>(LastEstateID));
}

bool TenantData::OwnsUpgrade(const std::string& name) const {
    return std::ranges::find(OwnedUpgrades, name) != OwnedUpgrades.end();
}

Base::Subscription CampaignData::AddActivePlayerMoneyChangedListener(std::function<void()> action) {
    // Subscribes to the tenant who is first in the list at the time of the call.
    return ActivePlayer().MoneyChanged.Subscribe([action = std::move(action)](auto&, const auto&) { action(); });
}

const CampaignTenant* CampaignData::GetActiveCampaignTenant() const {
    return Campaign->FindTenant(ActivePlayer().Name);
}

int CampaignData::ActivePlayerSpendableMoney() const {
    const int money = ActivePlayer().Money();
    // With loans or in the end game nothing is held back, and the result can be negative.
    if (HasLoans() || IsEndGame()) return money;
    const bool buysLand = Occasion > 1 && !ActivePlayer().HasEstate();
    // With 5000 in hand, 2000 needed for the level and a lowest bid of 1000, the player may spend
    // 2000 before the land auction and 3000 after it.
    return std::max(0,
                    money - ActivePlayerLevelStartingMoney() - (buysLand ? Campaign->LandAuctionConfig.BidStart : 0));
}

int CampaignData::ActivePlayerLevelStartingMoney() const {
    int money = Campaign->LevelStartingMoney;
    if (const CampaignTenant* character = GetActiveCampaignTenant()) {
        for (const SerializableModifier& modifier : character->LevelConfigModifiers) {
            // Adds up if a character has several of these modifiers. A player whose name isn't in
            // the definition gets the plain amount.
            if (modifier.Name == "BonusStartingMoney") money += static_cast<int>(modifier.Value);
        }
    }
    return money;
}

// ---- Stocks, estates, the calendar

int CampaignData::GetStocks() const {
    // Checked first, so even the end game needs a campaign whose stocks were generated.
    if (LevelStocks.empty()) throw std::logic_error("No stocks set on this campaign");
    if (IsEndGame()) return EndgameStocks;
    const auto index = static_cast<size_t>(Occasion) - 1;
    // Years beyond the end of the list have no shares for sale.
    return index < LevelStocks.size() ? LevelStocks[index] : 0;
}

int CampaignData::GetOccasionsForArea(int index) const {
    // Each player uses up one estate a year. The division drops a remainder, so 14 estates last 4
    // players 3 years.
    return Campaign->Areas.at(static_cast<size_t>(index)).GetNumEstates() / std::max(1, Campaign->NumPlayers);
}

int CampaignData::GetStartingOccasionForArea(int index) const {
    // With 4 players and 4 starting estates, area 0 starts in year 2. If it has 12 estates, area 1
    // follows in year 5.
    int occasion = 1 + Campaign->NumStartingEstates() / std::max(1, Campaign->NumPlayers);
    for (int i = 0; i < index; ++i) occasion += GetOccasionsForArea(i);
    return occasion;
}

float CampaignData::GetHigherLowerCost() const {
    // A negative area index turns into a huge one in the cast, so at() throws instead of reading
    // outside the list.
    return static_cast<float>(Campaign->HigherLowerCosts.at(static_cast<size_t>(GetCurrentAreaIndex())));
}

float CampaignData::GetHigherLowerPrize() const {
    return static_cast<float>(Campaign->HigherLowerPrizes.at(static_cast<size_t>(GetCurrentAreaIndex())));
}

int CampaignData::GetBestEstateIndex() {
    // Later calls in the same year return the cached estate, even if it has been played since.
    if (BestEstateIndex != -1) return BestEstateIndex;
    const int area = GetCurrentAreaIndex();
    const Estate* best = nullptr;
    for (const Estate& estate : Estates) {
        if (estate.AreaIndex != area || estate.Played()) continue;
        // Of several estates with the same supply, the first one wins.
        if (!best || estate.OilSupply > best->OilSupply) best = &estate;
    }
    // Stores the estate's ID. If no estate is left, the value stays -1 and the next call searches
    // again.
    if (best) BestEstateIndex = best->ID;
    return BestEstateIndex;
}

// One tenant with land is enough, because NextOccasion takes the estates away from all tenants.
bool CampaignData::LandAuctionFinished() const { return std::ranges::any_of(Tenants, &TenantData::HasEstate); }

// ---- Chance

uint64_t CampaignData::SeedFor(SeedPurpose purpose) const { return MixSeed(purpose, Seed, CurrentSeed); }

int CampaignData::HigherLowerSeed() const {
    // Uses Occasion instead of CurrentSeed, which also changes within a year. The cast keeps only
    // the lower bits, so the result may be negative.
    return static_cast<int>(MixSeed(SeedPurpose::Cards, Seed, static_cast<uint64_t>(Occasion)));
}

// ---- Deep levels

bool CampaignData::ReadyToPlayDeepMode() const {
    const auto& occasions = Campaign->DeepmodeOccassions;
    // FinishDeepLevel records the year of the last deep level, which rules out a second one until
    // Occasion changes.
    return LastDeepModeOccasion != Occasion && std::ranges::find(occasions, Occasion) != occasions.end() &&
           !IsEndGame() && !GameOver();
}

const DeepModeTarget& CampaignData::GetCurrentDeepModeTarget(int occasion) const {
    const auto& occasions = Campaign->DeepmodeOccassions;
    const auto found = std::ranges::find(occasions, occasion);
    if (found == occasions.end()) throw std::out_of_range("No deep mode target for this occasion");
    // The two lists run in parallel: with deep levels in years 5, 10 and 15, year 10 uses
    // DeepModeTargets[1].
    return Campaign->DeepModeTargets.at(static_cast<size_t>(found - occasions.begin()));
}

bool CampaignData::HasPrimaryDeepModeTargetBeenReached(int occasion) const {
    const Fix64 target = GetCurrentDeepModeTarget(occasion).PrimaryDepthTarget;
    // Looks at the tenants' records, so a depth from an earlier deep level counts too. Merely
    // equalling the target doesn't.
    return std::ranges::any_of(Tenants, [&](const TenantData& tenant) { return target < tenant.MaxDepthReached; });
}

// ---- Upgrades, deals, debts

std::vector<const CampaignUpgrade*> CampaignData::GetOwnedUpgrades(const TenantData& tenant) const {
    std::vector<const CampaignUpgrade*> upgrades;
    for (const std::string& name : tenant.OwnedUpgrades) {
        if (const CampaignUpgrade* upgrade = Campaign->FindUpgrade(name)) upgrades.push_back(upgrade);
    }
    return upgrades;
}

bool CampaignData::UpgradeAvailable(const CampaignUpgrade& upgrade, const TenantData& tenant) const {
    // Refineries are only for sale after the deep level, in the year in which they appear.
    const bool isRefinery = upgrade.Name.find("refinery") != std::string::npos;
    if (isRefinery && upgrade.Occasion == Occasion && ReadyToPlayDeepMode()) return false;
    return upgrade.IsAvailable(tenant.OwnedUpgrades, Occasion);
}

std::vector<const CampaignUpgrade*> CampaignData::GetAvailableUpgrades(const TenantData& tenant) const {
    std::vector<const CampaignUpgrade*> upgrades;
    for (const CampaignUpgrade& upgrade : Campaign->Upgrades) {
        // The pointers refer to the definition's own list and are valid only while that list is
        // unchanged.
        if (UpgradeAvailable(upgrade, tenant)) upgrades.push_back(&upgrade);
    }
    return upgrades;
}

std::vector<SaloonOffer> CampaignData::GetPurchasedSaloonOffers(const TenantData& tenant) const {
    std::vector<SaloonOffer> offers;
    for (const int32_t id : tenant.PurchasedSaloonOfferIDs) {
        // An ID that isn't among the current offers is skipped silently. Purchases therefore have
        // to be evaluated before RenewTownOffers replaces SaloonOffers.
        const auto found = std::ranges::find(SaloonOffers, id, &SaloonOffer::ID);
        if (found != SaloonOffers.end()) offers.push_back(*found);
    }
    return offers;
}

std::vector<SerializableModifier> CampaignData::GetActiveSaloonConfigModifiers(const TenantData& tenant) const {
    return SaloonOffer::GetModifiers(GetPurchasedSaloonOffers(tenant), Campaign->SaloonOffers);
}

float CampaignData::GetTenantInterest(const TenantData& tenant, int additionalLoans) const {
    // With additionalLoans, the interest can be asked for before the loans are taken; the tenant
    // isn't changed.
    return Campaign->GetTenantInterest(GetPurchasedSaloonOffers(tenant), tenant.LoanUnits + additionalLoans);
}

int CampaignData::GetTenantDebt(const TenantData& tenant) const {
    return Campaign->GetTenantDebt(GetPurchasedSaloonOffers(tenant), tenant.LoanUnits);
}

void CampaignData::UpdateTotalCampaignStats(const LevelStats* stats) {
    if (stats) {
        if (TotalCampaignStats) {
            TotalCampaignStats->AddStats(*stats);
        } else {
            // The first level's statistics are copied as the starting total, and later ones are
            // added to it.
            TotalCampaignStats = *stats;
        }
    }
    // Runs even without new statistics, as long as there is a total.
    if (TotalCampaignStats) TotalCampaignStats->CalcSpendings();
}

}  // namespace Gushmere::Campaign
