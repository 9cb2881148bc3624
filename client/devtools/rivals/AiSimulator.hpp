#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "client/devtools/rivals/SimulatedCampaign.hpp"

namespace Gushmere::Client {

// Compares the tastes of rivals: plays a campaign many times with rivals in all seats, and adds up what they earn and
// how deep they get, year by year. Ask it to go on each frame; the sums stay until the next run.
class AiSimulator {
public:
    // What rivals of one taste in inventions did. Campaigns that know no such tastes have a single one.
    struct Profile {
        std::string Name;
        std::vector<double> occasionProfits;         // sums; the first place is the first year's
        std::vector<double> occasionDeepModeDepths;  // likewise
        int TimesTracked = 0;                        // how many rivals are in the sums
    };

    explicit AiSimulator(uint64_t seed) : random(seed) {}

    static constexpr int ProfitStep = 10000;  // between two lines of its graph

    // Throws, and starts nothing, for a campaign that there isn't.
    void Simulate(const std::string& campaignName, int numberOfGames);
    // Plays as many campaigns as fit into so much computing, at least one; does nothing when all are played.
    void GoOn(double milliseconds = 15);
    bool IsRunning() const { return gamesPlayed < numberOfGames; }
    std::string GetButtonText() const;  // "Go!", or how far it is

    const Gushmere::Campaign::Campaign* GetCampaign() const { return rules.get(); }
    const std::vector<Profile>& GetProfiles() const { return profiles; }
    // What a year's land fetched on average: that with the most oil, then the next, down to the poorest.
    std::vector<int> GetLandPrices() const;
    int GetGamesPlayed() const { return gamesPlayed; }
    bool HasChanges() const { return hasChanges; }  // of a developer; else by the packaged rules
    const std::vector<std::string>& GetProblems() const { return problems; }
    // Of the graph of profits: above the highest mean, and below the lowest if rivals lose money, else 0.
    int GetTopValue() const;
    int GetBottomValue() const;
    int GetGridStep() const;  // ProfitStep, or a power of ten of it where the lines would be too many

private:
    void Count(const SimulatedCampaignData& played);
    void CountLand(const SimulatedOccasionData& year);

    Engine::Random random;
    Gushmere::Campaign::CampaignPtr rules;
    std::vector<Profile> profiles;
    std::vector<int64_t> landPrices;  // sums
    int auctions = 0;
    std::vector<std::string> problems;
    bool hasChanges = false;
    int numberOfGames = 0, gamesPlayed = 0;
};

}  // namespace Gushmere::Client
