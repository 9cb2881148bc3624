#pragma once
#include <functional>
#include <iosfwd>
#include <map>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "core/multiplayer/MpCampaign.hpp"

namespace Gushmere::Multiplayer {

// For balancing the online campaign: reads a folder of stored ones and writes a table of named rows of numbers.
class MpStatsExtractor {
public:
    using Values = std::vector<double>;

    // Rows in the order in which they first came up.
    class Series {
    public:
        void Add(const std::string& name, double number);         // to the row's first value
        void Add(const std::string& name, const Values& values);  // one by one
        void Append(const std::string& name, const Values& values);
        const Values* Find(const std::string& name) const;  // null without one
        std::string ToCsv() const;

    private:
        Values& Row(const std::string& name);
        std::vector<std::pair<std::string, Values>> rows;
    };

    // Gets the text at an address; throws where there is none.
    using TextSource = std::function<std::string(const std::string& url)>;
    MpStatsExtractor(std::string serverBaseURL, TextSource web, std::ostream& console);

    void WriteAllToCsv(const std::string& mpCampaignDir, const std::string& targetPath, bool runReplays);
    void WriteAllToCsv(std::span<const MpCampaign> campaigns, const std::string& targetPath, bool runReplays);
    CampaignPtr GetDefinition(int id);  // asks the server once an ID

    using Campaigns = std::span<const MpCampaign>;
    Series GetAllStats(Campaigns campaigns, int maxAfkOccasions, bool runReplays) const;
    // Plays every stored level again. Returns how many of them failed.
    int GetReplayStats(Series& stats, Campaigns campaigns) const;
    static void AddStats(Series& stats, const MpCampaign& campaign, int maxAfkOccasions);

    static Values GetNumMatchesPlayed(Campaigns campaigns);
    static Values GetMatchmakingFillTimes(Campaigns campaigns);  // hours; negative where seats stayed free
    static Values GetMatchDurations(Campaigns campaigns);        // hours; negative where it isn't over
    static Values GetNumAFKPerTurn(Campaigns campaigns);
    static Values GetAtLeastOneAFKTurns(Campaigns campaigns);
    static Values GetLastGameTurns(Campaigns campaigns);
    static double GetSaloonMatchUsagePercentage(Campaigns campaigns);
    static double GetSaloonLevelUsagePercentage(Campaigns campaigns);
    // How far behind the leader those were who left.
    static Values GetStockDifferenceWhenLeaving(Campaigns campaigns, int maxAfkOccasions);
    static Values GetMoneyDifferenceWhenLeaving(Campaigns campaigns, int maxAfkOccasions);

private:
    std::string baseURL;
    TextSource web;
    std::ostream& console;
    std::map<int, CampaignPtr> definitions;
};

}  // namespace Gushmere::Multiplayer
