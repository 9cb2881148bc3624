#include "core/campaign/HigherLower.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"

using namespace Gushmere;
using namespace Gushmere::Campaign;

TEST_CASE("higher or lower: all guesses right win the prize, one wrong loses") {
    CampaignData data = Testing::NewCampaign("classic");
    TenantData& human = data.ActivePlayer();
    human.SetMoney(500);
    HigherLowerLocal game(data, human, 3000, 500, 5, 14, -1);
    std::string heard;
    const Base::Subscription won = game.GameWon.Subscribe([&](auto&, const auto&) { heard += "won "; });
    const Base::Subscription guessed = game.MadeGuess.Subscribe([&](auto&, const auto&) { heard += "guess "; });
    CHECK_FALSE(game.Guess(HigherLowerGuess::Higher));  // not paid yet
    REQUIRE(game.Start());
    CHECK_FALSE(game.Start());
    CHECK(human.Money() == 0);
    const auto right = [&game] {
        return game.NextCard()->Rank > game.CurrentCard().Rank ? HigherLowerGuess::Higher : HigherLowerGuess::Lower;
    };
    SUBCASE("won") {
        for (int i = 0; i < 4; ++i) REQUIRE(game.Guess(right()));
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
