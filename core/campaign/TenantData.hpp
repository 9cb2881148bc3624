#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "base/Fields.hpp"
#include "core/campaign/ArtifactMarket.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/maths/Fix.hpp"

namespace Gushmere::Campaign {

class CampaignData;
struct Estate;

// A tenant who owns more than half of the town has won.
constexpr bool HasMajority(int stocks) { return stocks > 50; }

// One competitor: the human or a rival.
class TenantData {
public:
    struct MoneyChangedEventArgs {};

    GUSHMERE_MEMBERS((std::string, Name),
                     (int32_t, BankruptOccasions),  // part of the save format; use CampaignData::BankruptOccasions
                     (int32_t, Diamonds), (int32_t, Dynamites), (bool, UsedDiamond), (int32_t, CurrentEstateID, -1),
                     (int32_t, LastEstateID, -1), (float, LastProfit),
                     (float, LastDepthReached, -1),    // -1 after an ordinary level
                     (int32_t, Stocks), (bool, Away),  // whether the tenant has been knocked out
                     (int32_t, LoanUnits), (std::vector<std::string>, OwnedUpgrades),  // in buying order
                     (OwnedArtifacts, Artifacts), (std::vector<int32_t>, PurchasedSaloonOfferIDs),
                     (Fix32, MaxDepthReached), (Fix32, LastMaxDepthReached), (int32_t, AIUpgradeProfileIndex, -1))

    // Raised whenever the money is set, even to the same amount.
    Base::Event<TenantData, MoneyChangedEventArgs> MoneyChanged;

    TenantData() = default;
    explicit TenantData(std::string name) : Name(std::move(name)) {}

    int32_t Money() const { return money; }
    void SetMoney(int32_t value);
    void AddMoney(int64_t amount) { SetMoney(Raw::Wrap32(money + amount)); }

    bool HasMajority() const { return Gushmere::Campaign::HasMajority(Stocks); }
    bool HasEstate() const { return CurrentEstateID != -1; }
    Estate* GetCurrentEstate(CampaignData& data) const;  // null if the tenant has no estate
    Estate* GetLastEstate(CampaignData& data) const;
    bool OwnsUpgrade(const std::string& name) const;
    TenantLevelInput GetLevelInput() const { return {Dynamites}; }

private:
    int32_t money = 0;
};

}  // namespace Gushmere::Campaign
