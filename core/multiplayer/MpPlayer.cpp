#include "core/multiplayer/MpPlayer.hpp"

namespace Gushmere::Multiplayer {

std::optional<int32_t> FindValue(const OccasionValues& values, int occasion) {
    const auto found = values.find(occasion);
    return found == values.end() ? std::nullopt : std::optional(found->second);
}

MpPlayer::MpPlayer(int numOccasions, int startingMoney, std::string tenantName)
    : Money(startingMoney), StartOfOccasionMoney{{1, startingMoney}}, TenantName(std::move(tenantName)) {
    for (int occasion = 1; occasion <= numOccasions; ++occasion) {
        TakenSaloonOffers[occasion];
        LoanUnitsPerOccasion[occasion] = 0;
    }
}

std::vector<std::string> MpPlayer::GetUpgradeNames(int occasion) const {
    std::vector<std::string> names;
    for (const MpUpgradePurchase& purchase : OwnedUpgrades) {
        if (purchase.Occasion <= occasion) names.push_back(purchase.UpgradeName);
    }
    return names;
}

int MpPlayer::GetLoanUnits(int occasion) const { return FindValue(LoanUnitsPerOccasion, occasion).value_or(0); }

int MpPlayer::GetLatestStartOfOccasionMoney(int occasion) const {
    const auto later = StartOfOccasionMoney.upper_bound(occasion);
    if (later == StartOfOccasionMoney.begin()) return 0;
    return std::prev(later)->second;
}

void MpPlayer::UpdateStat(const std::string& key, Fix64 value, MpCampaignStatType type) {
    const auto [place, isNew] = MpCampaignStats.try_emplace(key, MpCampaignStat{value, Fix64::One()});
    if (isNew) return;
    MpCampaignStat& stat = place->second;
    switch (type) {
        case MpCampaignStatType::Additive:
            stat = {stat.StatValue + value, Fix64::One()};
            break;
        case MpCampaignStatType::Average:
            // The latest level intentionally has the same weight as all earlier levels together.
            stat = {(stat.StatValue + value) / Fix64::Two(), Fix64::Two()};
            break;
        case MpCampaignStatType::Highest:
            stat = {Fix64::Max(stat.StatValue, value), Fix64::One()};
            break;
        case MpCampaignStatType::Lowest:
            stat = {Fix64::Min(stat.StatValue, value), Fix64::One()};
            break;
        case MpCampaignStatType::Latest:
            stat = {value, Fix64::One()};
            break;
    }
}

}  // namespace Gushmere::Multiplayer
