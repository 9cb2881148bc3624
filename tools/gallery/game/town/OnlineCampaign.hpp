/*
 * Fills the game's shared managers with an invented online campaign, so that online screens can be
 * opened without a network. The constructor starts the campaign, seats four players, hands out
 * starting estates and then adds past recaps year by year, each building on the estates and shares
 * of those before. Callers may then alter single players and must call Open last. The figures come
 * from fixed formulas of seat and year, so each run gives the same pictures.
 */
#pragma once
#include <algorithm>
#include <array>
#include <string>

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/online/Cosmetics.hpp"
#include "core/campaign/StockGenerator.hpp"

namespace Gallery {

// An online campaign with the player, two other humans and an AI, in the form in which a server would describe it. No
// server is needed. In the current year the others have bid and the player has done nothing yet. The recaps of all
// earlier years count as seen.
//
//   OnlineCampaign game(9);
//   game.Status(1).LatestLandOccasion = 8;
//   game.Open();
class OnlineCampaign {
public:
    using Recap = Gushmere::Multiplayer::Models::OccasionRecap;
    // Three numbers name a player: the seat from 0 to 3, the user ID, and the player ID, which is
    // FirstPlayerID plus the seat. The AI has a player ID but no user of its own.
    static constexpr int Seats = 4, Self = 7, FirstPlayerID = 100;

    explicit OnlineCampaign(int occasion, const std::string& definition = "gushmere_mpmap") : occasion(occasion) {
        Gushmere::Client::Settings::ShowTutorials.Set(false);
        // Must come first, because the save and the tenants used below belong to the started
        // campaign.
        Campaigns.StartCampaign(Campaigns.FindCampaign(definition), 77, "");
        Campaigns.MultiplayerGameID = 12;
        // In year 9 this is 7, the last year for which the loop below adds a recap. In the first
        // year, max keeps it from becoming negative.
        Campaigns.CampaignSave->MultiplayerData.emplace().OccasionRecapSeen = std::max(0, occasion - 2);
        auto& server = *Gushmere::Client::MultiplayerManager::Instance();
        server.Session.Token = "somebody";
        // The latest possible time, so the session doesn't run out.
        server.Session.Expiration = {Gushmere::DateTime::MaxTicks};
        server.Session.UserID = Self;
        // Sets one player's cosmetics. The other players keep the default.
        Gushmere::Client::CosmeticsManager::Instance()->SetCosmeticIds(8, {3, 15});
        Online.UserNameMap = {{Self, "Ada"}, {8, "Bo"}, {9, "小川 Ogawa"}};
        SeatPlayers();
        // Answers with the data as it is at the moment of the call, so later changes through Info
        // are included. The lambda refers to the shared campaign and not to this object, so it
        // still works after the object is gone.
        Online.GetOccasionData = [&online = Online] {
            return Engine::Promise<Gushmere::Multiplayer::Models::OccasionData>::Resolved(*online.LastOccasionData);
        };
        ChooseStartingEstates();
        // Stops two years before the current one: in year 9 it adds the years 1 to 7. The recap of
        // year 8 would reveal auctions in which the player has yet to bid, so EndAuctions adds it.
        for (int year = 1; year < occasion - 1; ++year) AddRecap(year);
    }

    Gushmere::Campaign::CampaignData& Data() { return *Campaigns.CampaignData(); }
    std::vector<Recap>& Recaps() { return Campaigns.CampaignSave->MultiplayerData->OccasionRecaps; }
    // Status and Info describe the same seat in two separate lists. A value that both hold, such
    // as the user ID, has to be changed in both.
    auto& Status(int seat) { return Online.LastCampaignStatus->PlayerStatuses.at(static_cast<size_t>(seat)); }
    auto& Info(int seat) { return Online.LastOccasionData->PlayerInfo.at(static_cast<size_t>(seat)); }

    // Records that the player has made their bids. The auctions are then over, and the last year's recap can be shown.
    void EndAuctions() {
        // The other seats already have this year as their latest auction, so the player's entry is
        // the last one missing.
        Status(0).LatestLandOccasion = Status(0).LatestStockOccasion = occasion;
        // Also hands out the shares and land of these auctions, so a second call would count them
        // twice. It needs year 2 or later.
        AddRecap(occasion - 1);
    }

