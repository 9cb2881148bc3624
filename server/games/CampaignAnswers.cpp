/*
 * Translates the state of a campaign into the messages that clients receive, without changing the
 * campaign. Years are numbered by occasion, and players can be in different years, so the
 * functions take the year from the asking player or as an argument. The auctions that follow the
 * level of one year are stored under the next, which is why recaps read from two years. Data that
 * doesn't exist for a year becomes 0, -1 or an empty list in the messages.
 */
#include "server/games/CampaignAnswers.hpp"

#include <algorithm>
#include <set>
#include <tuple>

#include "core/records/Json.hpp"
#include "server/games/Badges.hpp"

namespace Gushmere::Server {
namespace {

using Multiplayer::FindValue;
using Multiplayer::MpEstateBid;

// Returns null if the player won no estate for that year. The pointer leads into the campaign's
// own list, so it's valid only as long as that list isn't changed.
const MpEstateBid* FindWonEstate(const MpCampaign& campaign, int playerID, int occasion) {
    const auto won = std::ranges::find_if(campaign.WinningEstateBids, [&](const MpEstateBid& bid) {
        return bid.PlayerID == playerID && bid.Occasion == occasion;
    });
    return won == campaign.WinningEstateBids.end() ? nullptr : &*won;
}

// Searches both lists, so a bid counts whether or not it has won. Returns 0 if the player has
// never made one.
int FindLatestLand(const MpCampaign& campaign, const MpPlayer& player) {
    int latest = 0;
    for (const auto* bids : {&campaign.EstateBids, &campaign.WinningEstateBids}) {
        for (const MpEstateBid& bid : *bids) {
            if (bid.PlayerID == player.PlayerID) latest = std::max(latest, bid.Occasion);
        }
    }
    return latest;
}

// Returns the latest year for which the player has completed the stock auction. A year without shares counts as soon as
// the player enters it.
int FindLatestStocks(const MpCampaign& campaign, const MpPlayer& player) {
    // Searches backwards from the player's current year. If the player is in year 4, shares are on
    // sale in that year and the player's bids are for years 2 and 3, year 4 fails and the result
    // is 3.
    for (int occasion = player.Occasion; occasion > 0; --occasion) {
        if (player.StockAuctionBids.contains(occasion) || campaign.GetStocks(occasion) == 0) return occasion;
    }
    return 0;
}

Models::PlayerStatus DescribePlayer(const MpCampaign& campaign, const MpPlayer& player) {
    Models::PlayerStatus status;
    status.UserID = player.UserID;
    status.PlayerID = player.PlayerID;
    status.IsBot = player.IsBot;
    status.PlayerOccasion = player.Occasion;
    status.LatestStockOccasion = FindLatestStocks(campaign, player);
    status.LatestLandOccasion = FindLatestLand(campaign, player);
    // The map is sorted by year, so its last key is the latest level. Here and in
    // KnockoutOccasion, 0 means that there is no such year.
    status.LatestLevelPlayedOccasion = player.LevelReplays.empty() ? 0 : player.LevelReplays.rbegin()->first;
    status.KnockoutOccasion = player.KnockoutOccasion.value_or(0);
    status.BankruptOccasions = player.BankruptOccasions;
    status.NumStocks = player.Stocks;
    return status;
}

// Returns the bids of a land auction in chronological order. If rich players have made hundreds of them, returns only
// each player's last bid for each estate, because clients refuse very long answers.
std::vector<MpEstateBid> ListLandBids(const MpCampaign& campaign, int occasion) {
    constexpr size_t MostBids = 200;
    std::vector<MpEstateBid> bids = campaign.GetLandAuctionHistory(occasion);
    if (bids.size() <= MostBids) return bids;
    // The set accepts only the first bid that it meets for each player and estate, so the list is
    // reversed to make that the last one, then reversed back. If player 1 bids 10, player 2 bids
    // 12 and player 1 bids 15 for the same estate, 12 and 15 remain.
    std::ranges::reverse(bids);
    std::set<std::pair<int32_t, int32_t>> known;
    std::erase_if(bids, [&](const MpEstateBid& bid) { return !known.emplace(bid.PlayerID, bid.EstateIndex).second; });
    std::ranges::reverse(bids);
    return bids;
}

// Keeps the order of the campaign's list, which matters because AwardBadges gives a tied badge to
// the earlier candidate.
std::vector<Multiplayer::MpLevelBadge> GetBadgesOf(const MpCampaign& campaign, int occasion) {
    std::vector<Multiplayer::MpLevelBadge> badges;
    std::ranges::copy_if(campaign.LevelBadges, std::back_inserter(badges),
                         [occasion](const auto& badge) { return badge.Occasion == occasion; });
    return badges;
}

// Returns a copy of the year's list, or an empty list if the year has no entry, so callers needn't
// tell the two cases apart.
template <class Map>
typename Map::mapped_type FindList(const Map& lists, int occasion) {
    const auto found = lists.find(occasion);
    return found == lists.end() ? typename Map::mapped_type() : found->second;
}

// Returns the years in which the player was absent. If the player had already finished a year's level and only missed
// the auctions, AfkOnOccasions contains the following year, which this function corrects.
std::vector<int32_t> FindMissedYears(const MpPlayer& player) {
    std::vector<int32_t> years;
    for (size_t i = 0; i < player.AfkOnOccasions.size(); ++i) {
        const int32_t occasion = player.AfkOnOccasions[i];
        const auto level = player.LevelReplays.find(occasion);
        const bool isLandMissed = level != player.LevelReplays.end() &&
                                  level->second.ReplayVersion == Multiplayer::MpLevelReplay::EMPTY_SUBMISSION;
        // A year can be listed twice, once for the auctions before its level and once for the
        // level itself. If the list is 3, 3 and the level of year 3 is an empty submission, the
        // first entry becomes 2 and the second stays 3. A single 3 stays 3 with an empty
        // submission and becomes 2 otherwise.
        const bool isRepeatedYear = i + 1 < player.AfkOnOccasions.size() && player.AfkOnOccasions[i + 1] == occasion;
        years.push_back(occasion - (isLandMissed && !isRepeatedYear ? 0 : 1));
    }
    return years;
}

std::vector<std::string> UpgradesBoughtAt(const MpPlayer& player, int occasion) {
    std::vector<std::string> names;
    for (const auto& purchase : player.OwnedUpgrades) {
        if (purchase.Occasion == occasion) names.push_back(purchase.UpgradeName);
    }
    return names;
}

// Returns whether a recording of the level exists. The levels of AIs are only estimated, so they have none.
bool HasRecording(const Multiplayer::MpLevelReplay& level) {
    return level.ReplayVersion != Multiplayer::MpLevelReplay::ESTIMATED_BY_AI;
}

// Returns the user who played the level, even if they have left the game since then.
int FindUserWhoPlayed(const MpPlayer& player, int occasion) {
    const auto level = player.LevelReplays.find(occasion);
    // An empty submission passes HasRecording although nobody played it, so it has to be excluded
    // separately.
    const bool wasPlayed = level != player.LevelReplays.end() && HasRecording(level->second) &&
                           level->second.ReplayVersion != Multiplayer::MpLevelReplay::EMPTY_SUBMISSION;
    // The former user is named only if the seat has no user now and the level was really played.
    // Otherwise the current UserID is returned, even if it's -1.
    return player.UserID == -1 && wasPlayed ? player.OldUserID : player.UserID;
}

// Describes a player's year: the level, upgrades, offers and loans, and the two auctions after the level.
Models::PlayerRecap DescribePlayerRecap(const MpCampaign& campaign, const MpPlayer& player, int occasion) {
    // Both auctions after this year's level belong to the next year, so their bids, winners and
    // starting balance are found under that number.
    const int next = occasion + 1;
    Models::PlayerRecap recap;
    recap.Occasion = occasion;
    recap.UserID = FindUserWhoPlayed(player, occasion);
    recap.PlayerID = player.PlayerID;
    recap.OldBalance = FindValue(player.StartOfOccasionMoney, occasion).value_or(0);
    // A player who was knocked out doesn't enter the next year, so the current balance is used.
    recap.LandAuctionBalance = FindValue(player.StartOfOccasionMoney, next).value_or(player.Money);
    recap.BoughtUpgrades = UpgradesBoughtAt(player, occasion);
    recap.LoanUnits = player.GetLoanUnits(occasion);
    recap.TakenSaloonOffers = FindList(player.TakenSaloonOffers, occasion);
    recap.Profit = FindValue(player.LevelProfits, occasion).value_or(0);
    recap.LeaseRefund = FindValue(player.LeaseRefunds, occasion).value_or(0);
    recap.StockBid = FindValue(player.StockAuctionBids, next).value_or(0);
    // Index 0 is a real estate, so -1 has to stand for none.
    recap.BoughtEstateIndex = -1;
    if (const MpEstateBid* won = FindWonEstate(campaign, player.PlayerID, next)) {
        recap.BoughtEstateIndex = won->EstateIndex;
        recap.WinningLandAuctionBid = won->Bid;
    }
    for (const MpEstateBid& bid : campaign.GetLandBids(player, next)) {
        recap.LandAuctionOffers.push_back({bid.PlayerID, bid.Bid, bid.Priority, bid.EstateIndex});
    }
    const bool wonStocks = FindValue(campaign.StockAuctionWinners, next).value_or(-1) == player.PlayerID;
    // Only winning bids are paid. From a balance of 1000, a land bid of 300 and a winning stock
    // bid of 200 leave 500; if somebody else wins the shares, 700 remain.
    recap.NewBalance = recap.LandAuctionBalance - recap.WinningLandAuctionBid - (wonStocks ? recap.StockBid : 0);
    return recap;
}

}  // namespace

// Players and Seats are filled in the same order, so the same index in both lists describes the
// same player.
GameSummary Summarize(const MpCampaign& campaign) {
    GameSummary summary;
    for (const MpPlayer& player : campaign.CampaignPlayers) {
        const auto& status = summary.Players.emplace_back(DescribePlayer(campaign, player));
        const bool hasEstate = campaign.GetPlayerOwnedEstate(player.PlayerID, player.Occasion) != nullptr;
        // Both auctions must have reached the player's current year. A bid in only one of them
        // isn't enough.
        const bool hasDoneAuctions =
            status.LatestLandOccasion >= player.Occasion && status.LatestStockOccasion >= player.Occasion;
        // While the campaign is running, only players who are out of the game have lost. Once it's
        // over, so has everybody except the winner.
        const bool hasLost = !player.InGame() || (campaign.IsOver() && campaign.GetWinner() != &player);
        // For an AI, this is the user recorded as the seat's former owner. Seats held by people
        // get -1.
        const int32_t left = player.IsBot ? player.OldUserID : -1;
        summary.Seats.push_back({player.TenantName, player.Money, hasEstate, hasDoneAuctions, hasLost, left});
    }
    return summary;
}

// Returns pointers into the campaign, which must therefore outlive the list and keep its players
// in place.
std::vector<const MpPlayer*> RankPlayers(const MpCampaign& campaign) {
    std::vector<const MpPlayer*> ranked;
    for (const MpPlayer& player : campaign.CampaignPlayers) ranked.push_back(&player);
    const MpPlayer* winner = campaign.GetWinner();
    // Compares the entries of the tuple from left to right, larger first: the winner, then the
    // later knockout, then more shares, then more money. A player who was never knocked out counts
    // as INT32_MAX and so ranks above one knocked out in year 5, who ranks above one from year 3.
    // Complete ties keep the campaign's order.
    std::ranges::stable_sort(ranked, std::greater(), [&](const MpPlayer* player) {
        return std::tuple(player == winner, player->KnockoutOccasion.value_or(INT32_MAX), player->Stocks,
                          player->Money);
    });
    return ranked;
}

// Describes the year that the asking player has reached, even if others are further on. Money,
// loans, upgrades and taken offers are given for the asking player only; the list of players shows
// shares but no balances.
Models::OccasionData DescribeOccasion(const MpCampaign& campaign, const MpPlayer& asker) {
    Models::OccasionData data;
    data.CampaignGameID = campaign.CampaignGameID;
    data.PlayerOccasion = asker.Occasion;
    for (const MpPlayer& player : campaign.CampaignPlayers) {
        data.PlayerInfo.push_back({player.UserID, player.PlayerID, player.IsBot, player.Stocks, player.KnockoutOccasion,
                                   player.TenantName, player.OldUserID, player.LeaveReason, FindMissedYears(player)});
    }
    data.CurrentStocks = campaign.GetStocks(asker.Occasion);
    data.SaloonOffers = Models::SaloonOffer::FromOffers(FindList(campaign.SaloonOffers, asker.Occasion));
    for (const MpEstateBid& won : campaign.WinningEstateBids) {
        const auto& estate = campaign.Estates.at(static_cast<size_t>(won.EstateIndex));
        // Requires that each winning bid belongs to a player of the campaign. Any stored level
        // counts as played here, including an empty submission or an AI's estimate.
        const bool isPlayed = campaign.FindPlayer(won.PlayerID)->LevelReplays.contains(won.Occasion);
        data.AuctionedEstates.push_back({won.PlayerID, won.EstateIndex, won.Occasion, estate.OilSupply, isPlayed});
    }
    data.PlayerMoney = asker.Money;
    data.PlayerLoanUnits = asker.GetLoanUnits(asker.Occasion);
    for (const auto& purchase : asker.OwnedUpgrades) data.PlayerOwnedUpgrades.push_back(purchase.UpgradeName);
    data.PlayerTakenSaloonOffers = FindList(asker.TakenSaloonOffers, asker.Occasion);
    data.PlayerOfferedLand = FindLatestLand(campaign, asker) >= asker.Occasion;
    data.PlayerOfferedStock = FindLatestStocks(campaign, asker) >= asker.Occasion;
    data.TenantStartingMoney = campaign.GameSettings.TenantStartingMoney;
    return data;
}

Models::OccasionRecap DescribeRecap(const MpCampaign& campaign, const MpPlayer& asker, int occasion,
                                    std::span<const BadgeRule> rules) {
    Models::OccasionRecap recap;
    recap.CampaignID = campaign.CampaignGameID;
    recap.Occasion = occasion;
    // The shares at stake after this year's level are those of the next year.
    recap.Stocks = campaign.GetStocks(occasion + 1);
    recap.StockAuctionWinner = FindValue(campaign.StockAuctionWinners, occasion + 1).value_or(-1);
    for (const MpEstateBid& bid : ListLandBids(campaign, occasion + 1)) {
        recap.LandAuctionCourse.Value.push_back({bid.PlayerID, bid.Bid, bid.Priority, bid.EstateIndex});
    }
    recap.PlayerMoney = asker.Money;  // the balance of the player who sent the request
    // Chosen once from the candidates of all players, including any whom the loop below leaves
    // out.
    const auto badges = AwardBadges(rules, GetBadgesOf(campaign, occasion));
    recap.SaloonOffers = Models::SaloonOffer::FromOffers(FindList(campaign.SaloonOffers, occasion));
    // Somebody knocked out in year 3 still appears in the recap of year 3 if a profit is recorded
    // for it, but not in that of year 4, for which there is none.
    for (const MpPlayer& player : campaign.CampaignPlayers) {
        // Leaves out players who were knocked out before this year.
        if (player.KnockoutOccasion.value_or(INT32_MAX) <= occasion && !player.LevelProfits.contains(occasion))
            continue;
        recap.PlayerRecaps.push_back(DescribePlayerRecap(campaign, player, occasion));
        const auto badge = badges.find(player.PlayerID);
        if (badge != badges.end()) recap.PlayerRecaps.back().EarnedBadge = badge->second;
        // The asking player may have moved on to later years since then, so the current balance is
        // replaced by the one after this year's auctions. It remains only if the player isn't in
        // the recap.
        if (player.PlayerID == asker.PlayerID) recap.PlayerMoney = recap.PlayerRecaps.back().NewBalance;
    }
    return recap;
}

// The player must own an estate in that year, because the result of the search is used without a
// test. DescribeReplay makes sure of this before it calls this function.
Models::LevelInputConfig DescribeLand(const MpCampaign& campaign, int playerID, int occasion) {
    const auto& estate = *campaign.GetPlayerOwnedEstate(playerID, occasion);
    auto land = Models::LevelInputConfig::FromLevelGenInput(estate.ToLevelGenInput(*campaign.Campaign));
    land.Price = estate.Price;
    land.CampaignAreaIndex = estate.AreaIndex;
    land.LevelConfig = ToJson(campaign.GetLevelConfig(playerID, occasion));
    land.ReplayVersion = campaign.ReplayVersion;
    return land;
}

// Returns nothing if the player has no level for that year, if the level was only estimated for an
// AI, or if no estate belongs to it.
std::optional<Models::EstateReplay> DescribeReplay(const MpCampaign& campaign, const MpPlayer& player, int occasion) {
    const auto level = player.LevelReplays.find(occasion);
    const bool isPlayed = level != player.LevelReplays.end() && HasRecording(level->second);
    if (!isPlayed || !campaign.GetPlayerOwnedEstate(player.PlayerID, occasion)) return std::nullopt;
    Models::EstateReplay replay;
    replay.LevelGenInput = DescribeLand(campaign, player.PlayerID, occasion);
    // Taken from the campaign, because the level's own ReplayVersion can hold a marker such as
    // EMPTY_SUBMISSION instead of a version.
    replay.ReplayVersion = campaign.ReplayVersion;
    replay.Upgrades = player.GetUpgradeNames(occasion);
    for (const auto& offer : campaign.GetPlayerSaloonOffers(player.PlayerID, occasion)) {
        const auto message = Models::SaloonOffer::FromOffer(offer);
        replay.SaloonOffers.push_back(
            {message.DefinitionName, message.PriceVariationRaw, message.Group, message.ModifierVariationsRaw});
    }
    replay.Occasion = occasion;
    replay.Profit = FindValue(player.LevelProfits, occasion).value_or(0);
    return replay;
}

Models::EndGameStats DescribeEnd(const MpCampaign& campaign) {
    Models::EndGameStats stats;
    for (const MpPlayer* player : RankPlayers(campaign)) {
        auto& entry = stats.playerStats.emplace_back();
        entry.UserID = player->UserID;
        entry.PlayerID = player->PlayerID;
        // The entry has already been added, so the size is its rank, starting at 1. Players who
        // are completely tied still get different ranks.
        entry.Rank = static_cast<int32_t>(stats.playerStats.size());
        entry.TenantName = player->TenantName;
        for (const auto& [label, stat] : player->MpCampaignStats) {
            entry.CampaignStats.push_back({label, stat.StatValue.Double()});
        }
    }
    return stats;
}

}  // namespace Gushmere::Server
