/*
 * Tests the card game, the conditions and repetition of scripted events, and the observer of a
 * tenant's progress on campaigns made by the fixture. The scripts are written as JSON in the tests
 * and parsed by CampaignEventSystem::FromText. Then either a single node goes to Check, or the
 * whole system performs its events. Money, counters and the order of notifications show the
 * outcome.
 */
#include "core/campaign/CampaignEvents.hpp"
#include "core/campaign/HigherLower.hpp"
#include "core/campaign/TenantProgress.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"

using namespace Gushmere;
using namespace Gushmere::Campaign;

TEST_CASE("higher or lower: a completely correct guess wins the prize, one error loses") {
    CampaignData data = Testing::NewCampaign("classic");
    TenantData& human = data.ActivePlayer();
    human.SetMoney(500);
    // The prize is 3000 and the game costs 500, which is all that the player has. Five cards leave
    // four guesses, because the first card is already open.
    HigherLowerLocal game(data, human, 3000, 500, 5, 14, -1);
    std::string heard;
    const Base::Subscription won = game.GameWon.Subscribe([&](auto&, const auto&) { heard += "won "; });
    const Base::Subscription guessed = game.MadeGuess.Subscribe([&](auto&, const auto&) { heard += "guess "; });
    CHECK_FALSE(game.Guess(HigherLowerGuess::Higher));  // refused, because the player hasn't paid for the card game yet
    REQUIRE(game.Start());
    CHECK_FALSE(game.Start());
    CHECK(human.Money() == 0);
    // Looks at the next card, so the tests don't depend on what the shuffle deals. Equal ranks
    // give Lower.
    const auto right = [&game] {
        return game.NextCard()->Rank > game.CurrentCard().Rank ? HigherLowerGuess::Higher : HigherLowerGuess::Lower;
    };
    SUBCASE("won") {
        for (int i = 0; i < 4; ++i) REQUIRE(game.Guess(right()));
        // The last guess reports the win before the guess itself.
        CHECK(heard == "guess guess guess won guess ");
        CHECK(human.Money() == 3000);
    }
    SUBCASE("lost") {
        game.Guess(right() == HigherLowerGuess::Higher ? HigherLowerGuess::Lower : HigherLowerGuess::Higher);
        CHECK(game.Lost());
        CHECK_FALSE(game.Guess(right()));
        CHECK(human.Money() == 0);
    }
    CHECK(data.HigherLowerPlayed);
}

TEST_CASE("conditions of scripted events: all, any, not") {
    CampaignData data = Testing::NewCampaign("classic");
    data.Occasion = 3;
    const auto holds = [&](const std::string& node) {
        auto system = CampaignEventSystem::FromText(R"({"Events": [{"Node": )" + node + "}]}");
        return Check(system.Events[0].Source.Node, data);
    };
    const std::string three = R"("Trigger": {"Name": "occasion_number", "Values": ["3"]})";
    const std::string four = R"("Trigger": {"Name": "occasion_number", "Values": ["4"]})";
    CHECK(holds("{}"));
    CHECK(holds("{" + three + "}"));
    CHECK_FALSE(holds("{" + three + R"(, "Operator": "NOT"})"));
    // Without an operator, the trigger and the child must both hold.
    CHECK_FALSE(holds("{" + three + R"(, "Children": [{)" + four + "}]}"));
    // This text also closes the node, so the callers only open it.
    const std::string both = R"("Children": [{)" + three + "}, {" + four + "}]}";
    CHECK(holds(R"({"Operator": "any", )" + both));
    CHECK_FALSE(holds(R"({"Operator": "all", )" + both));
    CHECK_FALSE(holds(R"({"Operator": "not", )" + both));
    // The trigger for occasion 4 is false, and the operator makes it true. The child for occasion
    // 3 is true and doesn't spoil the result, so it isn't negated in the same way.
    CHECK(holds("{" + four + R"(, "Operator": "not", "Children": [{)" + three + "}]}"));
    // The operator "any" joins the children only. The node's own trigger must hold as well, and
    // occasion 4 fails.
    CHECK_FALSE(holds("{" + four + R"(, "Operator": "any", )" + both));
    CHECK_THROWS(holds(R"({"Trigger": {"Name": "full_moon"}})"));
}

TEST_CASE("scripted events happen once unless they repeat") {
    CampaignData data = Testing::NewCampaign("classic");
    for (const bool repeat : {false, true}) {
        auto system = CampaignEventSystem::FromText(
            R"({"Events": [{"Actions": [{"Name": "give_player_money", "Values": ["500"]}], "Repeat": )" +
            std::string(repeat ? "true" : "false") + "}]}");
        // Starting from 0, two passes give 500 if the event happens once and 1000 if it repeats.
        data.ActivePlayer().SetMoney(0);
        system.CheckAndPerformEvents(data);
        system.CheckAndPerformEvents(data);
        CHECK(data.ActivePlayer().Money() == (repeat ? 1000 : 500));
    }
}

TEST_CASE("an observer only receives new events, also after loading") {
    CampaignData data = Testing::NewCampaign("classic");
    TenantData& tenant = data.Tenants[1];
    tenant.OwnedUpgrades = {"pipe_2", "wagon_2"};
    data.Estates[4].TenantName = tenant.Name;
    data.Estates[4].Occasion = 2;
    data.Estates[4].Profit = 700;
    size_t upgrades = 0;
    size_t levels = 0;
    auto progress = TenantProgress::CreateTenantProgress(tenant);
    // The callbacks are set before each look, because deserializing replaces the observer that
    // held them.
    const auto look = [&] {
        progress.UpgradesBought = [&](const auto& args) { upgrades += args.BoughtUpgrades.size(); };
        progress.LevelProfitGained = [&](const auto& args) { levels += args.PlayedEstates.size(); };
        progress.CheckProgress(tenant, data);
    };
    look();
    CHECK(upgrades == 2);
    CHECK(levels == 1);
    // The new observer must remember what was already reported, or the counters would rise to 4
    // and 2.
    progress = TenantProgress::DeserializeTenantProgress(progress.Serialize());
    look();
    CHECK(upgrades == 2);
    CHECK(levels == 1);
    CHECK(progress.LevelProfits() == std::vector<int32_t>{700});
    // An observer belongs to the tenant it was created for and refuses another.
    CHECK_THROWS(progress.CheckProgress(data.Tenants[2], data));
}
