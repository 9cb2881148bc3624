#pragma once
#include <cstdint>
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "core/campaign/CampaignDefinition.hpp"

namespace Gushmere::Campaign {

class CampaignData;

enum class StockAuctionKind { Clock, Sealed, Vantrel };

// Options for a campaign that is played without a human: the results of the player's levels are given, all other
// decisions follow fixed rules.
struct ScriptedCampaignOptions {
    int64_t Seed = 1;
    int Occasions = 100;  // the maximum number of years to play
    // The player's profits in the ordinary levels, in order. If there are more levels than values, the last value is
    // used for the rest.
    std::vector<int> Profits{8000};
    // The depths that the player reaches in the deep levels, in level units. If there are more deep levels than values,
    // the last value is used for the rest.
    std::vector<int> Depths{0};
    bool FindsTreasures = false;  // whether the player's levels contain diamonds and artefacts
    std::string Character;        // the player's character; if empty, the campaign's default
    bool Bids = false;            // whether the player bids for shares and rich land, and buys upgrades
    StockAuctionKind StockAuction = StockAuctionKind::Clock;
    // Indices of the surplus tenants, who are removed one after the other. If there are too few indices, index 0 is
    // used for the rest.
    std::vector<int> Trim;
    std::function<void(CampaignData&)> BetweenSteps;  // called at each point at which a player could save
};

// Plays a campaign to its end and returns a record of each year, for tools, balancing and tests. Fixed-point numbers
// are stored as raw integers. Every record lists the upgrades and artefacts that the tenants own at the end of the
// campaign.
nlohmann::ordered_json PlayScripted(Campaign campaign, const ScriptedCampaignOptions& options);

// A recorded campaign of the tests. Its name says how it is played: "rich_classic-vantrel-bid-7" is the definition
// "classic" with more money for all tenants, an ascending share auction, a player who bids, and the seed 7.
struct RecordedCampaign {
    RecordedCampaign(const std::string& name, const RuleTextSource& texts);
    Campaign Definition;
    ScriptedCampaignOptions Options;
    nlohmann::ordered_json Play() const;  // the record also lists the rule edits that couldn't be applied
};

// Collects the messages of rule edits that couldn't be applied during this object's lifetime. Other log lines are
// dropped.
class FailedEditLog {
public:
    FailedEditLog();
    ~FailedEditLog();
    FailedEditLog(const FailedEditLog&) = delete;
    FailedEditLog& operator=(const FailedEditLog&) = delete;
    std::vector<std::string> Lines;
};

}  // namespace Gushmere::Campaign
