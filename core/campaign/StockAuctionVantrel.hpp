#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "core/campaign/CampaignData.hpp"

namespace Gushmere::Campaign::StockAuctionVantrel {

struct StockAuctionVantrelConfig {
    float BetweenRoundsDelay = 0;
    float RoundDelay = 0;
    int MinStockValue = 0;
    std::vector<int> BidThresholds;
    std::vector<int> BidIncrements;
    bool Validate() const;
    static StockAuctionVantrelConfig Classic() {
        return {3,
                6,
                1000,
                {0, 10000, 20000, 40000, 80000, 160000, 320000, 640000},
                {1000, 2000, 3000, 4000, 5000, 6000, 7000, 8000}};
    }
};

struct StockAuctionVantrelAIConfig {
    std::vector<int> BiggerBidMultipliers;
    std::vector<float> BiggerBidChances;
    float BidDelayFactorMin = 0;
    float BidDelayFactorMax = 0;
    bool Validate() const;
    static StockAuctionVantrelAIConfig Classic() { return {{10, 5}, {0.95f, 0.95f}, 0.05f, 0.7f}; }
};

namespace StockAuctionVantrelHelper {
int GetCurrentBidIncrement(const StockAuctionVantrelConfig& config, int currentBid);
}

struct StockAuctionVantrelPlayer {
    TenantData* Tenant = nullptr;
    int CurrentBid = 0;
    int DesiredBid = 0;     // the rival's next bid; unused for the human player
    int MaxDesiredBid = 0;  // the highest bid that a rival would make
};

struct StockAuctionVantrelEventArgs {
    const StockAuctionVantrelPlayer& Bidder;
    int Bid;
};

// An English auction with a time limit: whoever leads for a whole round buys the stocks. Update advances it by the
// frame's duration. Functions that the game doesn't call are there for layouts, tools and other editions.
class StockAuctionVantrel {
public:
    Base::Event<StockAuctionVantrel, StockAuctionVantrelEventArgs> BidMade;
    Base::Event<StockAuctionVantrel, StockAuctionVantrelEventArgs> AuctionFinished;
    const int Stocks;
    const StockAuctionVantrelConfig Config;
    const StockAuctionVantrelAIConfig AIConfig;

    StockAuctionVantrel(CampaignData& data, StockAuctionVantrelConfig vantrelConfig,
                        const StockAuctionAIConfig& aiConfig, StockAuctionVantrelAIConfig vantrelAIConfig, int stocks,
                        int seed);
    StockAuctionVantrel(const StockAuctionVantrel&) = delete;
    StockAuctionVantrel& operator=(const StockAuctionVantrel&) = delete;

    const std::vector<StockAuctionVantrelPlayer>& Players() const { return players; }  // in the order of the tenants
    std::vector<const StockAuctionVantrelPlayer*> Rivals() const { return {rivals.begin(), rivals.end()}; }
    const StockAuctionVantrelPlayer& ActivePlayer() const { return players.front(); }
    float Time() const { return time; }  // in seconds
    float CurrentRoundStartTime() const { return currentRoundStartTime; }
    float CurrentRoundTime() const { return time - currentRoundStartTime; }
    bool Started() const { return started; }
    bool Finished() const { return finished; }
    int StartingBid() const { return startingOffer; }
    int CurrentHighestBid() const;
    const StockAuctionVantrelPlayer* CurrentHighestBidder() const;  // null before the first bid

    int LowestOffer() const;  // the lowest bid that would take the lead now
    // Returns whether nobody has bid for a while and no rival can pay the starting offer. In this case, the next update
    // ends the auction.
    bool Deadlocked() const;

    void StartAuction();
    void Update(float deltaTime);
    void MakePlayerBid(int bid);
    void MakeBid(const std::string& tenant, int bidSize);
    // Returns the highest valid price up to `desiredBid`, with price steps counted from the starting offer.
    // GetCorrectBidExStartingBid counts them from 0.
    int GetCorrectBid(int desiredBid) const { return HighestStepUpTo(startingOffer, desiredBid); }
    int GetCorrectBidExStartingBid(int desiredBid) const { return HighestStepUpTo(0, desiredBid); }

private:
    int NextStep(int price) const;
    int HighestStepUpTo(int start, int limit) const;
    bool CanRivalOpen() const;  // returns whether any rival can pay the starting offer
    void ChooseNextBid();
    int ChooseBidSize(const StockAuctionVantrelPlayer& rival, int highest, int increment);
    void FinishDeadlock();
    void FinishWith(const StockAuctionVantrelPlayer& winner, int price);

    CampaignData& campaignData;
    std::vector<StockAuctionVantrelPlayer> players;
    std::vector<StockAuctionVantrelPlayer*> rivals;
    float time = 0;
    float currentRoundStartTime = 0;
    bool started = false;
    bool finished = false;
    StockAuctionVantrelPlayer* aiNextBid = nullptr;
    float aiNextBidTime = 999999;
    bool isFirstBid = true;
    LCPrng rng;
    int startingOffer = 0;
};

}  // namespace Gushmere::Campaign::StockAuctionVantrel
