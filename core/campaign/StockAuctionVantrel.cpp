#include "core/campaign/StockAuctionVantrel.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "core/campaign/RivalAI.hpp"

namespace Gushmere::Campaign::StockAuctionVantrel {
namespace {

constexpr float Never = 999999;
constexpr float DeadlockSeconds = 20;  // seconds until a sale ends that no rival can afford

bool NoneNegative(const std::vector<int>& values) {
    return std::ranges::all_of(values, [](int value) { return value >= 0; });
}

}  // namespace

bool StockAuctionVantrelConfig::Validate() const {
    return BetweenRoundsDelay >= 0 && RoundDelay >= 0 && MinStockValue >= 0 && NoneNegative(BidThresholds) &&
           NoneNegative(BidIncrements);
}

bool StockAuctionVantrelAIConfig::Validate() const {
    return BidDelayFactorMin <= BidDelayFactorMax && BiggerBidMultipliers.size() == BiggerBidChances.size();
}

int StockAuctionVantrelHelper::GetCurrentBidIncrement(const StockAuctionVantrelConfig& config, int currentBid) {
    if (config.BidIncrements.empty()) {
        throw std::invalid_argument("StockAuctionVantrelConfig.BidIncrements needs at least one entry");
    }
    int increment = config.BidIncrements.front();
    const size_t steps = std::min(config.BidThresholds.size(), config.BidIncrements.size());
    for (size_t i = 0; i < steps && currentBid >= config.BidThresholds[i]; ++i) increment = config.BidIncrements[i];
    return increment;
}

StockAuctionVantrel::StockAuctionVantrel(CampaignData& data, StockAuctionVantrelConfig vantrelConfig,
                                         const StockAuctionAIConfig& aiConfig,
                                         StockAuctionVantrelAIConfig vantrelAIConfig, int stocks, int seed)
    : Stocks(stocks),
      Config(std::move(vantrelConfig)),
      AIConfig(std::move(vantrelAIConfig)),
      campaignData(data),
      rng(LCPrng::GushmereClassic(seed)) {
    // With an increment of 0, loops over the price steps would never end.
    if (!Config.Validate() || std::ranges::find(Config.BidIncrements, 0) != Config.BidIncrements.end()) {
        throw std::invalid_argument("Cannot create a VANTREL stock auction with an invalid config.");
    }
    if (!AIConfig.Validate()) {
        throw std::invalid_argument("Cannot create a VANTREL stock auction with an invalid AI config.");
    }
    const auto limits =
        RivalAI::CalculateRivalBids(aiConfig, static_cast<float>(stocks), data, static_cast<uint64_t>(int64_t{seed}));
    int richest = 0;
    for (TenantData& tenant : data.Tenants) {
        players.push_back({&tenant});
        richest = std::max(richest, tenant.Money());
    }
    for (StockAuctionVantrelPlayer& player : players) {
        if (&player == &players.front() || player.Tenant->Away) continue;
        player.MaxDesiredBid =
            std::ranges::find(limits, player.Tenant, [](const auto& bid) { return bid.first; })->second;
        rivals.push_back(&player);
    }
    Base::Log("StockAuctionVantrel").Info("Created DLC auction for {} stocks and {} players.", stocks, players.size());
    startingOffer = data.IsEndGame() ? Config.MinStockValue : Raw::Mul(Config.MinStockValue, stocks);
    startingOffer = std::min(startingOffer, HighestStepUpTo(0, richest));
}

int StockAuctionVantrel::CurrentHighestBid() const {
    const StockAuctionVantrelPlayer* leader = CurrentHighestBidder();
    return leader ? leader->CurrentBid : 0;
}

const StockAuctionVantrelPlayer* StockAuctionVantrel::CurrentHighestBidder() const {
    const auto leader = std::ranges::max_element(players, {}, &StockAuctionVantrelPlayer::CurrentBid);
    return leader != players.end() && leader->CurrentBid > 0 ? &*leader : nullptr;
}

int StockAuctionVantrel::LowestOffer() const {
    if (isFirstBid) return startingOffer;
    const int highest = CurrentHighestBid();
    const int wish = Raw::Add(highest, StockAuctionVantrelHelper::GetCurrentBidIncrement(Config, highest));
    int price = startingOffer;
    while (price < wish) price = NextStep(price);
    return price;
}

int StockAuctionVantrel::NextStep(int price) const {
    const int64_t next = int64_t{price} + StockAuctionVantrelHelper::GetCurrentBidIncrement(Config, price);
    return static_cast<int>(std::min<int64_t>(next, INT32_MAX));
}

int StockAuctionVantrel::HighestStepUpTo(int start, int limit) const {
    int price = start;
    for (int next = NextStep(price); next <= limit && next > price; next = NextStep(price)) price = next;
    return price;
}

void StockAuctionVantrel::StartAuction() {
    started = true;
    ChooseNextBid();
}

// Chooses the next rival who raises the bid, beginning with a random one. Anybody can make the first bid, regardless of
// their limit.
void StockAuctionVantrel::ChooseNextBid() {
    const auto count = static_cast<int>(rivals.size());
    const int offset = rng.IntRange(0.0f, static_cast<float>(count - 1));
    aiNextBidTime = Never;
    aiNextBid = nullptr;
    const int highest = CurrentHighestBid();
    const StockAuctionVantrelPlayer* leader = CurrentHighestBidder();
    const int increment = StockAuctionVantrelHelper::GetCurrentBidIncrement(Config, highest);
    for (int i = 0; i < count; ++i) {
        StockAuctionVantrelPlayer& rival = *rivals[static_cast<size_t>((offset + i) % count)];
        if (&rival == leader || rival.Tenant->Away) continue;
        if (!isFirstBid && int64_t{rival.MaxDesiredBid} - highest < increment) continue;
        aiNextBid = &rival;
        const float share = rng.Range(AIConfig.BidDelayFactorMin, AIConfig.BidDelayFactorMax);
        aiNextBidTime = (time + Config.BetweenRoundsDelay) + Config.RoundDelay * share;
        rival.DesiredBid = ChooseBidSize(rival, highest, increment);
        if (isFirstBid) aiNextBidTime = time + Config.BetweenRoundsDelay;
        Base::Log("StockAuctionVantrel")
            .Info("Generated bid for {} of {} at time {} (current {})", rival.Tenant->Name, rival.DesiredBid,
                  aiNextBidTime, time);
        return;
    }
}

int StockAuctionVantrel::ChooseBidSize(const StockAuctionVantrelPlayer& rival, int highest, int increment) {
    for (size_t i = 0; i < AIConfig.BiggerBidMultipliers.size(); ++i) {
        const int64_t jump = int64_t{increment} * AIConfig.BiggerBidMultipliers[i];
        if (int64_t{rival.MaxDesiredBid} - highest < jump) continue;
        if (rng.Range(0.0f, 1.0f) < AIConfig.BiggerBidChances[i]) return Raw::Wrap32(highest + jump);
    }
    return Raw::Add(highest, increment);
}

void StockAuctionVantrel::MakePlayerBid(int bid) {
    Base::Log("StockAuctionVantrel").Info("Make bid of ${} for active player {}", bid, ActivePlayer().Tenant->Name);
    MakeBid(ActivePlayer().Tenant->Name, bid);
}

void StockAuctionVantrel::MakeBid(const std::string& tenant, int bidSize) {
    if (!started || finished) return;
    const auto bidder = std::ranges::find(players, tenant, [](const auto& player) { return player.Tenant->Name; });
    if (bidder == players.end() || bidder->Tenant->Away) return;
    if (&*bidder == CurrentHighestBidder()) {
        Base::Log("StockAuctionVantrel").Info("Top bidder {} cannot offer again", tenant);
        return;
    }
    if (CurrentHighestBid() >= bidSize) return;
    int price = startingOffer;
    while (price < bidSize) price = NextStep(price);
    if (bidder->Tenant->Money() < price) return;
    bidder->CurrentBid = price;
    isFirstBid = false;
    currentRoundStartTime = time;
    ChooseNextBid();
    BidMade.Raise(*this, {*bidder, price});
}

void StockAuctionVantrel::Update(float deltaTime) {
    if (!started || finished) return;
    if (Deadlocked()) return FinishDeadlock();
    time += deltaTime;
    if (time > aiNextBidTime) {
        MakeBid(aiNextBid->Tenant->Name, aiNextBid->DesiredBid);
        ChooseNextBid();  // needed even after an accepted bid, to keep the order of random draws
    }
    if (isFirstBid) {
        // If no rival can pay, the sale's last seconds count as a round, so that the mayor counts before it ends.
        const float lastRound = DeadlockSeconds - Config.RoundDelay - Config.BetweenRoundsDelay;
        currentRoundStartTime = CanRivalOpen() ? time : std::min(time, lastRound);
        return;
    }
    if (time - currentRoundStartTime > Config.RoundDelay + Config.BetweenRoundsDelay) {
        const StockAuctionVantrelPlayer& leader = *CurrentHighestBidder();
        FinishWith(leader, leader.CurrentBid);
    }
}

bool StockAuctionVantrel::CanRivalOpen() const {
    const auto canPay = [&](const StockAuctionVantrelPlayer* rival) { return rival->Tenant->Money() >= startingOffer; };
    return startingOffer > 0 && std::ranges::any_of(rivals, canPay);
}

bool StockAuctionVantrel::Deadlocked() const {
    return started && !finished && isFirstBid && time >= DeadlockSeconds && !CanRivalOpen();
}

// Sells the stocks to the richest rival, for what they can pay. If the player can't pay the starting offer either, the
// player may be the richest buyer, too.
void StockAuctionVantrel::FinishDeadlock() {
    const bool hasDeclined = startingOffer > 0 && ActivePlayer().Tenant->Money() >= startingOffer;
    const StockAuctionVantrelPlayer* richest = nullptr;
    for (const StockAuctionVantrelPlayer& player : players) {
        if (player.Tenant->Away || (hasDeclined && &player == &ActivePlayer())) continue;
        if (!richest || player.Tenant->Money() > richest->Tenant->Money()) richest = &player;
    }
    if (richest) FinishWith(*richest, HighestStepUpTo(0, richest->Tenant->Money()));
}

void StockAuctionVantrel::FinishWith(const StockAuctionVantrelPlayer& winner, int price) {
    finished = true;
    campaignData.HandleStockAuctionWinner(*winner.Tenant, price);
    AuctionFinished.Raise(*this, {winner, price});
}

}  // namespace Gushmere::Campaign::StockAuctionVantrel
