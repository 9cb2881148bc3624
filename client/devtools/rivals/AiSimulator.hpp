#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "client/devtools/rivals/SimulatedCampaign.hpp"

namespace Gushmere::Client {

// Compares the upgrade profiles of rivals. Plays a campaign many times with rivals in all seats, and sums up their
// profits and depths for each year. Call Simulate once, then RunCampaigns in each frame. The sums are kept until the
// next simulation.
class AiSimulator {
public:
    // The rivals' total results with one upgrade profile. Campaigns without profiles have a single entry.
    struct Profile {
        std::string Name;
        std::vector<double> occasionProfits;  // for each year, the sum of the rivals' profits
        // For each year, the sum of the depths that the rivals have reached in deep levels.
        std::vector<double> occasionDeepModeDepths;
        int TimesTracked = 0;  // the number of rivals whose results were added to the sums
    };

    explicit AiSimulator(uint64_t seed) : random(seed) {}

    static constexpr int ProfitStep = 10000;  // the distance between two lines of the graph

    // Starts a simulation. Throws and changes nothing if the campaign doesn't exist.
    void Simulate(const std::string& campaignName, int numberOfGames);
    // Plays at least one campaign, and as many as fit into the given processor time. Does nothing when all are
    // finished.
    void RunCampaigns(double milliseconds = 15);
    bool IsRunning() const { return gamesPlayed < numberOfGames; }
    std::string GetButtonText() const;  // returns the progress, or "Go!" if no simulation is running

    const Gushmere::Campaign::Campaign* GetCampaign() const { return rules.get(); }
    const std::vector<Profile>& GetProfiles() const { return profiles; }
    // Returns the average price of each land in a year, sorted by its amount of oil in descending order.
    std::vector<int> GetLandPrices() const;
    int GetGamesPlayed() const { return gamesPlayed; }
    bool HasChanges() const { return hasChanges; }  // whether the simulation uses a developer's changes to the rules
    const std::vector<std::string>& GetProblems() const { return problems; }
    // Returns the upper end of the profit graph's axis, above the highest average. GetBottomValue returns the lower
    // end: below the lowest average or, without losses, 0.
    int GetTopValue() const;
    int GetBottomValue() const;
    int GetGridStep() const;  // ProfitStep, multiplied by a power of ten if there would be too many lines

private:
    void Count(const SimulatedCampaignData& played);
    void CountLand(const SimulatedOccasionData& year);

    Engine::Random random;
    Gushmere::Campaign::CampaignPtr rules;
    std::vector<Profile> profiles;
    std::vector<int64_t> landPrices;  // sums of the land prices by rank: index 0 is the land with the most oil
    int auctions = 0;
    std::vector<std::string> problems;
    bool hasChanges = false;
    int numberOfGames = 0, gamesPlayed = 0;
};

}  // namespace Gushmere::Client
