#pragma once
#include <cstdint>
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "core/campaign/Campaign.hpp"

namespace Gushmere::Campaign {

class CampaignData;

enum class StockAuctionKind { Clock, Sealed, Vantrel };

// What the human does in a campaign that nobody plays: results of his levels are given, the rest follows a policy.
struct ScriptedCampaignOptions {
    int64_t Seed = 1;
    int Occasions = 100;             // at most
    std::vector<int> Profits{8000};  // of his ordinary levels; the last one repeats
    std::vector<int> Depths{0};      // of his deep levels, in level units; the last one repeats
    bool FindsTreasures = false;     // his levels' diamonds and artefacts
    std::string Character;           // empty: whoever has the first seat
    bool Bids = false;               // bids for stocks and rich land, and shops; otherwise he takes what is left
    StockAuctionKind StockAuction = StockAuctionKind::Clock;
    std::vector<int> Trim;                            // which surplus tenants go, by index; 0 once the list ends
    std::function<void(CampaignData&)> BetweenSteps;  // called wherever a player could save
};

// Plays a campaign to its end and tells all that happened, occasion by occasion. For tools, tests and balance.
// Fixed-point numbers are shown raw. The upgrades and artefacts of every snapshot are those at the end.
nlohmann::ordered_json PlayScripted(Campaign campaign, const ScriptedCampaignOptions& options);

// Collects the messages of rule edits that couldn't be applied, as long as it lives. Other log lines are dropped.
class FailedEditLog {
public:
    FailedEditLog();
    ~FailedEditLog();
    FailedEditLog(const FailedEditLog&) = delete;
    FailedEditLog& operator=(const FailedEditLog&) = delete;
    std::vector<std::string> Lines;
};

}  // namespace Gushmere::Campaign