    // Prepares the campaign as its loader would, then opens the town.
    void Open() {
        // Must come before the town is loaded, so that the town starts with the players' current
        // entries.
        Online.UpdateOccasionData(Data());
        auto& scenes = *Gushmere::Client::SceneSwitcher::Instance();
        scenes.Reset({Gushmere::Client::GameType::OnlineCampaign});
        scenes.LoadScene(Gushmere::Client::SceneSwitcher::TownSceneName);
    }

    // Both are references to shared instances, so a new OnlineCampaign replaces the state of the
    // one before. They are set before the constructor's body runs, which already uses them.
    Gushmere::Client::CampaignManager& Campaigns = *Gushmere::Client::CampaignManager::Instance();
    Gushmere::Client::MultiplayerCampaign& Online = *Gushmere::Client::MultiplayerCampaign::Instance();

private:
    void SeatPlayers() {
        // By seat: the player, Bo, the AI, and the third human. The value -1 stands for no user.
        constexpr std::array Users{Self, 8, -1, 9};
        // emplace discards what an earlier campaign left here, so the lists start empty.
        auto& status = Online.LastCampaignStatus.emplace();
        auto& year = Online.LastOccasionData.emplace();
        for (int seat = 0; seat < Seats; ++seat) {
            // In year 9, the player gets 8 and the others 9, so just the player's bids are
            // pending. In year 1, everyone gets 1 and nobody has to bid.
            const int auctioned = std::max(1, seat == 0 ? occasion - 1 : occasion);  // the first year has no auctions
            const int user = Users[static_cast<size_t>(seat)], id = FirstPlayerID + seat;
            status.PlayerStatuses.push_back({.UserID = user,
                                             .PlayerID = id,
                                             .IsBot = user == -1,
                                             .PlayerOccasion = occasion,
                                             .LatestStockOccasion = auctioned,
                                             .LatestLandOccasion = auctioned,
                                             .LatestLevelPlayedOccasion = occasion - 1});
            year.PlayerInfo.push_back({.UserID = user,
                                       .PlayerID = id,
                                       .IsBot = user == -1,
                                       .TenantName = Data().Tenants.at(static_cast<size_t>(seat)).Name,
                                       .OldUserID = -1});
        }
        year.CampaignGameID = Campaigns.MultiplayerGameID;
        year.PlayerOccasion = occasion;
        year.PlayerMoney = 34500;
        year.CurrentStocks = StocksOf(occasion);
    }

    // Gives each player the estate with which they start.
    void ChooseStartingEstates() {
        int seat = 0;
        for (auto& estate : Data().Estates) {
            // An estate without the flag counts as an ordinary one. Once four seats are served,
            // further starting estates stay unassigned.
            if (!estate.IsStartingEstate.value_or(false) || seat == Seats) continue;
            Sell(estate, seat++, 1);
        }
    }

    void Sell(Gushmere::Campaign::Estate& estate, int seat, int year) {
        Online.LastOccasionData->AuctionedEstates.push_back({.CampaignPlayerID = FirstPlayerID + seat,
                                                             .EstateIndex = estate.ID,
                                                             .Occasion = year,
                                                             .OilSupply = 9000 + 1000 * seat,
                                                             .Played = year < occasion});
        // Only estates of past years are marked on the map. One bought for the current year is
        // listed as sold but not as played.
        if (year < occasion) estate.Occasion = year;
    }

    int StocksOf(int year) {
        const auto stocks = Data().Campaign->GetStockGenerator()->GenerateLevelStocks(0);
        // The list starts with year 1 at index 0. Years beyond its end get 12 shares, so late
        // years still have an auction.
        return year <= static_cast<int>(stocks.size()) ? stocks[static_cast<size_t>(year - 1)] : 12;
    }

