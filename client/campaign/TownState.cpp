#include "client/campaign/TownState.hpp"

#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TenantNames.hpp"
#include "core/campaign/StockGenerator.hpp"

namespace Gushmere::Client {

std::string NameOf(BuildingType type) { return std::string(NamesOf(type).at(static_cast<size_t>(type))); }

std::unique_ptr<const TownState> TownState::Now() {
    if (auto online = OnlineTown::Now()) return online;
    CampaignManager& campaigns = *CampaignManager::Instance();
    auto* data = campaigns.CampaignData();
    if (!data) return nullptr;
    auto town = std::make_unique<OwnTown>(*data, *campaigns.CampaignSave);
    town->IsInitialTutorial = campaigns.IsInitialTutorial();
    town->GiftedBonusIsland = campaigns.GiftedBonusIsland;
    return town;
}

// ---- What is still due this year

std::optional<int> GetDiceStake(const Campaign::CampaignData& data) {
    const auto& costs = data.Campaign->DiceGameCosts;
    const int area = data.GetCurrentAreaIndex();
    if (area < 0 || static_cast<size_t>(area) >= costs.size()) return std::nullopt;
    if (data.DiceGamesPlayed >= data.Campaign->MaxDiceGamesPerOccassion) return std::nullopt;
    return costs[static_cast<size_t>(area)];
}

const char* GetPriceRefusal(const Campaign::CampaignData& data, int price) {
    if (data.ActivePlayerSpendableMoney() >= price) return nullptr;
    return data.ActivePlayer().Money() >= price ? "fest_purse" : "refusal_money";
}

bool TownState::IsDue(const Campaign::SaloonOffer& deal) const {
    const auto& taken = Player().PurchasedSaloonOfferIDs;
    return std::ranges::find(taken, deal.ID) == taken.end() && Data.IsUseful(deal, Player());
}

bool TownState::HasLandAuctionAhead() const {
    return !IsOver() && (!Player().HasEstate() || Data.Occasion < Definition().GetMaxOccasions());
}

bool TownState::WasInterrupted(Due what) const {
    if (!IsDue(what)) return false;
    switch (what) {
        case Due::Land:
            return Save.LandBidding && Save.LandBidding->Occasion == Data.Occasion;
        case Due::Shares:
            return false;  // the screen can't be closed before the shares are sold
        case Due::Cards:
            return Save.higherLowerOccasion == Data.Occasion && Save.higherLowerIndex >= 0 &&
                   Save.higherLowerIndex < Definition().NumHigherLowerCards;
        case Due::Dice:
            return Save.DiceOnTable.has_value();
    }
    return false;
}

// ---- Money

bool TownState::IsBeyondLoans(int price) const {
    return Player().Money() + int64_t{GetCredit()} * Definition().LoanUnitSize < price;
}

bool TownState::NeedsMoney() const {
    const Campaign::TenantData& player = Player();
    const int price = Data.ActivePlayerLevelStartingMoney();
    if (IsBeyondLoans(price)) return false;
    if (player.CurrentEstateID == -1) return player.Money() < Definition().LandAuctionConfig.BidStart;
    return AreAuctionsOver() && player.Money() < price;
}

bool TownState::IsOutOfMoney() const {
    return !HasLoans() && !IsOver() && !Data.ReadyToPlayDeepMode() && Player().Diamonds == 0 && NeedsMoney();
}

// ---- The town

std::string TownState::GetNameOf(const Campaign::TenantData& tenant) const {
    return GetCardName(tenant.Name, &tenant == &Player());
}

bool TownState::WillPlayDeepModeNextOccasion() const {
    const auto& years = Definition().DeepmodeOccassions;
    return std::ranges::find(years, Data.Occasion + 1) != years.end();
}

int TownState::GetFirstSaleOccasion() const {
    const auto sold = Definition().GetStockGenerator()->GenerateLevelStocks(0);
    const auto first = std::ranges::find_if(sold, [](int stocks) { return stocks > 0; });
    return static_cast<int>(first - sold.begin()) + 1;
}

int TownState::GetFirstShareOccasion() const {
    const Campaign::Campaign& definition = Definition();
    int occasion = GetFirstSaleOccasion();
    if (definition.StockGeneratorConfig->Type != "DeepMode") return occasion;
    const auto& deep = definition.DeepmodeOccassions;
    for (size_t i = 0; i < std::min(deep.size(), definition.DeepModeTargets.size()); ++i) {
        if (definition.DeepModeTargets[i].PrimaryStockReward > 0) occasion = std::min(occasion, deep[i]);
    }
    return occasion;
}

int TownState::CountSharesToCome() const {
    int coming = 0;
    for (auto year = static_cast<size_t>(Data.Occasion); year <= Data.LevelStocks.size(); ++year)
        coming += Data.LevelStocks[year - 1];
    if (Definition().StockGeneratorConfig->Type != "DeepMode") return coming;
    for (const int year : Definition().DeepmodeOccassions) {
        if (year < Data.Occasion || year == Data.LastDeepModeOccasion) continue;
        const Campaign::DeepModeTarget& target = Data.GetCurrentDeepModeTarget(year);
        coming +=
            Data.HasPrimaryDeepModeTargetBeenReached(year) ? target.SecondaryStockReward : target.PrimaryStockReward;
    }
    return coming;
}

const Campaign::CampaignBuilding* TownState::Find(BuildingType type) const {
    const auto found = std::ranges::find(Definition().Buildings, NameOf(type), &Campaign::CampaignBuilding::Name);
    return found == Definition().Buildings.end() ? nullptr : &*found;
}

BuildingStage TownState::GetStage(BuildingType type) const {
    const auto* building = Find(type);
    if (!building) return BuildingStage::Hidden;
    if (IsFirstLandAhead()) {
        const bool teaches = Kind().TeachesBeginners;
        if (type == BuildingType::SHED || (teaches && type == BuildingType::FACTORY)) return BuildingStage::Hidden;
        if (teaches && type == BuildingType::BANK) {
            return IsInitialTutorial ? BuildingStage::Hidden : BuildingStage::UnderConstruction;
        }
    }
    // Water is announced in the first year already, as soon as the player has land.
    if (type == BuildingType::WATER && Data.Occasion == 1)
        return Player().HasEstate() ? BuildingStage::UnderConstruction : BuildingStage::Hidden;
    // A saloon is hidden when a newer one has replaced it.
    if (Campaign::FindTownBuilding(building->Name)->Kind == Campaign::BuildingKind::Saloon) {
        for (const Campaign::TownBuilding& one : Campaign::TownBuildings) {
            const auto* other = one.Kind == Campaign::BuildingKind::Saloon ? Find(one.Type) : nullptr;
            if (other && one.Type > type && other->Occasion <= Data.Occasion) return BuildingStage::Hidden;
        }
        // Hides newer saloons until they open, because they are built behind the existing one. Only the first saloon is
        // shown during its construction.
        if (type != BuildingType::SALOON && building->Occasion > Data.Occasion) return BuildingStage::Hidden;
    }
    if (Data.Occasion >= building->Occasion) return BuildingStage::Open;
    return Data.Occasion + 1 == building->Occasion ? BuildingStage::UnderConstruction : BuildingStage::Hidden;
}

bool TownState::IsNew(BuildingType type) const {
    const auto* building = Find(type);
    return building && building->Occasion == Data.Occasion && type != BuildingType::TOWNHALL;
}

}  // namespace Gushmere::Client
