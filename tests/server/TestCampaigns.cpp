#include <algorithm>
#include <cmath>
#include <map>

#include "core/campaign/CampaignData.hpp"
#include "core/multiplayer/AnswerLimits.hpp"
#include "core/multiplayer/CheatEndpoints.hpp"
#include "server/games/CampaignAnswers.hpp"
#include "tests/Test.hpp"
#include "tests/core/multiplayer/Game.hpp"
#include "tests/server/CampaignPlayer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;
using namespace std::chrono_literals;

TEST_CASE("four players find each other and finish a campaign") {
    TestServer server;
    std::vector<CampaignPlayer> players;
    for (const char* name : {"Ada", "Bob", "Cyd", "Dot"}) {
        const Player player = server.Join(name);
        const auto room = player.Ask(Endpoints::FindRoom);
        CHECK(player.Ask(Endpoints::FindRoom).GameID == room.GameID);
        players.emplace_back(player, room.GameID);
        // Half of the players have an unreliable connection, so they send every request twice.
        players.back().Player.TimesSent = static_cast<int>(players.size() % 2) + 1;
        CHECK(players.back().Game == players.front().Game);
    }
    CampaignPlayer& ada = players[0];
    const int game = std::stoi(ada.Game[0].second);
    CHECK(ada.Player.Refusal(Endpoints::GetOccasionRecap, ada.With("occasion", 1)) == "404");

    bool moves = true;
    for (int round = 0; moves; ++round) {
        REQUIRE(round < 200);
        moves = false;
        for (CampaignPlayer& player : players) moves = player.Act() || moves;
        CheckBooks(ReadCampaign(server, game));
    }
    const auto listed = ada.Player.Ask(Endpoints::GetActiveCampaigns).at(0);
    CHECK(listed.GameFinished);
    const auto stats = ada.Player.Ask(Endpoints::GetEndgameStats, ada.Game).playerStats;
    REQUIRE(stats.size() == 4);
    const int winner = stats[0].UserID;
    for (const CampaignPlayer& player : players) {
        const bool hasLost = player.Player.Ask(Endpoints::GetActiveCampaigns).at(0).Lost;
        CHECK(hasLost == (player.Player.ID != winner));
        CHECK(player.Player.Ask(Endpoints::GetUserStats, {{"id", std::to_string(player.Player.ID)}}).Stats.size() == 2);
    }
    // Players who were knocked out must keep their result, even if they didn't play their last year's land.
    const auto ended = ReadCampaign(server, game);
    int out = 0;
    for (int year = 1; ada.Player.Refusal(Endpoints::GetOccasionRecap, ada.With("occasion", year)) == "200"; ++year) {
        for (const auto& own : ada.Player.Ask(Endpoints::GetOccasionRecap, ada.With("occasion", year)).PlayerRecaps) {
            const auto& player = *ended.FindPlayer(own.PlayerID);
            if (player.KnockoutOccasion != year + 1) continue;
            ++out;
            CHECK(own.NewBalance == player.Money);
        }
    }
    CHECK(out > 0);
    // The recap shows every player the results and bids of all others.
    const auto recap = ada.Player.Ask(Endpoints::GetOccasionRecap, ada.With("occasion", 1));
    REQUIRE(recap.PlayerRecaps.size() == 4);
    for (const auto& player : recap.PlayerRecaps) {
        CHECK(player.BoughtEstateIndex >= 0);
        CHECK(player.LandAuctionOffers.size() == 4);
        CHECK(player.LandAuctionBalance == player.OldBalance + player.Profit);
        auto level = ada.With("occasion", 1);
        level.emplace_back("playerid", std::to_string(player.PlayerID));
        CHECK(ada.Player.Ask(Endpoints::GetEstateReplay, level).Profit == player.Profit);
    }
}

