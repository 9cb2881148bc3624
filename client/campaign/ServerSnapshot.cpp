#include <algorithm>
#include <span>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"

// From what the server said to what the town shows. Seats and tenants stand in the same order, the player's first.
namespace Gushmere::Client {

namespace {

using Multiplayer::Models::OccasionData;
using Multiplayer::Models::PlayerInfo;

void CopyPlayer(const OccasionData& seen, Campaign::TenantData& player) {
    player.SetMoney(seen.PlayerMoney);
    player.LoanUnits = seen.PlayerLoanUnits;
    player.OwnedUpgrades = seen.PlayerOwnedUpgrades;
    player.PurchasedSaloonOfferIDs = seen.PlayerTakenSaloonOffers;
}

void CopyEstates(const OccasionData& seen, Campaign::CampaignData& data) {
    for (Campaign::TenantData& tenant : data.Tenants) tenant.CurrentEstateID = -1;
    int latest = -1;
    for (const auto& estate : seen.AuctionedEstates) latest = std::max(latest, estate.Occasion);
    for (const auto& sold : seen.AuctionedEstates) {
        const auto index = static_cast<size_t>(sold.EstateIndex);
        if (index >= data.Estates.size()) continue;
        Campaign::Estate& estate = data.Estates[index];
        estate.OilSupply = sold.OilSupply;
        if (sold.Occasion < seen.PlayerOccasion) estate.Occasion = sold.Occasion;  // it isn't sold again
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

void CopySeats(const OccasionData& seen, Campaign::CampaignData& data) {
    for (size_t i = 0; i < std::min(seen.PlayerInfo.size(), data.Tenants.size()); ++i) {
        const PlayerInfo& info = seen.PlayerInfo[i];
        Campaign::TenantData& tenant = data.Tenants[i];
        if (info.KnockoutOccasion) tenant.Away = true;
        const bool isTaken = info.IsBot || info.UserID != -1;
        tenant.Name = isTaken ? info.TenantName : "";
        if (isTaken) tenant.Stocks = info.Stocks;
    }
}

}  // namespace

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

// What rivals have is known from the years that all have finished.
void MultiplayerCampaign::UpdateRivalTenants(Campaign::CampaignData& data) const {
    const auto rivals = std::span(data.Tenants).subspan(1);
    const auto& save = CampaignManager::Instance()->CampaignSave;
    if (!save || !save->MultiplayerData || save->MultiplayerData->OccasionRecaps.empty()) {
        const int money = LastOccasionData->TenantStartingMoney.value_or(data.Campaign->TenantStartingMoney);
        for (Campaign::TenantData& rival : rivals) rival.SetMoney(money);
        return;
    }
    for (Campaign::TenantData& rival : rivals) rival.OwnedUpgrades.clear();
    const int latest = GetRecapOccasion();
    for (const auto& year : save->MultiplayerData->OccasionRecaps) {
        for (const auto& recap : year.PlayerRecaps) {
            const auto& players = LastOccasionData->PlayerInfo;
            const auto info = std::ranges::find(players, recap.PlayerID, &PlayerInfo::PlayerID);
            if (info == players.end()) continue;
            const auto rival = std::ranges::find(rivals, info->TenantName, &Campaign::TenantData::Name);
            if (rival == rivals.end()) continue;
            rival->OwnedUpgrades.insert(rival->OwnedUpgrades.end(), recap.BoughtUpgrades.begin(),
                                        recap.BoughtUpgrades.end());
            if (recap.Occasion == latest) rival->SetMoney(recap.NewBalance);
        }
    }
}

}  // namespace Gushmere::Client
