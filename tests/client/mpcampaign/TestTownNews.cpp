#include "client/mpcampaign/TownNews.hpp"

#include "client/foundation/texts/Localization.hpp"
#include "engine/text/RichText.hpp"
#include "tests/client/OnlineGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// A town with four tenants: the player Ada, two other people, Bo and Ogawa, and an AI. Each owns a few shares of the
// town.
struct NewsGame : OnlineGame {
    explicit NewsGame(int occasion, const std::string& definition = "gushmere_mpmap")
        : OnlineGame(occasion, definition) {
        for (int seat = 0; seat < 4; ++seat) Campaign.Info(seat).Stocks = 10;
        Campaign.Online.LastOccasionData->CurrentStocks = 12;
    }
    void KnockOut(int seat, int occasion, int stocks = 10) {
        Campaign.Info(seat).KnockoutOccasion = Campaign.Status(seat).KnockoutOccasion = occasion;
        Campaign.Info(seat).Stocks = stocks;
    }
    OnlineTown Now() { return {Campaign.Data(), *Campaign.Campaigns.CampaignSave, Campaign.Online}; }
    // Returns up to `most` messages, because a player may leave before the last one.
    std::vector<std::string> Hear(size_t most = 100) {
        Campaign.Online.UpdateOccasionData(Campaign.Data());
        std::vector<std::string> texts;
        for (const TownNews& news : CollectNews(Now())) {
            if (texts.size() < most) RecordAsHeard(Now(), news);
            texts.push_back(news.Text);
        }
        return texts;
    }
    std::string Tenant(int seat) { return Localization::GetString("guy_name_short_" + Campaign.Info(seat).TenantName); }
};

const std::string Ada = Engine::PlainText("Ada"), Bo = Engine::PlainText("Bo"), Ogawa = Engine::PlainText("小川 Ogawa");

std::string Join(const std::vector<std::string>& texts) {
    std::string all;
    for (const std::string& text : texts) all += text + "\n";
    return all;
}

int FindLastYear() {
    const ClientGame rules;
    return CampaignManager::Instance()->FindCampaign("gushmere_mpmap")->GetMaxOccasions();
}

std::string Say(const std::string& key, const Localization::Values& values = {}) {
    return Localization::GetStringWithOptionalValues(key, values);
}

}  // namespace

