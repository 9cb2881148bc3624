#include <algorithm>

#include "tests/client/tutorials/Listener.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("Who speaks in which year, in this order") {
    struct Case {
        std::string Campaign;
        int Year;
        bool HasLand;
        std::vector<std::string> Texts;
        TownMoment When = TownMoment::Street;
    };
    const std::vector<Case> cases{
        {"gushmere", 1, false, {"narrative_mayor_afterlevel1"}},
        {"gushmere_expert", 1, false, {"narrative_mayor_afterlevel1_expert"}},
        {"gushmere", 1, true, {"narrative_new_bank"}},
        {"gushmere", 2, false, {"narrative_new_factory"}},
        {"gushmere", 6, false, {"introduce_area1half_mayor_mayorstips"}},
        {"gushmere", 7, true, {"introduce_aim"}},
        {"gushmere", 8, false, {"introduce_area2start_mayor_shares"}},
        {"gushmere", 8, true, {"introduce_area2half_mayor_stocks", "introduce_shares_price"}},
        {"gushmere", 9, false, {"introduce_area2half_mayor_stocks", "introduce_shares_price"}},
        {"gushmere",
         27,
         true,
         {"introduce_area2half_mayor_stocks", "introduce_shares_price", "introduce_land_ends_soon"}},
        {"gushmere",
         28,
         true,
         {"introduce_area2half_mayor_stocks", "introduce_shares_price", "introduce_land_ends_now"}},
        {"vantrel", 2, true, {"introduce_edward_mole_artefact", "narrative_new_underground"}},
        {"vantrel", 3, true, {"introduce_whole_year", "introduce_jack_heatgrowth", "narrative_new_saloon2"}},
        {"vantrel", 4, false, {}},
        {"vantrel", 4, true, {"introduce_edward_mole_lava"}},
        {"vantrel", 6, true, {"introduce_mayorstips_dlc"}},
        {"vantrel", 7, true, {"narrative_new_train_stable"}},
        {"vantrel", 8, false, {}},
        {"vantrel", 8, true, {"introduce_area2half_mayor_stocks", "introduce_shares_price_vantrel"}},
        {"underground", 2, true, {"introduce_company_switch_car"}, TownMoment::NewYear},
        {"underground", 2, true, {"introduce_refinery_upgrade_1", "introduce_whole_year"}},
        {"underground", 4, false, {"narrative_new_balloon", "introduce_deep_mode"}},
        {"underground", 6, false, {"introduce_shares_price", "narrative_new_saloon3"}},
        {"underground", 6, true, {"introduce_shares_price", "narrative_new_saloon3", "introduce_dynamite"}},
    };
    for (const Case& one : cases) {
        CAPTURE(one.Campaign);
        CAPTURE(one.Year);
        CAPTURE(one.HasLand);
        TownGame game(one.Campaign);
        game.Data().Occasion = one.Year;
        game.Player().CurrentEstateID = one.HasLand ? 0 : -1;
        const auto now = TownState::Now();
        const TownState& town = *now;
        const auto& messages = MessagesOf(town.Definition());
        std::vector<std::string> told, texts;
        for (const auto* message : ChooseMessages(messages, one.When, town, told)) {
            texts.push_back(message->Text);
        }
        CHECK(texts == one.Texts);
        // Opening the town again must not repeat any message.
        CHECK(ChooseMessages(messages, one.When, town, told).empty());
    }
}