TEST_CASE("clients accept the report of a year whose land the richest players fought for") {
    constexpr int Bid = 600'000;
    Multiplayer::MpCampaign game = NewGame(4);
    for (Multiplayer::MpPlayer& player : game.CampaignPlayers) {
        player.Occasion = 2;
        player.StartOfOccasionMoney[2] = player.Money = Bid;
    }
    for (int player = 11; player <= 14; ++player)
        REQUIRE(game.MakeLandAuctionOffer(player, BidsForLand(game, player, Bid)));
    const std::string text = ToJson(Server::DescribeRecap(game, *game.FindPlayer(11), 1, {}));
    const auto recap = Multiplayer::ReadAnswer<Models::OccasionRecap>(text);
    // The last bid for each land is still the one that wins it.
    std::map<int32_t, int32_t> shown, made;
    for (const auto& bid : recap.LandAuctionCourse.Value) shown[bid.EstateIndex] = bid.CampaignPlayerID;
    for (const auto& bid : game.GetLandAuctionHistory(2)) made[bid.EstateIndex] = bid.PlayerID;
    CHECK(shown.size() == 4);
    CHECK(shown == made);
}

TEST_CASE("repeated requests take effect once; impossible ones are refused") {
    TestServer server([](Server::Settings& settings) { settings.Alone = true; });
    CampaignPlayer ada(server.Join("Ada"));
    const Player bo = server.Join("Bob");
    const auto& player = ada.Player;
    const auto game = std::stoi(ada.Game[0].second);
    const auto money = [&] { return player.Ask(Endpoints::GetOccasionData, ada.Game).PlayerMoney; };

    CHECK(player.Refusal(Endpoints::OfferOnEstates, ada.Game, {ada.ChooseLand()}) == "400 campaign_auction_closed");
    player.Ask(Endpoints::BuyUpgrade, ada.Game, {"wagon_2"});
    const int paid = money();
    player.Ask(Endpoints::BuyUpgrade, ada.Game, {"wagon_2"});
    CHECK(money() == paid);
    CHECK(player.Refusal(Endpoints::BuyUpgrade, ada.Game, {"moon"}) == "400 campaign_not_for_sale");
    player.Ask(Endpoints::LoanMoney, ada.With("units", 2));
    CHECK(player.Refusal(Endpoints::LoanMoney, ada.With("units", 1000)) == "400 campaign_no_more_loans");
    player.Ask(Endpoints::PaybackLoan, ada.With("units", 2));
    CHECK(money() == paid);

    auto gift = ada.Game;
    gift.emplace_back("who", "player");
    // Only developers may cheat, and only on the game's internal server.
    CHECK(player.Refusal(Endpoints::CheatMoney, gift) == "404");
    const auto level = ada.PlayLevel().value();
    auto damaged = level;
    damaged.ReplayCommandsBase64 = "none";
    CHECK(player.Refusal(Endpoints::SubmitReplay, ada.Game, damaged) == "400 campaign_submitgame_no_estate");
    const auto firstYear = ada.With("occasion", 1);
    player.Ask(Endpoints::SubmitReplay, firstYear, level);
    const int earned = money();
    CHECK(earned == paid + level.Profit);
    player.Ask(Endpoints::SubmitReplay, firstYear, level);
    CHECK(money() == earned);
    REQUIRE(server.Journal.size() == 1);  // the host's journal contains the result only once
    CHECK(server.Journal[0].ends_with(" Ada has played year 1 and earned ¥" + std::to_string(level.Profit) + "."));

    const auto land = ada.ChooseLand();
    auto offLadder = land;
    offLadder[0].MaxBid = 2001;
    CHECK(player.Refusal(Endpoints::OfferOnEstates, ada.Game, {offLadder}) == "400 campaign_bad_bid");
    // Bids for an auction that is over are refused.
    CHECK(player.Refusal(Endpoints::OfferOnEstates, firstYear, {land}) == "400 campaign_auction_closed");
    player.Ask(Endpoints::OfferOnEstates, ada.Game, {land});
    const int afterAuction = money();  // the AIs have already bid
    player.Ask(Endpoints::OfferOnEstates, ada.Game, {land});
    CHECK(money() == afterAuction);
    CHECK(player.Ask(Endpoints::GetOccasionRecap, ada.With("occasion", 1)).PlayerRecaps.size() == 4);

    CHECK(bo.Refusal(Endpoints::GetOccasionData, ada.Game) == "404");
    CHECK(bo.Refusal(Endpoints::BuyUpgrade, ada.Game, {"mole"}) == "404");
    CHECK(bo.Refusal(Endpoints::LeaveGame, ada.Game) == "404");
    CheckBooks(ReadCampaign(server, game));
    player.Ask(Endpoints::LeaveGame, ada.Game);
    CHECK(player.Ask(Endpoints::GetActiveCampaigns).empty());
}

