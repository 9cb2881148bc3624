#include <algorithm>
#include <span>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"

// Converts the server's answers to the campaign data that the town shows. Seats and tenants have the same order, with
// the player first.
namespace Gushmere::Client {

using Multiplayer::Models::OccasionData;
using Multiplayer::Models::PlayerInfo;

static void CopyPlayer(const OccasionData& seen, Campaign::TenantData& player) {
    player.SetMoney(seen.PlayerMoney);
    player.LoanUnits = seen.PlayerLoanUnits;
    player.OwnedUpgrades = seen.PlayerOwnedUpgrades;
    player.PurchasedSaloonOfferIDs = seen.PlayerTakenSaloonOffers;
}

static void CopyEstates(const OccasionData& seen, Campaign::CampaignData& data) {
    for (Campaign::TenantData& tenant : data.Tenants) tenant.CurrentEstateID = -1;
    int latest = -1;
    for (const auto& estate : seen.AuctionedEstates) latest = std::max(latest, estate.Occasion);
    for (const auto& sold : seen.AuctionedEstates) {
        const auto index = static_cast<size_t>(sold.EstateIndex);
        if (index >= data.Estates.size()) continue;
        Campaign::Estate& estate = data.Estates[index];
        estate.OilSupply = sold.OilSupply;
        // Marks the estate as sold, so that it isn't offered again.
        if (sold.Occasion < seen.PlayerOccasion) estate.Occasion = sold.Occasion;
        const auto owner = std::ranges::find(seen.PlayerInfo, sold.CampaignPlayerID, &PlayerInfo::PlayerID);
        if (owner == seen.PlayerInfo.end()) continue;
        const auto seat = static_cast<size_t>(owner - seen.PlayerInfo.begin());
        if (seat >= data.Tenants.size()) continue;
        Campaign::TenantData& tenant = data.Tenants[seat];
        estate.TenantName = tenant.Name;
        if (!sold.Played) tenant.CurrentEstateID = sold.EstateIndex;
        if (sold.Occasion == latest) tenant.LastEstateID = sold.EstateIndex;
    }
}

static void CopySeats(const OccasionData& seen, Campaign::CampaignData& data) {
    for (size_t i = 0; i < std::min(seen.PlayerInfo.size(), data.Tenants.size()); ++i) {
        const PlayerInfo& info = seen.PlayerInfo[i];
        Campaign::TenantData& tenant = data.Tenants[i];
        if (info.KnockoutOccasion) tenant.Away = true;
        const bool isTaken = info.IsBot || info.UserID != -1;
        tenant.Name = isTaken ? info.TenantName : "";
        if (isTaken) tenant.Stocks = info.Stocks;
    }
}

void MultiplayerCampaign::UpdateOccasionData(Campaign::CampaignData& data) const {
    if (!LastOccasionData) return;
    const OccasionData& seen = *LastOccasionData;
    CopyPlayer(seen, data.ActivePlayer());
    CopyEstates(seen, data);
    data.Occasion = seen.PlayerOccasion;
    CopySeats(seen, data);
    const auto years = static_cast<size_t>(std::max(1, data.Occasion));
    if (data.LevelStocks.size() < years) data.LevelStocks.resize(years);
    (IsEndgame() ? data.EndgameStocks : data.LevelStocks[years - 1]) = seen.CurrentStocks;
    UpdateRivalTenants(data);
}

// Updates the rivals. Their money is taken from the recap of the latest year that all have finished. Players who were
// knocked out earlier keep their last amount.
void MultiplayerCampaign::UpdateRivalTenants(Campaign::CampaignData& data) const {
    const auto& save = CampaignManager::Instance()->CampaignSave;
    const std::vector<Multiplayer::Models::OccasionRecap> none;
    const auto& recaps = save && save->MultiplayerData ? save->MultiplayerData->OccasionRecaps : none;
    const int latest = GetRecapOccasion();
    for (Campaign::TenantData& rival : std::span(data.Tenants).subspan(1)) {
        const auto info = std::ranges::find(LastOccasionData->PlayerInfo, rival.Name, &PlayerInfo::TenantName);
        if (info == LastOccasionData->PlayerInfo.end()) continue;
        int year = 0, money = LastOccasionData->TenantStartingMoney.value_or(data.Campaign->TenantStartingMoney);
        rival.OwnedUpgrades.clear();
        for (const auto& recap : recaps) {
            for (const auto& own : recap.PlayerRecaps) {
                if (own.PlayerID != info->PlayerID) continue;
                rival.OwnedUpgrades.insert(rival.OwnedUpgrades.end(), own.BoughtUpgrades.begin(),
                                           own.BoughtUpgrades.end());
                if (own.Occasion > latest || own.Occasion < year) continue;
                year = own.Occasion;
                money = own.NewBalance;
            }
        }
        rival.SetMoney(money);
    }
}

}  // namespace Gushmere::Client