TEST_CASE("At Drillfest people speak after their arrival, and only mention existing features") {
    struct Case {
        std::string Campaign, Text;
        TownMoment When;
        int Year;
        int WithoutLoans = 0;
    };
    using enum TownMoment;
    const std::vector<Case> cases{
        {"underground_drillfest", "introduce_refinery_upgrade_1", TrainArrived, 1},
        {"underground_drillfest", "introduce_company_switch_car", TrainArrived, 1},
        {"underground_drillfest", "narrative_new_saloon3", Street, 4},
        {"underground_drillfest", "introduce_dynamite", Street, 4},
        {"vantrel_drillfest", "introduce_anthony_area1bonus", Street, 3},
        {"vantrel_drillfest", "narrative_new_train_stable", Street, 3},
        {"vantrel_drillfest", "fest_no_loans", TrainArrived, 1, 3},
        {"vantrel_drillfest", "fest_loans_begin", Street, 4, 3},
    };
    for (const Case& one : cases) {
        CAPTURE(one.Campaign);
        CAPTURE(one.Text);
        TownGame game(one.Campaign);
        auto limited = std::make_shared<Campaign::Campaign>(*game.Data().Campaign);
        limited->YearsWithoutLoans = one.WithoutLoans;
        game.Data().Campaign = limited;
        game.Player().CurrentEstateID = 0;
        for (game.Data().Occasion = 1; game.Data().Occasion < 9; ++game.Data().Occasion) {
            const auto town = TownState::Now();
            for (const TownMoment when : {Street, TrainArrived}) {
                if (when == TrainArrived && game.Data().Occasion > 1) continue;
                std::vector<std::string> told;
                const auto chosen = ChooseMessages(MessagesOf(town->Definition()), when, *town, told);
                const bool speaks = std::ranges::count(chosen, one.Text, &TownMessage::Text) > 0;
                CAPTURE(game.Data().Occasion);
                CHECK(speaks == (when == one.When && game.Data().Occasion == one.Year));
            }
        }
    }
}

TEST_CASE("The mayor doesn't introduce the shares again, however older saves record it") {
    for (const char* record : {"", "introduce_area2half_mayor_stocks", "mayor_stock_auction"}) {
        CAPTURE(record);
        TownGame game("gushmere");
        game.Data().Occasion = 8;
        game.Player().CurrentEstateID = 0;
        const auto town = TownState::Now();
        town->Save.TutorialData.CompletedTutorials = {record};
        std::vector<std::string> told;
        const auto chosen = ChooseMessages(MessagesOf(town->Definition()), TownMoment::Street, *town, told);
        const auto isShares = [](const TownMessage* one) { return one->Text == "introduce_area2half_mayor_stocks"; };
        CHECK(std::ranges::any_of(chosen, isShares) == !*record);
    }
}

TEST_CASE("The banker explains once where a rival's money came from") {
    TownGame game;
    game.Data().Occasion = 3;
    auto& rival = game.Data().Tenants[2];
    game.Player().LastProfit = 8000;
    const auto speaks = [] {
        const auto now = TownState::Now();
        std::vector<std::string> told;
        const auto chosen = ChooseMessages(MessagesOf(now->Definition()), TownMoment::Street, *now, told);
        return std::ranges::count(chosen, "introduce_rich_rival", &TownMessage::Text) > 0;
    };
    rival.LastProfit = 9000;
    CHECK_FALSE(speaks());
    rival.LastProfit = 12000;
    CHECK(speaks());
    game.Player().CurrentEstateID = 0;
    CHECK_FALSE(speaks());  // the player already has land, so advice on bidding is too late
}

TEST_CASE("Every shopkeeper comments on victory and defeat") {
    for (const std::string name : {"gushmere", "vantrel", "underground"}) {
        TownGame game(name);
        const auto now = TownState::Now();
        const TownState& town = *now;
        for (const auto& building : town.Definition().Buildings) {
            const Campaign::TownBuilding& shop = *Campaign::FindTownBuilding(building.Name);
            if (!shop.SellsUpgrades()) continue;
            const auto says = [&](auto&& what) {
                return std::ranges::any_of(MessagesOf(town.Definition()), [&](const TownMessage& message) {
                    return message.Who == shop.Type && what(message);
                });
            };
            CAPTURE(name);
            CAPTURE(building.Name);
            CHECK(says([](const auto& message) { return message.When == TownMoment::Lost; }));
            CHECK(says([](const auto& message) {  // in some towns, the game continues after the player has won
                return message.When == TownMoment::Won || message.Text.ends_with("_winner");
            }));
        }
    }
}
