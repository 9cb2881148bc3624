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

// Creates statistics for balancing the online campaign: reads a folder of stored campaigns and writes a table of
// numbers.
class MpStatsExtractor {
public:
    using Values = std::vector<double>;

    // A table of named rows, in the order in which they were first used.
    class Series {
    public:
        void Add(const std::string& name, double number);  // adds a number to the row's first value
        // Adds each value to the row's value at the same index.
        void Add(const std::string& name, const Values& values);
        void Append(const std::string& name, const Values& values);
        const Values* Find(const std::string& name) const;  // null if there is no such row
        std::string ToCsv() const;

    private:
        Values& Row(const std::string& name);
        std::vector<std::pair<std::string, Values>> rows;
    };

    // Returns the text at an address. Throws if the address has none.
    using TextSource = std::function<std::string(const std::string& url)>;
    MpStatsExtractor(std::string serverBaseURL, TextSource web, std::ostream& console);

    void WriteAllToCsv(const std::string& mpCampaignDir, const std::string& targetPath, bool runReplays);
    void WriteAllToCsv(std::span<const MpCampaign> campaigns, const std::string& targetPath, bool runReplays);
    CampaignPtr GetDefinition(int id);  // requests each ID from the server only once

    using Campaigns = std::span<const MpCampaign>;
    Series GetAllStats(Campaigns campaigns, int maxAfkOccasions, bool runReplays) const;
    // Replays every stored level. Returns the number of failures.
    int GetReplayStats(Series& stats, Campaigns campaigns) const;
    static void AddStats(Series& stats, const MpCampaign& campaign, int maxAfkOccasions);

    // Returns how many users have played exactly n matches, for n = 0, 1, 2 and so on. The first value is always 0.
    static Values GetNumMatchesPlayed(Campaigns campaigns);
    static Values GetMatchmakingFillTimes(Campaigns campaigns);  // in hours; negative if some seats were never taken
    static Values GetMatchDurations(Campaigns campaigns);        // in hours; negative if the match isn't over
    static Values GetNumAFKPerTurn(Campaigns campaigns);
    static Values GetAtLeastOneAFKTurns(Campaigns campaigns);
    static Values GetLastGameTurns(Campaigns campaigns);
    static double GetSaloonMatchUsagePercentage(Campaigns campaigns);
    static double GetSaloonLevelUsagePercentage(Campaigns campaigns);
    // These functions return how far players were behind the leader when they left.
    static Values GetStockDifferenceWhenLeaving(Campaigns campaigns, int maxAfkOccasions);
    static Values GetMoneyDifferenceWhenLeaving(Campaigns campaigns, int maxAfkOccasions);

private:
    std::string baseURL;
    TextSource web;
    std::ostream& console;
    std::map<int, CampaignPtr> definitions;
};

}  // namespace Gushmere::Multiplayer