TEST_CASE("two years with the same commands count as two, also for clients that don't name the year") {
    TestServer server([](Server::Settings& settings) { settings.Alone = true; });
    CampaignPlayer ada(server.Join("Ada"));
    for (int year = 1; year <= 4; ++year) {
        CAPTURE(year);
        const auto level = ada.PlayLevel("idle").value();
        CHECK(level.Profit <= 0);  // a land without any action earns nothing
        for (int sent = 0; sent < (year % 2 ? 2 : 1); ++sent) {
            ada.Player.Ask(Endpoints::SubmitReplay, year % 2 ? ada.With("occasion", year) : ada.Game, level);
        }
        CHECK(ada.Player.Ask(Endpoints::GetOccasionData, ada.Game).PlayerOccasion == year + 1);
        CHECK(ada.Player.Refusal(Endpoints::SubmitReplay, ada.With("occasion", year + 1), level) ==
              "400 campaign_submitgame_no_estate");
        while (!ada.PlayLevel("idle")) REQUIRE(ada.Act());
    }
}

TEST_CASE("a deal is paid for, applies in its year, and appears in the recap") {
    TestServer server([](Server::Settings& settings) { settings.Alone = true; });
    CampaignPlayer ada(server.Join("Ada"));
    const auto look = [&] { return ada.Player.Ask(Endpoints::GetOccasionData, ada.Game); };
    auto year = look();
    for (; year.SaloonOffers.empty(); year = look()) REQUIRE(ada.Act());
    const int deal = year.SaloonOffers[0].ID;
    ada.Player.Ask(Endpoints::LoanMoney, ada.With("units", 1));
    // A repeated request succeeds without a further effect, because honest players may press on two devices.
    for (int press = 0; press < 3; ++press) ada.Player.Ask(Endpoints::TakeSaloonOffer, ada.With("offer", deal));
    CheckBooks(ReadCampaign(server, std::stoi(ada.Game[0].second)));
    const auto told = ada.With("occasion", year.PlayerOccasion);
    while (ada.Player.Refusal(Endpoints::GetOccasionRecap, told) != "200") {
        REQUIRE(ada.Act());  // fails if the server hasn't applied the deal to the level's rules
    }
    const auto recap = ada.Player.Ask(Endpoints::GetOccasionRecap, told);
    const auto own = std::ranges::find(recap.PlayerRecaps, ada.Player.ID, &Models::PlayerRecap::UserID);
    CHECK(own->TakenSaloonOffers == std::vector<int32_t>{deal});
}

TEST_CASE("a recap contains the sealed bids and the last bid for each land") {
    TestServer server([](Server::Settings& settings) { settings.Alone = true; });
    CampaignPlayer ada(server.Join("Ada"));
    for (int year = 1; year <= 3; ++year) {
        do REQUIRE(ada.Act());
        while (ada.Player.Refusal(Endpoints::GetOccasionRecap, ada.With("occasion", year)) != "200");
        const auto recap = ada.Player.Ask(Endpoints::GetOccasionRecap, ada.With("occasion", year));
        std::map<int, std::pair<int, int>> last;  // by land: the highest bidder and the price
        for (const auto& bid : recap.LandAuctionCourse.Value) {
            CHECK(bid.Offer > last[bid.EstateIndex].second);
            last[bid.EstateIndex] = {bid.CampaignPlayerID, bid.Offer};
        }
        CHECK(last.size() == recap.PlayerRecaps.size());
        for (const auto& one : recap.PlayerRecaps) {
            CHECK(last[one.BoughtEstateIndex] == std::pair(one.PlayerID, one.WinningLandAuctionBid));
        }
    }
}

TEST_CASE("a player who leaves a public game in its first year doesn't get its land again") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    const int game = ada.Ask(Endpoints::FindRoom).GameID;
    CHECK(bob.Ask(Endpoints::FindRoom).GameID == game);
    const Multiplayer::Parameters where{{"game", std::to_string(game)}};
    for (int sent = 0; sent < 2; ++sent) CHECK(bob.Refusal(Endpoints::LeaveGame, where) == "200");
    CHECK(bob.Ask(Endpoints::FindRoom).GameID != game);
    CHECK(server.Join("Cyd").Ask(Endpoints::FindRoom).GameID == game);
}

