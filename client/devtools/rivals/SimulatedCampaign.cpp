/*
 * Plays a campaign without a user and records figures for every tenant in each year. Play repeats
 * DescribeYear until there is a winner or the player has lost. DescribeYear has the base class's
 * PlayOccasion run the year by way of the overridden steps, which act for the human player's seat
 * with the rivals' own estimates and preferences. The steps work on the inherited data and write
 * their findings into year, which has to be set up before PlayOccasion. Chance comes from the
 * caller's generator, either directly or through seeds drawn from it.
 */
#include "client/devtools/rivals/SimulatedCampaign.hpp"

#include <algorithm>
#include <climits>
#include <optional>

#include "base/Log.hpp"
#include "core/campaign/CampaignSeat.hpp"
#include "core/campaign/LandAuction.hpp"
#include "core/campaign/RivalAI.hpp"
#include "core/campaign/StockAuction.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere::Client {
namespace {

using namespace Gushmere::Campaign;

class Simulation : CampaignSeat {
public:
    Simulation(const CampaignPtr& rules, Engine::Random& random)
        : CampaignSeat(CampaignData(rules)), random(random), seed(DrawSeed()) {
        // The base class only got a provisional CampaignData, because random and seed are
        // initialised after it and are needed to generate the real one.
        data =
            CampaignData::GenerateCampaignData(rules, seed, [this](int count) { return this->random.Range(0, count); });
    }

    SimulatedCampaignData Play() {
        SimulatedCampaignData played;
        while (!data.DetermineWinner() && !data.PlayerLost()) {
            const int occasion = data.Occasion;
            played.OccasionDatas.push_back(DescribeYear());
            data.EndGameEvents.clear();
            // PlayOccasion has to advance the year. If it doesn't, the loop might never end, so
            // the simulation stops and keeps the years recorded so far, including this one.
            if (data.Occasion == occasion) {
                Base::Log("AiSimulator").Error("Did not go to next occasion");
                break;
            }
        }
        return played;
    }

private:
    uint64_t DrawSeed() { return static_cast<uint64_t>(random.Range(0, INT_MAX)); }

    SimulatedOccasionData DescribeYear() {
        year = {data.Occasion, std::vector<SimulatedTenantOccasionData>(data.Tenants.size())};
        // Read before the year is played, as Shop adds to OwnedUpgrades.
        ForEach([](const TenantData& tenant, SimulatedTenantOccasionData& told) {
            told.Inventions = tenant.OwnedUpgrades;
        });
        PlayOccasion();
        // LastProfit is read a second time here. PlayDeepLevel has already stored its earlier
        // value as DeepModeProfit.
        ForEach([](const TenantData& tenant, SimulatedTenantOccasionData& told) {
            told.TenantProfileIndex = tenant.AIUpgradeProfileIndex;
            told.Profit = tenant.LastProfit;
        });
        Base::Log("AiSimulator").Info("Occasion finished: {}", data.Occasion);
        // A member isn't moved implicitly on return. The emptied year is assigned anew at the next
        // call.
        return std::move(year);
    }

    template <class Tell>
    void ForEach(Tell tell) {
        // Pairs tenants by index, so the number of tenants mustn't change after year was set up.
        for (size_t i = 0; i < data.Tenants.size(); ++i) tell(data.Tenants[i], year.TenantDatas[i]);
    }

    LevelResult MakeResult(int profit) const {
        LevelResult result;
        result.Profit = profit;
        // Diamonds and dynamite are reported as they stand, so a simulated level changes nothing
        // but the profit and, in deep levels, the depth.
        result.OwnedDiamonds = Me().Diamonds;
        result.RemainingDynamite = Me().Dynamites;
        return result;
    }

    // Plays only the human player's deep level. The campaign determines the rivals' depths afterwards.
    void PlayDeepLevel() override {
        const LevelConfig config = data.CreateDeepModeLevelConfig(Me());
        const DeepModeTarget& target = data.GetCurrentDeepModeTarget(data.Occasion);
        std::optional<Fix32> depth;
        const Fix32 before = Me().MaxDepthReached;
        const int profit = data.EstimateAIProfit(Me(), true, depth, &target, 0, &config);
        Me().MaxDepthReached = before;  // restores the depth, which FinishLevel updates later
        LevelResult result = MakeResult(profit);
        // The result only points to the local config, which therefore has to live until
        // FinishLevel returns.
        result.DeepModeConfig = &config;
        result.DepthReached = *depth * 10;
        data.FinishLevel(result);
        // Has to follow FinishLevel, which sets the values read here. Tenants who are away keep
        // the defaults, with DidDeepMode false.
        ForEach([](const TenantData& tenant, SimulatedTenantOccasionData& told) {
            if (tenant.Away) return;
            told.DidDeepMode = true;
            told.DepthReached = tenant.LastDepthReached;
            told.DeepModeProfit = tenant.LastProfit;
        });
    }

