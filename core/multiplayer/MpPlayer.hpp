#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/multiplayer/MpCampaignStats.hpp"
#include "core/records/Addition.hpp"

namespace Gushmere::Multiplayer {

enum class LeaveReason : uint8_t { NotLeft = 0, Left = 1, AfkKicked = 2 };

struct MpUpgradePurchase {
    GUSHMERE_MEMBERS((std::string, UpgradeName), (int32_t, Occasion))
};

// A bid for an estate in a year's auction: the most that the player pays, and the estate's priority on their list
// (smallest first). For an estate that the player holds, Bid is the price paid.
struct MpEstateBid {
    GUSHMERE_MEMBERS((int32_t, PlayerID), (int32_t, Occasion), (int32_t, Bid), (int32_t, Priority),
                     (int32_t, EstateIndex))
};

// The recording of an accepted level. It has no commands if nobody played the level.
struct MpLevelReplay {
    static constexpr int ESTIMATED_BY_AI = -3;
    static constexpr int EMPTY_SUBMISSION = -1;
    GUSHMERE_MEMBERS((std::optional<std::vector<LevelCommand>>, LevelCommands), (int32_t, ReplayVersion))
};

using OccasionValues = std::map<int32_t, int32_t>;  // values by year
using OccasionLists = std::map<int32_t, std::vector<int32_t>>;
using OccasionReplays = std::map<int32_t, MpLevelReplay>;
using StatsByKey = std::map<std::string, MpCampaignStat>;

// A seat of an online campaign, with its money, decisions and results for each year. It belongs to a user, to an AI or
// to nobody yet; in the last two cases, UserID is -1.
struct MpPlayer {
    GUSHMERE_MEMBERS((int32_t, PlayerID), (int32_t, UserID, -1), (int32_t, Occasion, 1), (int32_t, Money),
                     (int32_t, Stocks), (OccasionValues, LoanUnitsPerOccasion), (bool, IsBot),
                     (int32_t, AIUpgradePreference), (int32_t, OldUserID, -1), (Multiplayer::LeaveReason, LeaveReason),
                     (std::optional<int32_t>, KnockoutOccasion), (int32_t, BankruptOccasions), (int32_t, AfkOccasions),
                     (OccasionLists, TakenSaloonOffers), (std::vector<MpUpgradePurchase>, OwnedUpgrades),
                     (OccasionValues, LevelProfits), (OccasionValues, StartOfOccasionMoney),
                     (OccasionValues, StockAuctionBids), (OccasionValues, StocksPerOccasion),
                     (OccasionReplays, LevelReplays), (std::vector<int32_t>, AfkOnOccasions),
                     (StatsByKey, MpCampaignStats), (std::string, TenantName),
                     // The part of LevelProfits that was refunded for the lease.
                     (Addition<OccasionValues>, LeaseRefunds))

    MpPlayer() = default;
    MpPlayer(int numOccasions, int startingMoney, std::string tenantName);

    bool InGame() const { return !KnockoutOccasion.has_value(); }
    bool IsFree() const { return UserID == -1 && !IsBot; }         // whether a user can take this seat
    std::vector<std::string> GetUpgradeNames(int occasion) const;  // upgrades bought in this year or earlier
    int GetLoanUnits(int occasion) const;
    // Returns the money at the start of the given year or, if unknown, of the latest year before it; 0 if there is
    // none.
    int GetLatestStartOfOccasionMoney(int occasion) const;
    void AddMoney(int64_t amount) { Money = Raw::Wrap32(Money + amount); }

    void UpdateStat(const std::string& key, Fix64 value, MpCampaignStatType type);
    void UpdateStat(const std::string& key, int value, MpCampaignStatType type) { UpdateStat(key, Fix64(value), type); }
    void UpdateStat(const std::string& key, float value, MpCampaignStatType type) {
        UpdateStat(key, Fix64(value), type);
    }
};

// Returns the value stored for this year, or nullopt if there is none.
std::optional<int32_t> FindValue(const OccasionValues& values, int occasion);

}  // namespace Gushmere::Multiplayer
