/*
 * Holds the sealed auctions of land and shares for the coming year. An offer is checked
 * completely, then its amount is taken from the player's money as a reserve. Once all players in
 * the game have bid, resolving an auction returns the reserves and charges the winners. Land bids
 * are played out by LandAuctionServer, while the shares go as one lot to the highest bidder, who
 * pays the full bid. The stored winners show that an auction is done, which keeps a second call
 * from paying out again.
 */
#include <algorithm>
#include <set>
#include <tuple>

#include "core/campaign/LandAuctionServer.hpp"
#include "core/multiplayer/MpCampaign.hpp"

namespace Gushmere::Multiplayer {
namespace {

// The empty list needs its own case, because max_element would return the end iterator, which must
// not be dereferenced.
int HighestBid(std::span<const MpEstateBid> bids) {
    return bids.empty() ? 0 : std::ranges::max_element(bids, {}, &MpEstateBid::Bid)->Bid;
}

// Returns the money that a player may bid. Loans don't count, since they must be repaid.
int64_t OwnMoney(const MpPlayer& player, const Gushmere::Campaign::Campaign& campaign) {
    // With 50,000 in money and 3 loan units of 10,000 each, 20,000 may be bid. The result is
    // negative if the loans exceed the money. The 64-bit product can't overflow.
    return player.Money - int64_t{player.GetLoanUnits(player.Occasion)} * campaign.LoanUnitSize;
}

}  // namespace

// ---- Land

std::vector<MpEstateBid> MpCampaign::GetLandBids(const MpPlayer& player, int occasion) const {
    std::vector<MpEstateBid> bids;
    std::ranges::copy_if(EstateBids, std::back_inserter(bids), [&](const MpEstateBid& bid) {
        return bid.PlayerID == player.PlayerID && bid.Occasion == occasion;
    });
    return bids;
}

// Accepts the whole list or nothing: money and stored bids change only after the last check.
bool MpCampaign::MakeLandAuctionOffer(int playerID, std::span<const MpEstateBid> bids) {
    MpPlayer* player = FindPlayer(playerID);
    // Each player wins at most one estate. With four players, the other three can take no more
    // than three of four listed estates, so one always remains.
    if (!player || !player->InGame() || std::ssize(bids) < NumPlayersInGame()) return false;
    if (HasBidForLand(*player, player->Occasion)) return false;

    const int area = Campaign->GetAreaIndex(player->Occasion);
    const int least = Campaign->LandAuctionConfig.BidStart;
    std::set<int32_t> estates;
    std::set<int32_t> priorities;
    for (const MpEstateBid& bid : bids) {
        // A negative index turns into a huge number here and fails the range check below.
        const auto index = static_cast<size_t>(bid.EstateIndex);
        if (index >= Estates.size() || Estates[index].AreaIndex != area) return false;
        if (bid.PlayerID != playerID || bid.Occasion != player->Occasion || bid.Bid < least) return false;
        // The insertion fails for a value that is already in the set, so no estate and no priority
        // may appear twice.
        if (!estates.insert(bid.EstateIndex).second || !priorities.insert(bid.Priority).second) return false;
    }
    // An estate that somebody has won is never for sale again.
    if (std::ranges::any_of(WinningEstateBids,
                            [&](const MpEstateBid& won) { return estates.contains(won.EstateIndex); })) {
        return false;
    }
    // If necessary, an estate is sold at the starting price on credit, so that nobody is left without land. Higher bids
    // must be affordable.
    const int highest = HighestBid(bids);
    // With a starting price of 5,000 and no money of their own, a player may bid 5,000 but not
    // 5,001.
    if (highest != least && OwnMoney(*player, *Campaign) < highest) return false;

    // Only the highest bid is reserved, because at most one estate is won: bids of 8,000, 12,000
    // and 10,000 reserve 12,000.
    player->AddMoney(-int64_t{highest});
    EstateBids.insert(EstateBids.end(), bids.begin(), bids.end());
    // Must follow the insertion, since it looks for the stored bids.
    ClearMissedTurns(*player);
    return true;
}

// Resets the count of missed turns once the player completes a turn, since only consecutive missed turns count.
void MpCampaign::ClearMissedTurns(MpPlayer& player) const {
    const int next = CampaignOccasion + 1;
    const bool hasLand = IsEndgame(next) || HasBidForLand(player, next);
    // Both kinds of offer call this method, so the one that comes second completes the turn. If
    // there are no shares for sale, that part counts as done.
    const bool hasBid = GetStocks(next) == 0 || player.StockAuctionBids.contains(next);
    if (player.Occasion == next && hasLand && hasBid) player.AfkOccasions = 0;
}

bool MpCampaign::CanResolveLandAuction() const {
    return std::ranges::all_of(CampaignPlayers, [&](const MpPlayer& player) {
        // Players who are out of the game can't hold up the auction.
        return !player.InGame() || HasBidForLand(player, CampaignOccasion + 1);
    });
}

// The server knows bidders only by position; PlayerIDs translates position i back into the
// player's ID.
struct MpCampaign::LandAuction {
    std::vector<int32_t> PlayerIDs;
    Gushmere::Campaign::LandAuctionServer Server;
};

// Recomputes the auction from the stored bids. The result is always the same, even after the auction has ended.
MpCampaign::LandAuction MpCampaign::CreateLandAuction(int occasion) const {
    std::vector<int32_t> bidders;
    std::vector<int32_t> balances;
    std::vector<std::vector<Gushmere::Campaign::DesiredBid>> wishes;
    for (const MpPlayer& player : CampaignPlayers) {
        // A player with KnockoutOccasion 5 still takes part in the auction for occasion 5, but not
        // in the one for 6.
        if (player.KnockoutOccasion.value_or(INT32_MAX) < occasion) continue;
        bidders.push_back(player.PlayerID);
        // Uses the recorded money of that year. The current money changes with reserves and
        // purchases, so a later recomputation would give another result.
        balances.push_back(FindValue(player.StartOfOccasionMoney, occasion).value_or(0));
        auto& own = wishes.emplace_back();
        for (const MpEstateBid& bid : GetLandBids(player, occasion)) {
            own.push_back({bid.EstateIndex, bid.Bid, bid.Priority});
        }
    }
    // Online auctions always have the classic price steps, so online definitions must contain the same ones.
    return {std::move(bidders), {Gushmere::Campaign::LandAuctionConfig::Classic(), balances, std::move(wishes)}};
}

std::vector<MpEstateBid> MpCampaign::GetLandAuctionHistory(int occasion) const {
    LandAuction auction = CreateLandAuction(occasion);
    auction.Server.RunAuction();
    std::vector<MpEstateBid> course;
    // The price is that of the single step in the auction, not the limit that the player had set.
    for (const auto& [player, wish, price] : auction.Server.GetBidHistory()) {
        course.push_back({auction.PlayerIDs[player], occasion, price, wish.Priority, wish.EstateID});
    }
    return course;
}

void MpCampaign::ResolveLandAuction() {
    const int next = CampaignOccasion + 1;
    // An entry for the next year means that the auction has already been held. Running it again
    // would return the reserves twice.
    const bool resolved = std::ranges::find(WinningEstateBids, next, &MpEstateBid::Occasion) != WinningEstateBids.end();
    if (resolved || !CanResolveLandAuction()) return;

    LandAuction auction = CreateLandAuction(next);
    const auto& won = auction.Server.RunAuction();
    for (size_t i = 0; i < won.size(); ++i) {
        MpPlayer& player = *FindPlayer(auction.PlayerIDs[i]);
        // Returns the reserve, which must be computed exactly as in MakeLandAuctionOffer. A player
        // who reserved 12,000 and wins at 9,000 gets 12,000 back and then pays 9,000.
        player.AddMoney(HighestBid(GetLandBids(player, next)));
        if (!won[i]) continue;  // never happens, because each player lists enough estates
        player.AddMoney(-int64_t{won[i]->CurrentBid});
        // GetPlayerOwnedEstate finds the estate of the year through this entry, while TenantName
        // takes the estate off the market.
        WinningEstateBids.push_back({player.PlayerID, next, won[i]->CurrentBid, 0, won[i]->EstateID});
        Estate& estate = Estates.at(static_cast<size_t>(won[i]->EstateID));
        estate.Price = won[i]->CurrentBid;
        estate.TenantName = player.TenantName;
    }
}

// ---- Stocks

bool MpCampaign::MakeStockAuctionOffer(int playerID, int offer) {
    constexpr int LeastOffer = 1;  // the lowest valid offer, which is always accepted
    MpPlayer* player = FindPlayer(playerID);
    if (!player || !player->InGame() || GetStocks(player->Occasion) == 0) return false;
    if (player->StockAuctionBids.contains(player->Occasion) || offer < 0) return false;
    if (offer != LeastOffer && OwnMoney(*player, *Campaign) < offer) return false;

    player->StockAuctionBids[player->Occasion] = offer;
    // Reserves the whole offer; the losers get it back in ResolveStockAuction.
    player->AddMoney(-int64_t{offer});
    ClearMissedTurns(*player);
    return true;
}

bool MpCampaign::CanResolveStockAuction() const {
    const int next = CampaignOccasion + 1;
    return GetStocks(next) == 0 || std::ranges::all_of(CampaignPlayers, [&](const MpPlayer& player) {
               return !player.InGame() || player.StockAuctionBids.contains(next);
           });
}

MpPlayer* MpCampaign::GetBestStockAuctionBid(int occasion) {
    MpPlayer* best = nullptr;
    std::tuple<int64_t, int, int> bestRank;
    for (MpPlayer& player : CampaignPlayers) {
        if (player.KnockoutOccasion.value_or(INT32_MAX) <= occasion) continue;
        const std::optional<int32_t> bid = FindValue(player.StockAuctionBids, occasion);
        // One missing bid leaves the auction undecided, whatever the others have offered.
        if (!bid) return nullptr;
        // If bids are equal, the poorer player wins, then the player with fewer shares, then the player with the
        // earlier seat.
        const std::tuple rank{-int64_t{*bid}, FindValue(player.StartOfOccasionMoney, occasion).value_or(0),
                              player.Stocks};
        // The comparison includes equality, so on a complete tie the earlier seat stays in front.
        if (best && rank >= bestRank) continue;
        best = &player;
        bestRank = rank;
    }
    return best;
}

void MpCampaign::ResolveStockAuction() {
    const int next = CampaignOccasion + 1;
    if (StockAuctionWinners.contains(next)) return;
    MpPlayer* winner = GetBestStockAuctionBid(next);
    if (!winner) return;

    // Must come before the loop, which records the shares that each player holds after the
    // auction.
    winner->Stocks += GetStocks(next);
    StockAuctionWinners[next] = winner->PlayerID;
    for (MpPlayer& player : CampaignPlayers) {
        player.StocksPerOccasion[next] = player.Stocks;
        // The winner gets nothing back, since the reserve is the payment.
        if (&player != winner && player.InGame()) player.AddMoney(player.StockAuctionBids.at(next));
    }
    // Both statistics below cover only the years before the end game.
    if (IsEndgame(next)) return;
    winner->UpdateStat(MpStatKeys::TOTAL_STOCK_SPENDINGS, winner->StockAuctionBids.at(next),
                       MpCampaignStatType::Additive);
    for (MpPlayer& player : CampaignPlayers) {
        player.UpdateStat(MpStatKeys::HIGHEST_STOCKS_PRE_ENDGAME, player.Stocks, MpCampaignStatType::Highest);
    }
}

}  // namespace Gushmere::Multiplayer