    void PlayLevel() override {
        // Required by EstimateAIProfit, but not read afterwards for an ordinary level.
        std::optional<Fix32> depth;
        if (Me().HasEstate())
            data.FinishLevel(MakeResult(data.EstimateAIProfit(Me(), false, depth, nullptr, 0, nullptr)));
    }

    void BuyLand() override {
        if (!data.LandAuctionFinished()) BidForLand();
        // Runs even if no bidding was needed, so the land is recorded in either case. Tenants
        // without an estate keep a price and oil amount of 0.
        ForEach([this](const TenantData& tenant, SimulatedTenantOccasionData& told) {
            const Estate* estate = tenant.GetCurrentEstate(data);
            if (!estate) return;
            told.LandPrice = estate->Price;
            told.LandOil = estate->OilSupply;
        });
    }

    void BidForLand() {
        LandAuctionLocal auction(data.Campaign->LandAuctionConfig, LandAuctionAIConfig::Classic(), data, Me(),
                                 static_cast<int>(DrawSeed()));
        auction.IgnoreTenantBalances = true;  // rivals can also bid with borrowed money
        if (!auction.StartAuction()) return;
        while (!auction.Done()) {
            if (auction.IsAITurn()) {
                auction.ProcessAITurn();
            } else {
                auction.MakePlayerBid(auction.BestAIEstate(Me()));
            }
        }
    }

    // Bids for shares on behalf of the human player, with the same strategy as the rivals. The auction itself only bids
    // for the rivals.
    void BuyStocks() override {
        const StockAuctionAIConfig ai = StockAuctionAIConfig::Classic();
        LCPrng draws = LCPrng::GushmereClassic(seed);
        // Draws once for each tenant present and keeps the player's number, so that every seat
        // uses up one draw. With three tenants and the player second, the first call keeps draw 2
        // of 1 to 3, and the next call keeps draw 5 of 4 to 6.
        const auto drawOwn = [&](float variation) {
            float own = 0;
            for (const TenantData& tenant : data.Tenants) {
                if (tenant.Away) continue;
                const float drawn = draws.Range(variation);
                if (&tenant == &Me()) own = drawn;
            }
            return own;
        };
        const float share = RivalAI::GetShareOffered(ai, data.LevelStocks, data.Occasion);
        const auto money = static_cast<float>(Me().Money());
        // With a share of 0.3, a draw of 0.1 and 1000 in money, the bid is 400. A sum above 1 is
        // limited to all the money.
        float bid = TMath::Clamp(share + drawOwn(ai.AIBalanceFactorVariation), 0.0f, 1.0f) * money;
        int richest = 0;
        for (const TenantData& tenant : data.Tenants) {
            if (&tenant != &Me() && !tenant.Away) richest = std::max(richest, tenant.Money());
        }
        // Limits the bid by what the richest rival present could pay. With a factor of 1.5 and a
        // richest rival who has 400, a bid of 800 falls to 600. Rivals in debt count as 0.
        const float cap =
            (ai.AIMaxOverbidFactor + drawOwn(ai.AIMaxOverbidFactorVariation)) * static_cast<float>(richest);
        if (cap <= money) bid = std::min(bid, cap);
        if (!data.IsEndGame() && HasMajority(Me().Stocks + data.GetStocks())) bid = 0;
        // Rounds down and turns negative amounts into 0. A bid of 0 is still submitted, because
        // the rivals bid in the same auction.
        StockAuctionBlind(data, DrawSeed()).MakePlayerBid(std::max(0, TMath::FloorInt(bid)));
    }

    void Shop() override {
        if (!Me().HasEstate()) return;
        const auto wanted =
            RivalAI::GetAIUpgradePreferences(*data.Campaign, Me().OwnedUpgrades, static_cast<float>(Me().Money()), 0,
                                             data.Occasion, Me().AIUpgradeProfileIndex);
        for (const CampaignUpgrade& upgrade : data.Campaign->Upgrades) {
            // Compares addresses, so wanted has to point into this same list of upgrades.
            // Purchases follow the campaign's order, and wanted isn't updated as money is spent.
            if (std::ranges::find(wanted, &upgrade) != wanted.end()) data.TenantBuyUpgrade(Me(), upgrade);
        }
    }

    Engine::Random& random;
    // Must be declared after random, since DrawSeed uses that reference while seed is initialised.
    uint64_t seed;
    SimulatedOccasionData year;
};

}  // namespace

SimulatedCampaignData SimulateCampaign(const CampaignPtr& rules, Engine::Random& random) {
    return Simulation(rules, random).Play();
}

}  // namespace Gushmere::Client
