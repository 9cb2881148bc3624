/*
 * Compares two states of a player's campaign and adds a line to the call's news for each year that
 * was finished in between. LookAt records the earlier state and must be called before the player
 * changes. SendNews describes the later state, and TenantProgress reports the difference through
 * an event.
 */
#include "server/games/Journal.hpp"

#include <fmt/format.h>

namespace Gushmere::Server {

using Campaign::TenantProgress;

TenantProgress LookAt(const MpPlayer& player) {
    TenantProgress::Stored seen{player.TenantName, player.GetUpgradeNames(player.Occasion), {}, {}};
    for (const auto& [occasion, profit] : player.LevelProfits) {
        seen.EstateIDs.push_back(occasion);  // the year serves as the ID, since there is one land per year
        // Added in step with EstateIDs, so that a profit and its year have the same index.
        seen.LevelProfits.push_back(profit);
    }
    return TenantProgress(std::move(seen));
}

void SendNews(Call& call, const Game& game, TenantProgress& seen, const MpPlayer& player) {
    Campaign::TenantData tenant;
    tenant.Name = player.TenantName;
    tenant.OwnedUpgrades = player.GetUpgradeNames(player.Occasion);
    Campaign::CampaignData played;
    for (const auto& [occasion, profit] : player.LevelProfits) {
        Campaign::Estate& land = played.Estates.emplace_back();
        // Must be the same ID as in LookAt, or years that were known before would count as new.
        land.ID = occasion;
        land.Occasion = occasion;
        land.TenantName = player.TenantName;
        land.Profit = profit;
    }
    // The handler has to be set before CheckProgress, which raises the event.
    seen.LevelProfitGained = [&](const Campaign::TenantEstatesPlayedEventArgs& news) {
        for (const Campaign::Estate* land : news.PlayedEstates) {
            call.News.push_back(fmt::format("Campaign {}: {} has played year {} and earned ¥{}.", game.ID,
                                            call.NameOf(player.UserID), *land->Occasion, *land->Profit));
        }
    };
    seen.CheckProgress(tenant, played);
}

}  // namespace Gushmere::Server