TEST_CASE("a player who searches again is sent to the same game in its first year") {
    for (const bool isAlone : {false, true}) {
        CAPTURE(isAlone);
        TestServer server([isAlone](Server::Settings& settings) { settings.Alone = isAlone; });
        CampaignPlayer ada(server.Join("Ada"));
        const auto find = [&] { return std::to_string(ada.Player.Ask(Endpoints::FindRoom).GameID); };
        const std::string first = ada.Game[0].second;
        server.Pass(5min);
        CHECK(find() == first);
        server.Pass(5min);
        server.RunBackgroundTasks();  // makes AIs take the free seats
        if (isAlone) {
            CHECK(find() == first);
            while (ada.Player.Ask(Endpoints::GetOccasionData, ada.Game).PlayerOccasion < 3) REQUIRE(ada.Act());
        }
        CHECK(find() != first);
    }
}

TEST_CASE("AIs fill the seats after some time, also if the other players are inactive") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    const Multiplayer::Parameters game{{"game", std::to_string(ada.Ask(Endpoints::FindRoom).GameID)}};
    const auto countMachines = [&] {
        server.RunBackgroundTasks();
        return std::ranges::count(ada.Ask(Endpoints::GetCampaignStatus, game).PlayerStatuses, true,
                                  &Models::PlayerStatus::IsBot);
    };
    // The minutes until AIs take the free seats, as the game's town and the list of games tell them.
    const auto countMinutes = [&] {
        const int64_t filled = ada.Ask(Endpoints::GetCampaignStatus, game).SeatsFilled;
        CHECK(ada.Ask(Endpoints::GetActiveCampaigns).at(0).SeatsFilled == filled);
        constexpr double Minute = 60.0 * DateTime::TicksPerSecond;
        const auto left = static_cast<double>(filled - server.Game->Options.Clock().Ticks);
        return filled == 0 ? 0 : std::lround(left / Minute);
    };
    server.Pass(9min);
    CHECK(countMinutes() == 1);
    bob.Ask(Endpoints::FindRoom);
    CHECK(countMinutes() == 10);
    server.Pass(9min);
    CHECK(countMachines() == 0);
    server.Pass(2min);
    CHECK(countMachines() == 2);
    CHECK(countMinutes() == 0);
}

TEST_CASE("a player's new name and cosmetics reach the others in a campaign together") {
    TestServer server;
    const Player ada = server.Join("Ada"), bob = server.Join("Bob");
    const Multiplayer::Parameters game{{"game", std::to_string(ada.Ask(Endpoints::FindRoom).GameID)}};
    bob.Ask(Endpoints::FindRoom);
    bob.Ask(Endpoints::SetEquippedCosmetics, {}, {{3, 14}});
    bob.Ask(Endpoints::PostUsernameChange, {}, {"Bea"});
    const auto looks = ada.Ask(Endpoints::GetCampaignStatus, game).UserLooks.Value;
    CHECK(looks.size() == 2);
    CHECK(std::ranges::count(looks, Models::CampaignStatus::UserLook{bob.ID, "Bea", {3, 14}}) == 1);
}

TEST_CASE("the owner of a majority has won, and in the deciding year the others could still act") {
    TestServer server([](Server::Settings& settings) { settings.Alone = true; });
    CampaignPlayer ada(server.Join("Ada"));
    const int game = std::stoi(ada.Game[0].second);
    auto campaign = ReadCampaign(server, game);
    campaign.CampaignPlayers[0].Stocks = 51;
    auto db = server.OpenStore();
    db.Update(Server::GameRecord{game, campaign.ToStoredText()});
    ada.Player.Ask(Endpoints::LoanMoney, ada.With("units", 1));  // any request makes the server update the game
    const auto status = ada.Player.Ask(Endpoints::GetCampaignStatus, ada.Game).PlayerStatuses;
    CHECK(ada.Player.Ask(Endpoints::GetActiveCampaigns).at(0).GameFinished);
    for (const auto& one : status) CHECK(one.KnockoutOccasion == (one.UserID == ada.Player.ID ? 0 : 2));
}

