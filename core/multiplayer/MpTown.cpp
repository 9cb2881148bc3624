#include <algorithm>

#include "core/multiplayer/MpCampaign.hpp"

namespace Gushmere::Multiplayer {

BuyUpgradeResult MpCampaign::BuyUpgrade(int playerID, const std::string& upgradeName) {
    MpPlayer* player = FindPlayer(playerID);
    if (!player) return BuyUpgradeResult::BadPlayerID;
    std::vector<std::string> owned;
    for (const MpUpgradePurchase& purchase : player->OwnedUpgrades) owned.push_back(purchase.UpgradeName);
    if (std::ranges::find(owned, upgradeName) != owned.end()) return BuyUpgradeResult::Success;
    const CampaignUpgrade* upgrade = Campaign->FindUpgrade(upgradeName);
    if (!upgrade) return BuyUpgradeResult::BadUpgradeName;
    // In the end game there is no more land on which the upgrade could be used.
    if (IsEndgame(player->Occasion)) return BuyUpgradeResult::PrerequisitesFailed;
    if (!upgrade->IsAvailable(owned, player->Occasion)) return BuyUpgradeResult::PrerequisitesFailed;
    if (player->Money < upgrade->Price) return BuyUpgradeResult::InsufficientFunds;

    player->AddMoney(-int64_t{upgrade->Price});
    player->OwnedUpgrades.push_back({upgradeName, player->Occasion});
    player->UpdateStat(MpStatKeys::TOTAL_UPGRADE_UNLOCK_SPENDINGS, upgrade->Price, MpCampaignStatType::Additive);
    return BuyUpgradeResult::Success;
}

bool MpCampaign::BuySaloonOffer(int playerID, int saloonOfferID) {
    MpPlayer* player = FindPlayer(playerID);
    return player && BuySaloonOffer(*player, saloonOfferID);
}

// Lets the player accept an offer of the saloon. An offer can be accepted several times; each time, the player pays for
// it and it takes effect.
bool MpCampaign::BuySaloonOffer(MpPlayer& player, int saloonOfferID) {
    const auto offers = SaloonOffers.find(player.Occasion);
    if (offers == SaloonOffers.end()) return false;
    const auto offer = std::ranges::find(offers->second, saloonOfferID, &SaloonOffer::ID);
    if (offer == offers->second.end() || player.Money < offer->Price) return false;

    player.AddMoney(-int64_t{offer->Price});
    player.TakenSaloonOffers[player.Occasion].push_back(saloonOfferID);
    player.UpdateStat(MpStatKeys::TOTAL_SALOON_SPENDINGS, offer->Price, MpCampaignStatType::Additive);
    return true;
}

TakeLoanResult MpCampaign::TakeLoan(int playerID, int units) {
    MpPlayer* player = FindPlayer(playerID);
    if (!player) return TakeLoanResult::BadPlayerID;
    if (units < 1) return TakeLoanResult::InvalidLoanUnitAmount;
    // Loans in the end game would never be repaid, because no year follows in which the bank collects them.
    if (IsEndgame(player->Occasion) || !player->InGame()) return TakeLoanResult::LoanLimitReached;
    const int held = player->GetLoanUnits(player->Occasion);
    const int64_t amount = int64_t{units} * Campaign->LoanUnitSize;
    if (units > LOANUNITS_MAX - held || player->Money + amount > INT32_MAX) return TakeLoanResult::LoanLimitReached;

    player->AddMoney(amount);
    player->LoanUnitsPerOccasion[player->Occasion] = held + units;
    return TakeLoanResult::Success;
}

RepayLoanResult MpCampaign::RepayLoan(int playerID, int units) {
    MpPlayer* player = FindPlayer(playerID);
    if (!player) return RepayLoanResult::BadPlayerID;
    if (units < 1) return RepayLoanResult::InvalidLoanUnitAmount;
    const int held = player->GetLoanUnits(player->Occasion);
    if (held == 0) return RepayLoanResult::AllLoansRepaid;
    const int repaid = std::min(units, held);
    const int64_t cost = int64_t{repaid} * Campaign->LoanUnitSize;
    if (player->Money < cost) return RepayLoanResult::CannotAfford;

    player->AddMoney(-cost);
    player->LoanUnitsPerOccasion[player->Occasion] = held - repaid;
    return RepayLoanResult::Success;
}

}  // namespace Gushmere::Multiplayer
