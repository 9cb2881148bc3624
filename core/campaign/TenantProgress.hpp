#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Fields.hpp"
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Campaign {

struct TenantUpgradesBoughtEventArgs {
    const TenantData& Tenant;
    std::vector<std::string> BoughtUpgrades;
};

struct TenantEstatesPlayedEventArgs {
    const TenantData& Tenant;
    std::vector<const Estate*> PlayedEstates;
};

// Observes a tenant. Each query returns the purchases and levels since the previous query.
class TenantProgress {
public:
    std::function<void(const TenantUpgradesBoughtEventArgs&)> UpgradesBought;
    std::function<void(const TenantEstatesPlayedEventArgs&)> LevelProfitGained;

    // The purchases and levels observed so far, in the form in which they are saved.
    struct Stored {
        GUSHMERE_MEMBERS((std::string, TrackedTenant), (std::vector<std::string>, BoughtUpgrades),
                         (std::vector<int32_t>, LevelProfits), (std::vector<int32_t>, EstateIDs))
    };

    explicit TenantProgress(Stored seen) : stored(std::move(seen)) {}
    static TenantProgress CreateTenantProgress(const TenantData& trackedTenant);
    static TenantProgress DeserializeTenantProgress(std::string_view data);
    std::string Serialize() const;

    const std::string& TrackedTenant() const { return stored.TrackedTenant; }
    const std::vector<std::string>& BoughtUpgrades() const { return stored.BoughtUpgrades; }
    const std::vector<int32_t>& LevelProfits() const { return stored.LevelProfits; }

    void CheckProgress(const TenantData& trackedTenant, const CampaignData& trackedCampaignData);

private:
    Stored stored;
};

}  // namespace Gushmere::Campaign