TEST_CASE("an eliminated player who leaves isn't replaced, and the campaign counts for them when it ends") {
    TestServer server;
    const Player bo = server.Join("Bob");
    CampaignPlayer ada(server.Join("Ada"));
    bo.Ask(Endpoints::FindRoom);
    const int game = std::stoi(ada.Game[0].second);
    const auto change = [&](size_t seat, auto apply) {
        auto campaign = ReadCampaign(server, game);
        campaign.CampaignOccasion = 2;  // in the first year, a lost seat would become free for new players
        apply(campaign.CampaignPlayers[seat]);
        auto db = server.OpenStore();
        db.Update(Server::GameRecord{game, campaign.ToStoredText()});
    };
    const auto countStats = [&] {
        return bo.Ask(Endpoints::GetUserStats, {{"id", std::to_string(bo.ID)}}).Stats.size();
    };
    change(1, [](Multiplayer::MpPlayer& player) { player.KnockoutOccasion = 2; });
    bo.Ask(Endpoints::LeaveGame, ada.Game);
    CHECK(bo.Ask(Endpoints::GetActiveCampaigns).empty());
    CHECK(countStats() == 0);
    const auto seat = ada.Player.Ask(Endpoints::GetCampaignStatus, ada.Game).PlayerStatuses.at(1);
    CHECK(seat.UserID == bo.ID);
    CHECK_FALSE(seat.IsBot);
    change(0, [](Multiplayer::MpPlayer& player) { player.Stocks = 51; });
    ada.Player.Ask(Endpoints::LoanMoney, ada.With("units", 1));  // any request makes the server update the game
    CHECK(ada.Player.Ask(Endpoints::GetActiveCampaigns).at(0).GameFinished);
    CHECK(countStats() == 2);
}

TEST_CASE("absent players are skipped and finally replaced by AIs; free seats don't delay the game") {
    TestServer server;
    const Player bo = server.Join("Bob");
    CampaignPlayer ada(server.Join("Ada"));
    bo.Ask(Endpoints::FindRoom);
    const auto seats = [&](auto fits) {
        return std::ranges::count_if(ada.Player.Ask(Endpoints::GetCampaignStatus, ada.Game).PlayerStatuses, fits);
    };
    const auto isBot = [](const Models::PlayerStatus& player) { return player.IsBot; };
    while (ada.Act()) continue;
    CampaignPlayer bobs(bo, std::stoi(ada.Game[0].second));
    while (bobs.Act()) continue;
    server.RunBackgroundTasks();
    CHECK(seats(isBot) == 0);
    server.Pass(10min);
    server.RunBackgroundTasks();
    CHECK(seats(isBot) == 2);
    const auto isBob = [&](const Models::PlayerStatus& player) { return player.UserID == bo.ID; };
    for (int turn = 0; turn < 4; ++turn) {
        CHECK(seats(isBob) == 1);
        while (ada.Act()) continue;
        const DateTime end{ada.Player.Ask(Endpoints::GetActiveCampaigns).at(0).TurnEnd};
        server.Pass(std::chrono::seconds(end.UnixSeconds() - server.Game->Options.Clock().UnixSeconds()));
        ada.Player = server.Join("Ada");  // logs in again, because the token has expired
        server.RunBackgroundTasks();
    }
    CHECK(seats(isBob) == 0);
    const Player back = server.Join("Bob");
    CHECK(back.Ask(Endpoints::GetActiveCampaigns).empty());
    const auto isTold = [&](const Player& player, const char* hasSeen) {
        return player.Ask(Endpoints::GetAFKNotice, {{"id", std::to_string(bo.ID)}, {"seen", hasSeen}}).HasAFKNotice;
    };
    CHECK_FALSE(isTold(ada.Player, "1"));
    for (const char* hasSeen : {"0", "0", "1"}) CHECK(isTold(back, hasSeen));
    CHECK_FALSE(isTold(back, "0"));
    CheckBooks(ReadCampaign(server, std::stoi(ada.Game[0].second)));
}