TEST_CASE("Each message is repeated until it was heard, once per campaign, with the right names") {
    const int last = FindLastYear();
    using Texts = std::vector<std::string>;
    struct Case {
        const char* Name;
        int Occasion;
        std::function<void(NewsGame&)> Change;
        std::function<Texts(NewsGame&)> Expected;
    };
    const std::vector<Case> cases{
        {"nothing", 9, [](auto&) {}, [](auto&) { return Texts{}; }},
        {"a player has left and was replaced", 9,
         [](auto& game) {
             game.Campaign.Info(1).UserID = game.Campaign.Status(1).UserID = -1;
             game.Campaign.Info(1).IsBot = true;
             game.Campaign.Info(1).OldUserID = 8;
             game.Campaign.Info(1).LeaveReason = Multiplayer::LeaveReason::Left;
         },
         [](auto& game) {
             return Texts{Say("mp_player_left", {"name", Bo, "tenant", game.Tenant(1)})};
         }},
        {"a player has left, and only AIs remain", 9,
         [](auto& game) {
             for (const int seat : {1, 3}) {
                 game.Campaign.Info(seat).UserID = game.Campaign.Status(seat).UserID = -1;
                 game.Campaign.Info(seat).IsBot = true;
             }
             game.Campaign.Info(1).OldUserID = 8;
             game.Campaign.Info(1).LeaveReason = Multiplayer::LeaveReason::Left;
         },
         [](auto& game) {
             return Texts{Say("mp_player_left", {"name", Bo, "tenant", game.Tenant(1)}) + "<br><br>" +
                          Say("mp_disabled_leaving_penalty")};
         }},
        {"a rival is bankrupt", 9, [](auto& game) { game.Campaign.Status(2).BankruptOccasions = 99; },
         [](auto& game) {
             return Texts{Say("mp_bankrupt_rival", {"player", game.Tenant(2)})};
         }},
        {"a rival can win with the next shares", 9, [](auto& game) { game.Campaign.Info(3).Stocks = 39; },
         [](auto&) {
             return Texts{Say("mp_matchpoint_1opponent", {"player", Ogawa})};
         }},
        {"the player and a rival can win with the next shares", 9,
         [](auto& game) { game.Campaign.Info(3).Stocks = game.Campaign.Info(0).Stocks = 39; },
         [](auto&) {
             return Texts{Say("mp_matchpoint_you_and_opponent", {"player", Ogawa})};
         }},
        {"only the player can win with the next shares", 9, [](auto& game) { game.Campaign.Info(0).Stocks = 39; },
         [](auto&) { return Texts{Say("mp_matchpoint_you")}; }},
        {"two rivals can win with the next shares", 9,
         [](auto& game) { game.Campaign.Info(1).Stocks = game.Campaign.Info(3).Stocks = 39; },
         [](auto&) {
             return Texts{Say("mp_matchpoint_2opponents", {"player1", Bo, "player2", Ogawa})};
         }},
        {"the player is bankrupt", 9, [](auto& game) { game.Campaign.Status(0).BankruptOccasions = 99; },
         [](auto&) { return Texts{Say("mp_bankrupt_you")}; }},
        {"the player is bankrupt and eliminated, years before the end", 9,
         [](auto& game) {
             game.Campaign.Status(0).BankruptOccasions = 99;
             game.KnockOut(0, 8, 0);
         },
         [](auto&) {
             return Texts{Say("mp_bankrupt_you"), Say("narrative_endgame_loser_continue")};
         }},
        {"the player is bankrupt in the last year, but isn't called the weakest as well", last + 1,
         [last](auto& game) {
             game.Campaign.Status(0).BankruptOccasions = 99;
             game.KnockOut(0, last);
         },
         [](auto&) {
             return Texts{Say("mp_bankrupt_you"), Say("introduce_area5start_mayor_done"),
                          Say("narrative_endgame_loser_continue")};
         }},
        {"the player wins, and a rival was bankrupt", 9,
         [](auto& game) {
             for (const int seat : {0, 1, 2, 3}) game.Campaign.Status(seat).BankruptOccasions = seat < 2 ? 99 : 0;
             for (const int seat : {1, 2, 3}) game.KnockOut(seat, 9);
         },
         [](auto&) {
             return Texts{Say("mp_bankrupt_rival", {"player", Bo})};
         }},
        {"the player and a rival own half each, and the rival has more money", last + 2,
         [last](auto& game) {
             for (const int seat : {0, 1, 2}) game.KnockOut(seat, seat == 0 ? last + 2 : last + 1);
             game.Campaign.Info(0).Stocks = game.Campaign.Info(3).Stocks = 50;
         },
         [](auto&) {
             return Texts{Say("narrative_endgame_winner_rival_tie", {"tenant", Ogawa})};
         }},
        {"a player was absent for too long", 9,
         [](auto& game) {
             game.Campaign.Info(1).OldUserID = 8;
             game.Campaign.Info(1).LeaveReason = Multiplayer::LeaveReason::AfkKicked;
         },
         [](auto& game) {
             return Texts{Say("mp_player_afk_kicked", {"name", Bo, "tenant", game.Tenant(1)})};
         }},
        {"an eliminated rival can't win with the next shares", 9, [](auto& game) { game.KnockOut(3, 5, 45); },
         [](auto&) { return Texts{}; }},
        {"two rivals are eliminated, one of them without shares", last + 1,
         [last](auto& game) {
             game.KnockOut(1, last + 1);
             game.KnockOut(2, last + 1, 0);
         },
         [](auto& game) {
             return Texts{Say("introduce_area5start_mayor_done"),
                          Say("narrative_endgame_0_stocks", {"tenant", game.Tenant(2)}),
                          Say("narrative_endgame_round1_loser_rival", {"tenant", Bo, "share", "12"})};
         }},
        {"two rivals with shares are eliminated", last + 1,
         [last](auto& game) {
             game.KnockOut(1, last + 1);
             game.KnockOut(3, last + 1);
         },
         [](auto&) {
             return Texts{Say("introduce_area5start_mayor_done"),
                          Say("mp_endgame_two_losers", {"one", Bo, "other", Ogawa, "share", "12"})};
         }},
        {"a rival is eliminated, and the player has already bid for the shares", last + 1,
         [last](auto& game) {
             game.KnockOut(3, last + 1);
             game.Campaign.Status(0).LatestStockOccasion = last + 1;
         },
         [](auto&) { return Texts{Say("introduce_area5start_mayor_done")}; }},
        {"only two are left, so one of them certainly wins", last + 2,
         [last](auto& game) {
             game.KnockOut(1, last + 1);
             game.KnockOut(2, last + 2);
             game.Campaign.Info(0).Stocks = game.Campaign.Info(3).Stocks = 39;
         },
         [](auto& game) {
             return Texts{Say("introduce_area5start_mayor_done"),
                          Say("narrative_endgame_round2_loser_rival", {"tenant", game.Tenant(2), "share", "12"})};
         }},
        {"the player is eliminated and watches", last + 2, [last](auto& game) { game.KnockOut(0, last + 2); },
         [](auto&) {
             return Texts{Say("introduce_area5start_mayor_done"),
                          Say("narrative_endgame_round2_loser_human_mp", {"tenant", Ada}),
                          Say("narrative_endgame_loser_continue")};
         }},
    };
    for (const Case& one : cases) {
        CAPTURE(one.Name);
        NewsGame game(one.Occasion);
        one.Change(game);
        CHECK(Join(game.Hear(0)) == Join(one.Expected(game)));
        CHECK(Join(game.Hear()) == Join(one.Expected(game)));
        CHECK(game.Hear().empty());
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("A game is won by the majority of shares, or by the last player") {
    const int last = FindLastYear();
    struct Case {
        int Occasion, Winner, Stocks;
        const char* Text;
    };
    for (const auto& [occasion, winner, stocks, text] :
         {Case{9, 0, 51, "narrative_preendgame_won_player_mp"}, Case{9, 3, 51, "narrative_preendgame_won_rival_mp"},
          Case{9, 0, 6, "narrative_last_one_player_mp"}, Case{last, 3, 50, "narrative_last_one_rival_mp"},
          Case{last + 2, 0, 51, "narrative_endgame_winner_human_mp"},
          Case{last + 2, 3, 40, "narrative_endgame_winner_rival_mp"}}) {
        CAPTURE(text);
        NewsGame game(occasion);
        CHECK_FALSE(game.Campaign.Online.FindWinner());
        for (int seat = 0; seat < 4; ++seat) {
            if (seat != winner) game.KnockOut(seat, occasion);
        }
        game.Campaign.Info(winner).Stocks = stocks;
        CHECK(game.Campaign.Online.FindWinner() == &game.Campaign.Info(winner));
        CHECK(MakeEndNews(game.Now()).Text ==
              Say(text, {"tenant", winner == 0 ? Ada : Ogawa, "share", std::to_string(stocks)}));
        CHECK(CollectNews(game.Now()).empty());  // the losers only hear who has won
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("A year is announced when all remaining players have finished it") {
    struct Seat {
        int Level, Land, Stocks, Knockout;
    };
    const std::pair<std::vector<Seat>, int> cases[]{{{{3, 4, 4, 0}, {3, 4, 4, 0}}, 3},
                                                    {{{3, 4, 4, 0}, {3, 4, 3, 0}}, 2},
                                                    {{{3, 4, 4, 0}, {4, 5, 5, 0}}, 3},
                                                    {{{3, 4, 4, 0}, {1, 2, 2, 2}}, 3}};
    for (const auto& [seats, told] : cases) {
        std::vector<MultiplayerCampaign::PlayerStatus> players;
        for (const Seat& seat : seats) {
            auto& player = players.emplace_back();
            player.LatestLevelPlayedOccasion = seat.Level;
            player.LatestLandOccasion = seat.Land;
            player.LatestStockOccasion = seat.Stocks;
            player.KnockoutOccasion = seat.Knockout;
        }
        CHECK(MultiplayerCampaign::MaxRecapOccasion(players) == told);
    }
    NewsGame game(5);
    CHECK(game.Campaign.Online.DisplayOccasion() == 5);
    for (const int seat : {0, 1}) game.KnockOut(seat, 5);
    for (const auto& [second, shown] : {std::pair{7, 8}, std::pair{6, 7}}) {
        game.Campaign.Status(2).PlayerOccasion = 7;
        game.Campaign.Status(3).PlayerOccasion = second;
        CHECK(game.Campaign.Online.DisplayOccasion() == shown);
    }
}

TEST_CASE("Drilled land isn't sold again and keeps its owner") {
    NewsGame game(9);
    const auto& data = game.Campaign.Data();
    const int ogawa = game.Campaign.Info(3).PlayerID;
    std::vector<int> free;
    for (const auto& land : data.Estates) {
        if (!land.Played()) free.push_back(land.ID);
    }
    const int dug = free.at(0), next = free.at(1);
    game.Campaign.Online.LastOccasionData->AuctionedEstates = {
        {.CampaignPlayerID = ogawa, .EstateIndex = dug, .Occasion = 8, .OilSupply = 21000, .Played = true},
        {.CampaignPlayerID = ogawa, .EstateIndex = next, .Occasion = 9, .OilSupply = 18000, .Played = false}};
    game.Campaign.Online.UpdateOccasionData(game.Campaign.Data());
    CHECK(data.Estates[static_cast<size_t>(dug)].Played());
    CHECK(data.Estates[static_cast<size_t>(dug)].TenantName == game.Campaign.Info(3).TenantName);
    CHECK_FALSE(data.Estates[static_cast<size_t>(next)].Played());
    CHECK(data.Tenants[3].CurrentEstateID == next);
    CHECK(data.Tenants[3].LastEstateID == next);
}

TEST_CASE("Both answers must describe the same year and seats before anything is announced") {
    using Game = Gallery::OnlineCampaign;
    const std::vector<std::function<void(Game&)>> changes{[](Game& game) { ++game.Status(0).PlayerOccasion; },
                                                          [](Game& game) { game.Status(1).KnockoutOccasion = 8; },
                                                          [](Game& game) { game.Status(1).UserID = -1; }};
    for (const auto& change : changes) {
        OnlineGame game(9);
        CHECK(AreAnswersOfSameYear(game.Campaign.Online));
        change(game.Campaign);
        CHECK_FALSE(AreAnswersOfSameYear(game.Campaign.Online));
    }
}

TEST_CASE("New land is announced in its first year, followed by an arrow to it") {
    using Keys = std::vector<const char*>;
    const std::pair<const char*, Keys> campaigns[]{
        {"gushmere_mpmap",
         {"introduce_area2start_mayor_area2_mp", "introduce_area3start_mayor_area3_mp",
          "introduce_area4start_mayor_area4"}},
        {"vantrel_online", {"mp_new_land_snow", "mp_new_land_volcano"}},
    };
    for (const auto& [name, keys] : campaigns) {
        CAPTURE(name);
        const int last = [&] {
            const ClientGame rules;
            return CampaignManager::Instance()->FindCampaign(name)->GetMaxOccasions();
        }();
        std::vector<std::string> told, expected;
        for (int year = 2; year <= last; ++year) {
            NewsGame game(year, name);
            game.Hear();
            game.Campaign.Campaigns.CampaignSave->TutorialData.CompletedTutorials.clear();
            for (const TownNews& news : CollectNews(game.Now())) {
                CHECK(news.Then == Due::Land);
                told.push_back(news.Text);
            }
            CHECK(game.GetLines() == "");
        }
        const ClientGame texts;
        for (const char* key : keys) expected.push_back(Say(key));
        CHECK(Join(told) == Join(expected));
    }
}
