#include <algorithm>
#include <set>

#include "core/campaign/LandAuction.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/Badges.hpp"
#include "server/games/CampaignAnswers.hpp"
#include "server/games/Campaigns.hpp"
#include "server/games/Faces.hpp"
#include "server/games/Journal.hpp"
#include "server/games/Recordings.hpp"

// Requests for playing an online campaign.
namespace Gushmere::Server {
namespace {

using Multiplayer::MpEstateBid;

// Checks that the bid is for the current auction. Clients must name the year of their auction, because the next one may
// have begun while the player was still deciding.
void CheckAuctionYear(const MpCampaign& campaign, const MpPlayer& player, int meant) {
    if (player.Occasion != campaign.CampaignOccasion + 1 || player.Occasion != meant) {
        throw Refusal("campaign_auction_closed");
    }
}

// Returns whether all bids are valid prices that the player can afford. Checks them in ascending order, so that the
// price steps are computed only once for any number of bids.
bool AreValidPrices(const MpPlayer& player, const std::vector<MpEstateBid>& bids) {
    const auto config = Campaign::LandAuctionConfig::Classic();
    std::set<int> prices;
    for (const MpEstateBid& bid : bids) prices.insert(bid.Bid);
    if (prices.empty() || *prices.rbegin() > std::max(player.Money, config.BidStart)) return false;
    int step = 0;
    return std::ranges::all_of(prices, [&](int price) {
        while (step < price) step = Campaign::LandAuctionHelper::NextBidPrice(config, step);
        return step == price && price > 0;
    });
}

bool IsSame(const MpEstateBid& a, const MpEstateBid& b) {
    return a.EstateIndex == b.EstateIndex && a.Bid == b.Bid && a.Priority == b.Priority;
}

// Returns whether this level was already recorded, in case the client repeats the request because it didn't get the
// answer.
bool IsAlreadyRecorded(Call& call, const MpPlayer& player, const Recording& level) {
    const auto booked = player.LevelReplays.find(level.Occasion);
    return level.Occasion < player.Occasion && booked != player.LevelReplays.end() && IsStored(call, level);
}

}  // namespace

// ---- The state of the game

Models::CampaignStatus GetCampaignStatus(Call& call) {
    const Game game = FindGame(call, call.Number("game"));
    if (game.Owner != call.Server.Options.Address) throw Refusal(491);
    Models::CampaignStatus status{ReadSummary(game).Players, {}, FindFillTime(call, game)};
    for (const auto& player : status.PlayerStatuses) {
        if (player.UserID == -1) continue;
        status.UserLooks.Value.push_back(
            {player.UserID, call.NameOf(player.UserID), GetCosmetics(call, player.UserID)});
    }
    return status;
}

Models::OccasionData GetOccasionData(Call& call) {
    OpenCampaign open = ReadCampaign(call, call.Number("game"));
    return DescribeOccasion(open.Campaign, open.Player());
}

Models::OccasionRecap GetOccasionRecap(Call& call) {
    OpenCampaign open = ReadCampaign(call, call.Number("game"));
    const int occasion = call.Number("occasion");
    if (!IsComplete(open.Campaign, occasion)) throw Refusal(404);
    return DescribeRecap(open.Campaign, open.Player(), occasion, call.Server.Rules.Badges());
}

Models::MpCampaignSettings GetCampaignGameSettings(Call& call) {
    const Game game = FindGame(call, call.Number("game"));
    const auto chosen = [](int32_t value) { return value < 0 ? std::nullopt : std::optional(value); };
    // Determines whether the game is played with AIs. AIs that replaced a player don't count.
    const GameSummary summary = ReadSummary(game);
    bool hasMachines = game.FreeSeats > 0;
    for (size_t i = 0; i < summary.Players.size(); ++i) {
        hasMachines |= summary.Players[i].IsBot && summary.Seats[i].LeftUserID == -1;
    }
    return {game.StartingMoney, chosen(game.Difficulty), game.TurnMinutes, {}, !hasMachines};
}

// Returns the rules of the player's current level. Only available while a result for the level can be recorded.
Models::LevelInputConfig GetCurrentEstateLevelConfig(Call& call) {
    OpenCampaign open = ReadCampaign(call, call.Number("game"));
    if (!open.Campaign.MaySubmitLevel(open.Player())) throw Refusal(404);
    return DescribeLand(open.Campaign, open.PlayerID, open.Player().Occasion);
}

// Returns the recording of a level. Other players' levels are available only when watching them no longer gives an
// advantage.
Models::EstateReplay GetEstateReplay(Call& call) {
    OpenCampaign open = ReadCampaign(call, call.Number("game"));
    const int occasion = call.Number("occasion");
    const MpPlayer* player = open.Campaign.FindPlayer(call.Number("playerid"));
    if (!player || (player->PlayerID != open.PlayerID && !IsComplete(open.Campaign, occasion))) throw Refusal(404);
    Models::EstateReplay replay = Require(DescribeReplay(open.Campaign, *player, occasion));
    replay.ReplayCommandsBase64 = ReadRecording(call, open.Row.ID, player->PlayerID, occasion);
    return replay;
}

Models::EndGameStats GetEndgameStats(Call& call) {
    const OpenCampaign open = ReadCampaign(call, call.Number("game"));
    if (!open.Campaign.IsOver()) throw Refusal(404);
    return DescribeEnd(open.Campaign);
}

// ---- Levels and the town

// Stores a level that a player has finished. Every refusal says that the land isn't the player's any more, because
// after other errors, clients submit the level again. A request without a year refers to the player's current year.
void SubmitReplay(Call& call, const Models::SubmitGameModel& level) {
    const auto refuse = [] { throw Refusal("campaign_submitgame_no_estate"); };
    OpenCampaign open = ReadCampaign(call, call.Number("game"));
    const int occasion = call.Number("occasion", open.Player().Occasion);
    const Recording recording{open.Row.ID, open.PlayerID, occasion, PackRecording(level.ReplayCommandsBase64),
                              call.User.ID};
    if (IsAlreadyRecorded(call, open.Player(), recording)) return;
    if (open.Campaign.IsOver() || occasion != open.Player().Occasion) refuse();
    auto check = open.Campaign.BeginSubmission(open.PlayerID, level);
    if (!check) refuse();
    call.Run(*check);
    if (!check->Accepted()) refuse();

    open = LockCampaign(call, call.Number("game"));
    if (IsAlreadyRecorded(call, open.Player(), recording)) return;
    auto seen = LookAt(open.Player());
    const auto badges = FindBadges(call.Server.Rules.Badges(), check->Readings(), open.PlayerID, occasion);
    if (!open.Campaign.EndSubmission(*std::move(check)).Succeeded) refuse();
    StoreRecording(call, recording);
    open.Player().LevelReplays.at(occasion).LevelCommands.reset();
    open.Campaign.LevelBadges.insert(open.Campaign.LevelBadges.end(), badges.begin(), badges.end());
    SendNews(call, open.Row, seen, open.Player());
    AdvanceAndStore(call, std::move(open.Row), std::move(open.Campaign));
}

void BuyUpgrade(Call& call, const Models::BuyUpgrade& wish) {
    const auto buy = [&](MpCampaign& campaign, MpPlayer& player) {
        const auto result = campaign.BuyUpgrade(player.PlayerID, wish.Upgrade);
        if (result == Multiplayer::BuyUpgradeResult::InsufficientFunds) throw Refusal("campaign_not_enough_money");
        if (result != Multiplayer::BuyUpgradeResult::Success) throw Refusal("campaign_not_for_sale");
    };
    const auto isOwned = [&](const MpCampaign&, const MpPlayer& player) {
        return std::ranges::find(player.OwnedUpgrades, wish.Upgrade, &Multiplayer::MpUpgradePurchase::UpgradeName) !=
               player.OwnedUpgrades.end();
    };
    Decide(call, buy, isOwned);
}

void LoanMoney(Call& call) {
    Decide(call, [&](MpCampaign& campaign, MpPlayer& player) {
        const auto result = campaign.TakeLoan(player.PlayerID, call.Number("units"));
        if (result != Multiplayer::TakeLoanResult::Success) throw Refusal("campaign_no_more_loans");
    });
}

void PaybackLoan(Call& call) {
    Decide(call, [&](MpCampaign& campaign, MpPlayer& player) {
        const auto result = campaign.RepayLoan(player.PlayerID, call.Number("units"));
        if (result == Multiplayer::RepayLoanResult::CannotAfford) throw Refusal("campaign_not_enough_money");
        if (result != Multiplayer::RepayLoanResult::Success) throw Refusal("campaign_no_loans_left");
    });
}

// Accepts an offer of the saloon. The rules would allow an offer to be accepted several times, but the game offers it
// only once a year. Accepting it again changes nothing, because the player may have pressed on two devices.
void TakeSaloonOffer(Call& call) {
    const int offer = call.Number("offer");
    const auto take = [&](MpCampaign& campaign, MpPlayer& player) {
        if (!campaign.BuySaloonOffer(player, offer)) throw Refusal("campaign_not_for_sale");
    };
    const auto isTaken = [&](const MpCampaign& campaign, const MpPlayer& player) {
        const auto taken = campaign.GetPlayerSaloonOffers(player.PlayerID, player.Occasion);
        return std::ranges::count(taken, offer, &Campaign::SaloonOffer::ID) > 0;
    };
    Decide(call, take, isTaken);
}

// ---- Auctions

void OfferOnEstates(Call& call, const Models::LandAuctionBid& wish) {
    const auto findOccasion = [&](const MpPlayer& player) { return call.Number("occasion", player.Occasion); };
    const auto makeBids = [&](const MpPlayer& player) {
        std::vector<MpEstateBid> bids;
        for (const auto& bid : wish.EstateBids) {
            bids.push_back({player.PlayerID, findOccasion(player), bid.MaxBid, bid.Priority, bid.EstateID});
        }
        return bids;
    };
    const auto offer = [&](MpCampaign& campaign, MpPlayer& player) {
        CheckAuctionYear(campaign, player, findOccasion(player));
        const auto bids = makeBids(player);
        if (!AreValidPrices(player, bids) || !campaign.MakeLandAuctionOffer(player.PlayerID, bids))
            throw Refusal("campaign_bad_bid");
    };
    const auto isMade = [&](const MpCampaign& campaign, const MpPlayer& player) {
        const auto made = campaign.GetLandBids(player, findOccasion(player));
        return !made.empty() && std::ranges::equal(made, makeBids(player), IsSame);
    };
    Decide(call, offer, isMade);
}

// Returns the bids of a land auction. Other players' bids are secret until the auction is over.
Models::LandAuctionOffers GetLandAuctionOffer(Call& call) {
    const OpenCampaign open = ReadCampaign(call, call.Number("game"));
    const int occasion = call.Number("occasion");
    Models::LandAuctionOffers offers;
    for (const MpPlayer& player : open.Campaign.CampaignPlayers) {
        if (player.PlayerID != open.PlayerID && occasion > open.Campaign.CampaignOccasion) continue;
        std::ranges::copy(open.Campaign.GetLandBids(player, occasion), std::back_inserter(offers.Offers));
    }
    return offers;
}

Models::LandAuctionData GetLandAuctionState(Call& call) {
    const OpenCampaign open = ReadCampaign(call, call.Number("game"));
    Models::LandAuctionData data;
    // Disables the hint about the richest free estate. It requires diamonds or a complete collection of artefacts,
    // which don't exist in online games.
    data.BestEstateIndex = -1;
    for (const MpEstateBid& won : open.Campaign.WinningEstateBids) {
        if (won.Occasion == open.Campaign.CampaignOccasion) data.LastPlayedEstates.push_back(won.EstateIndex);
    }
    return data;
}

Models::StockAuctionInfo GetStockAuctionInfo(Call& call) {
    OpenCampaign open = ReadCampaign(call, call.Number("game"));
    const int occasion = open.Player().Occasion;
    const auto offer = open.Campaign.GetPlayerStockAuctionBid(open.PlayerID, occasion);
    return {open.Campaign.GetStocks(occasion), open.Campaign.StockAuctionWinners.contains(occasion), offer.has_value(),
            offer.value_or(0)};
}

Models::StockAuctionOffer StockAuctionOffer(Call& call, const Models::StockAuctionOfferBody& wish) {
    int occasion = call.Number("occasion", 0);
    const auto offer = [&](MpCampaign& campaign, MpPlayer& player) {
        CheckAuctionYear(campaign, player, occasion);
        if (!campaign.MakeStockAuctionOffer(player.PlayerID, wish.offer)) throw Refusal("campaign_bad_bid");
    };
    const auto isMade = [&](const MpCampaign& campaign, const MpPlayer& player) {
        if (occasion == 0) occasion = player.Occasion;
        return campaign.GetPlayerStockAuctionBid(player.PlayerID, occasion) == wish.offer;
    };
    Decide(call, offer, isMade);
    const MpCampaign settled = ReadRecord(call, FindGame(call, call.Number("game")));
    return {Multiplayer::FindValue(settled.StockAuctionWinners, occasion).value_or(-1)};
}

}  // namespace Gushmere::Server