TEST_CASE("a player who joins a waiting game gets a quarter of its first year's time") {
    TestServer server([](Server::Settings& settings) { settings.MinutesUntilMachines = 10'000; });
    const int game = server.Join("Ada").Ask(Endpoints::FindRoom).GameID;
    server.Pass(35h);
    CHECK(server.Join("Bob").Ask(Endpoints::FindRoom).GameID == game);
    server.Pass(2h);
    CHECK(server.Join("Cyd").Ask(Endpoints::FindRoom).GameID != game);
}

TEST_CASE("other players' bids and levels are secret until the year is complete") {
    TestServer server([](Server::Settings& settings) { settings.MinutesUntilMachines = 0; });
    CampaignPlayer ada(server.Join("Ada")), bob(server.Join("Bob"));
    server.RunBackgroundTasks();
    while (ada.Act()) continue;
    const auto players = bob.Player.Ask(Endpoints::GetOccasionData, bob.Game).PlayerInfo;
    const int adasSeat = std::ranges::find(players, ada.Player.ID, &Models::PlayerInfo::UserID)->PlayerID;
    const auto countBids = [&] {
        const auto offers = bob.Player.Ask(Endpoints::GetLandAuctionOffer, bob.With("occasion", 2)).Offers;
        return std::ranges::count(offers, adasSeat, &Multiplayer::MpEstateBid::PlayerID);
    };
    auto level = bob.With("occasion", 1);
    level.emplace_back("playerid", std::to_string(adasSeat));
    CHECK(countBids() == 0);
    CHECK(bob.Player.Refusal(Endpoints::GetEstateReplay, level) == "404");
    while (bob.Act()) continue;
    CHECK(countBids() > 0);
    CHECK(bob.Player.Refusal(Endpoints::GetEstateReplay, level) == "200");
}

TEST_CASE("a year counts as missed if its land or auctions were missed") {
    TestServer server([](Server::Settings& settings) { settings.MinutesUntilMachines = 0; });
    CampaignPlayer ada(server.Join("Ada"));
    CampaignPlayer bob(server.Join("Bob"));
    server.RunBackgroundTasks();
    const auto pass = [&] {
        while (ada.Act()) continue;
        server.Pass(48h);
        server.RunBackgroundTasks();
        const auto players = ada.Player.Ask(Endpoints::GetOccasionData, ada.Game).PlayerInfo;
        return std::ranges::find(players, bob.Player.ID, &Models::PlayerInfo::UserID)->AfkOccasions;
    };
    bob.Player.Ask(Endpoints::SubmitReplay, bob.With("occasion", 1), bob.PlayLevel().value());
    CHECK(pass() == std::vector{1});  // Bob missed the auctions after the first year's level
    CHECK(pass() == std::vector{1, 2});
    while (bob.Act()) continue;  // Bob plays the third year with its auctions, but not the fourth
    CHECK(pass() == std::vector{1, 2, 4});
}

TEST_CASE("in private games without AIs, the time limit starts anew for each year and its auctions") {
    TestServer server;
    const Player bo = server.Join("Bob");
    CampaignPlayer ada(server.Join("Ada"));
    const auto settings = ada.Player.Ask(Endpoints::GetCampaignGameSettings, ada.Game);
    CHECK_FALSE(settings.WithoutAI.Value);
    CHECK(settings.StartingMoney == ada.Player.Ask(Endpoints::GetOccasionData, ada.Game).PlayerMoney);
    Models::MakePrivateRoom room;
    room.UserIDs = {bo.ID};
    room.TurnTimerMinutes = 1;  // a year lasts at least an hour
    room.EnableAI = false;
    ada.Player.Ask(Endpoints::MakePrivateRoom, {}, room);
    bo.Ask(Endpoints::AcceptInvite, {{"lobby", std::to_string(bo.Ask(Endpoints::GetRoomInvites).Lobbies.at(0).ID)}});
    const int game = bo.Ask(Endpoints::GetActiveCampaigns).at(0).ID;
    CampaignPlayer friends[]{{ada.Player, game}, {bo, game}};
    CHECK(bo.Ask(Endpoints::GetCampaignGameSettings, friends[0].Game).WithoutAI.Value);
    for (const char* stage : {"first land", "auction", "second land"}) {
        CAPTURE(stage);
        const auto minutesLeft = [&] {
            const DateTime end{bo.Ask(Endpoints::GetActiveCampaigns).at(0).TurnEnd};
            return (end.UnixSeconds() - server.Game->Options.Clock().UnixSeconds()) / 60;
        };
        CHECK(minutesLeft() == 60);
        server.Pass(50min);
        CHECK(friends[0].Act());
        CHECK(minutesLeft() == 10);
        CHECK(friends[1].Act());
    }
}
