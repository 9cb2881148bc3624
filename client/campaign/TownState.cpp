#include "client/campaign/TownState.hpp"

#include <algorithm>
#include <limits>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "core/campaign/StockGenerator.hpp"
#include "core/multiplayer/MpCampaign.hpp"

namespace Gushmere::Client {

std::string NameOf(BuildingType type) { return std::string(NamesOf(type).at(static_cast<size_t>(type))); }

std::optional<TownState> TownState::Now() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    auto* data = campaigns.CampaignData();
    if (!data) return std::nullopt;
    return TownState{.Data = *data,
                     .Save = *campaigns.CampaignSave,
                     .Online = campaigns.MultiplayerGameID == -1 ? nullptr : &*MultiplayerCampaign::Instance(),
                     .IsInitialTutorial = campaigns.IsInitialTutorial(),
                     .GiftedBonusIsland = campaigns.GiftedBonusIsland};
}

bool TownState::IsFirstLandAhead() const { return !Online && Data.Occasion == 1 && !Player().HasEstate(); }

const Campaign::TenantData* TownState::FindWinner() const {
    if (!Online) return Data.DetermineWinner();
    const auto* winner = Online->FindWinner();
    if (!winner) return nullptr;
    const auto seat = static_cast<size_t>(winner - Online->LastOccasionData->PlayerInfo.data());
    return seat < Data.Tenants.size() ? &Data.Tenants[seat] : nullptr;
}

bool TownState::HasWon() const { return Online ? Online->PlayerWon() : Data.PlayerWon(); }

bool TownState::HasLost() const { return Online ? Online->PlayerLost() : Data.PlayerLost(); }

bool TownState::IsOver() const { return Online ? Online->IsEndgame() : Data.IsEndGame() || Data.GameOver(); }

bool TownState::WithholdsTickets() const {
    if (Player().Away || Data.Bankrupt()) return true;
    if (Online) {
        const auto* player = Online->CurrentPlayerInfo();
        return Data.IsEndGame() || (player && player->KnockoutOccasion);
    }
    return Data.GameOver() || (Kind().ClosesOnceDecided && (Data.PlayerWon() || Data.PlayerLost()));
}

bool TownState::IsBonusIslandDue() const {
    return !Online && Data.PlayerWon() && !Data.BonusIslandPlayed && !GiftedBonusIsland &&
           Definition().ShouldGiftBonusIslandWhenWon;
}

int TownState::GetCredit() const {
    if (!Online) return std::numeric_limits<int>::max();
    return std::max(0, Multiplayer::MpCampaign::LOANUNITS_MAX - Player().LoanUnits);
}

bool TownState::IsBeyondLoans(int price) const {
    return Online && Player().Money() + int64_t{GetCredit()} * Definition().LoanUnitSize < price;
}

bool TownState::NeedsMoney() const {
    const Campaign::TenantData& player = Player();
    if (IsBeyondLoans(Data.ActivePlayerLevelStartingMoney())) return false;
    if (player.CurrentEstateID == -1) return player.Money() < Definition().LandAuctionConfig.BidStart;
    const bool isNextStep = Online ? Online->OfferedLand() && Online->PlayerMadeStockBid() : false;
    return (Data.GetStocks() == 0 || isNextStep) && player.Money() < Data.ActivePlayerLevelStartingMoney();
}

bool TownState::HasLoans() const {
    return Online || !Save.DrillfestChallenge || Save.DrillfestChallenge->noLoansPeriod < Data.Occasion;
}

bool TownState::IsStranded() const {
    return !HasLoans() && !IsOver() && !Data.ReadyToPlayDeepMode() && Player().Diamonds == 0 && NeedsMoney();
}

bool TownState::WillPlayDeepModeNextOccasion() const {
    const auto& years = Definition().DeepmodeOccassions;
    return std::ranges::find(years, Data.Occasion + 1) != years.end();
}

bool TownState::ShowsLandAuction() const {
    if (Online) {
        if (Online->OfferedLand() || Online->IsEndgame()) return false;
        const auto* player = Online->CurrentPlayerStatus();
        return !Online->FindWinner() && player && player->PlayerOccasion != 1 && player->KnockoutOccasion <= 0;
    }
    if (IsBonusIslandDue()) return true;
    return !IsInitialTutorial && !Data.ReadyToPlayDeepMode() && !Player().HasEstate() && !Data.LandAuctionFinished() &&
           !Data.IsEndGame() && !Data.GameOver();
}

bool TownState::ShowsStockAuction() const {
    if (Online) {
        const auto* player = Online->CurrentPlayerStatus();
        return !Online->PlayerMadeStockBid() && !Online->FindWinner() && player && player->KnockoutOccasion <= 0 &&
               player->PlayerOccasion != 1 && Online->LastOccasionData && Online->LastOccasionData->CurrentStocks > 0;
    }
    return Data.GetStocks() >= 1 && !Data.ReadyToPlayDeepMode() && !Data.GameOver();
}

int TownState::GetFirstShareOccasion() const {
    const Campaign::Campaign& definition = Definition();
    const auto sold = definition.GetStockGenerator()->GenerateLevelStocks(0);
    const auto first = std::ranges::find_if(sold, [](int stocks) { return stocks > 0; });
    int occasion = static_cast<int>(first - sold.begin()) + 1;
    if (definition.StockGeneratorConfig->Type != "DeepMode") return occasion;
    const auto& deep = definition.DeepmodeOccassions;
    for (size_t i = 0; i < std::min(deep.size(), definition.DeepModeTargets.size()); ++i) {
        if (definition.DeepModeTargets[i].PrimaryStockReward > 0) occasion = std::min(occasion, deep[i]);
    }
    return occasion;
}

int TownState::CountUnsoldShares() const {
    int unsold = 100;
    for (const Campaign::TenantData& tenant : Data.Tenants) unsold -= tenant.Stocks;
    return std::max(0, unsold);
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
    // Each town has one saloon at a time: the next takes over its guests.
    if (Campaign::FindTownBuilding(building->Name)->Kind == Campaign::BuildingKind::Saloon) {
        for (const Campaign::TownBuilding& one : Campaign::TownBuildings) {
            const auto* other = one.Kind == Campaign::BuildingKind::Saloon ? Find(one.Type) : nullptr;
            if (other && one.Type > type && other->Occasion <= Data.Occasion) return BuildingStage::Hidden;
        }
        // It is built behind the old one's back.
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
