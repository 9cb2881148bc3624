/*
 * Compares a tenant's current upgrades and played estates with what an earlier query recorded, and
 * reports the difference through two callbacks. The record can be saved as JSON and loaded again,
 * so that the comparison carries on across sessions. CheckProgress handles upgrades first and
 * levels second, and updates the record before each callback.
 */
#include "core/campaign/TenantProgress.hpp"

#include <stdexcept>

#include "base/Log.hpp"
#include "core/maths/Collections.hpp"
#include "core/records/JsonFields.hpp"

GUSHMERE_JSON_RECORD(Gushmere::Campaign::TenantProgress::Stored)

namespace Gushmere::Campaign {

TenantProgress TenantProgress::CreateTenantProgress(const TenantData& trackedTenant) {
    return TenantProgress({trackedTenant.Name, {}, {}, {}});
}

TenantProgress TenantProgress::DeserializeTenantProgress(std::string_view data) {
    return TenantProgress(FromJson<Stored>(data));
}

std::string TenantProgress::Serialize() const { return ToJson(stored); }

// The tenant is matched by name, and a mismatch throws before the record changes. Having fewer
// upgrades than recorded only logs a warning, and the check then goes on.
void TenantProgress::CheckProgress(const TenantData& trackedTenant, const CampaignData& trackedCampaignData) {
    constexpr Base::Log log("TenantProgress");
    const std::string& name = stored.TrackedTenant;
    if (trackedTenant.Name != name) {
        throw std::invalid_argument("Passed argument tenant name '" + trackedTenant.Name +
                                    "' does not match instance tenant name '" + name + "'");
    }
    if (trackedTenant.OwnedUpgrades.size() < stored.BoughtUpgrades.size()) {
        log.Warn(
            "Tenant progress contains more upgrades than the actual tenant. Do you have overlapping campaigngameids?");
    }

    std::vector<std::string> bought;
    for (const std::string& upgrade : trackedTenant.OwnedUpgrades) {
        if (!Contains(stored.BoughtUpgrades, upgrade)) bought.push_back(upgrade);
    }
    if (!bought.empty()) {
        log.Info("Tenant name '{}' owns {} upgrades and bought {} new", name, stored.BoughtUpgrades.size(),
                 bought.size());
        stored.BoughtUpgrades.insert(stored.BoughtUpgrades.end(), bought.begin(), bought.end());
        if (UpgradesBought) UpgradesBought({trackedTenant, bought});
    }

    std::vector<const Estate*> played;
    int64_t earned = 0;
    for (const Estate& estate : trackedCampaignData.Estates) {
        if (estate.TenantName != name || !estate.Played() || Contains(stored.EstateIDs, estate.ID)) continue;
        played.push_back(&estate);
        // value() throws if a played estate has no profit. This happens before a level is
        // recorded, and the unchecked access below relies on it.
        earned += estate.Profit.value();
    }
    if (played.empty()) return;
    log.Info("Tenant name '{}' played {} levels and earned ${}", name, played.size(), earned);
    for (const Estate* estate : played) {
        // EstateIDs and LevelProfits grow together: the same position in both lists belongs to the
        // same level.
        stored.EstateIDs.push_back(estate->ID);
        stored.LevelProfits.push_back(*estate->Profit);
    }
    if (LevelProfitGained) LevelProfitGained({trackedTenant, played});
}

}  // namespace Gushmere::Campaign