    // Adds a recap with a level of each player and their bids for the next year.
    void AddRecap(int year) {
        constexpr std::array Profits{4200, 11800, -1300, 7600};
        Recap recap{.CampaignID = Campaigns.MultiplayerGameID,
                    .Occasion = year,
                    .Stocks = StocksOf(year + 1),
                    .PlayerMoney = 34500};
        int best = -1;
        for (int seat = 0; seat < Seats; ++seat) {
            // `turn` passes the roles around, so each player has good and bad years. In year 8,
            // seat 3 has turn 3 and bids 3700 + 24900 + 880 = 29480, while seat 0 has turn 0 and
            // bids 4580. Without shares on sale, the bids are 0.
            const int turn = (seat + year) % Seats, bid = recap.Stocks > 0 ? 3700 + 8300 * turn + 110 * year : 0;
            auto& one = recap.PlayerRecaps.emplace_back();
            one.Occasion = year;
            one.UserID = Info(seat).UserID;
            one.PlayerID = FirstPlayerID + seat;
            // The yearly addition lets profits grow slowly: turn 2 makes a loss of 790 in year 3,
            // but a gain of 60 in year 8.
            one.Profit = Profits[static_cast<size_t>(turn)] + 170 * year;
            one.StockBid = bid;
            one.OldBalance = 21000 + 900 * turn;
            one.LandAuctionBalance = one.OldBalance + one.Profit;
            one.NewBalance = 14000 + 6100 * turn;
            one.LoanUnits = turn == 2 ? 2 : 0;
            one.EarnedBadge = turn == 1 ? "badge_sold" : turn == 3 ? "badge_clean" : "";
            const auto& shop = Data().Campaign->Upgrades;
            // Takes every third upgrade from a start that depends on the turn: turn 1 looks at 1,
            // 4, 7 and so on. Of these, it buys the ones that appear in this very year.
            for (size_t i = static_cast<size_t>(turn); i < shop.size(); i += 3) {
                if (shop[i].Occasion == year) one.BoughtUpgrades.push_back(shop[i].Name);
            }
            // As `best` starts at -1, even bids of 0 name a winner, so StockAuctionWinner is
            // always a real player ID. On a tie, the lower seat wins.
            if (bid <= best) continue;
            best = bid;
            recap.StockAuctionWinner = one.PlayerID;
        }
        BuyLand(recap);
        // Subtracting FirstPlayerID turns the player ID back into a seat. The check keeps the
        // winner from mattering in years without shares.
        if (recap.Stocks > 0) Info(recap.StockAuctionWinner - FirstPlayerID).Stocks += recap.Stocks;
        // Must stay last, as the recap is moved away here.
        Recaps().push_back(std::move(recap));
    }

    // All players want the same four estates, in different orders.
    void BuyLand(Recap& recap) {
        // The land sold after one year is played in the next: the recap of year 8 holds the
        // auction for year 9.
        const int auction = recap.Occasion + 1, area = Data().Campaign->GetAreaIndex(auction);
        std::vector<int> free;
        for (const auto& estate : Data().Estates) {
            if (estate.AreaIndex == area && !estate.IsStartingEstate.value_or(false) && !estate.Played()) {
                free.push_back(estate.ID);
            }
        }
        // Too few free estates leave the recap without any land purchases instead of a partial
        // auction.
        if (static_cast<int>(free.size()) < Seats) return;
        for (int seat = 0; seat < Seats; ++seat) {
            auto& one = recap.PlayerRecaps[static_cast<size_t>(seat)];
            for (int choice = 0; choice < Seats; ++choice) {
                // The offer depends on the estate alone. Seat 1 offers 3000, 4000, 5000 and 2000
                // for the estates 1, 2, 3 and 0, in that order of preference. Each player's first
                // choice is thus a different estate, and each can get it.
                one.LandAuctionOffers.push_back({.CampaignPlayerID = one.PlayerID,
                                                 .Offer = 2000 + 1000 * ((seat + choice) % Seats),
                                                 .Priority = choice + 1,
                                                 .EstateIndex = free[static_cast<size_t>((seat + choice) % Seats)]});
            }
            one.BoughtEstateIndex = free[static_cast<size_t>(seat)];
            one.WinningLandAuctionBid = 2000 + 1000 * seat;
            // Uses the estate's ID as its index, so the IDs must match the positions in the list.
            Sell(Data().Estates[static_cast<size_t>(one.BoughtEstateIndex)], seat, auction);
        }
        // First, each player bids for their neighbour's land, and then for their own.
        for (const int shift : {1, 0}) {
            for (int seat = 0; seat < Seats; ++seat) {
                // In the second round, the offers equal the winning bids set above: seat 2 bids
                // 4000 for its own estate.
                recap.LandAuctionCourse.Value.push_back(
                    {.CampaignPlayerID = FirstPlayerID + seat,
                     .Offer = 2000 + 1000 * seat - 500 * shift,
                     .EstateIndex = free[static_cast<size_t>((seat + shift) % Seats)]});
            }
        }
    }

    // The current year. It is set before the constructor's body runs, because the helpers called
    // there read it.
    int occasion;
};

}  // namespace Gallery
