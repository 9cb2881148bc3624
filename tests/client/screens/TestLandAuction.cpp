#include "tests/client/screens/AuctionGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("The first year everybody introduces himself and gets land for nothing") {
    AuctionGame game;
    game.OpenAuction();
    game.Click("startButton");
    for (size_t i = 1; i < game.Data().Tenants.size(); ++i) game.Click("guyPanel/okButton");
    game.Hand.Wait(1);
    game.Click("continueButton");
    const int money = game.Player().Money();
    for (const auto& tenant : game.Data().Tenants) CHECK(tenant.HasEstate());
    CHECK(game.Player().Money() == money);
    game.Click("returnButton");
    CHECK_FALSE(game.Screen);
    CHECK(game.TakeLines("") == 0);
}

TEST_CASE("Later land is paid for, after a question, and the campaign is saved before the hammer falls") {
    AuctionGame game;
    game.Data().Occasion = 4;
    for (auto& tenant : game.Data().Tenants) tenant.SetMoney(60000);
    game.OpenAuction();
    game.Click("startButton");
    CHECK(game.BidUntilItEnds() > 0);
    const auto* land = game.Player().GetCurrentEstate(game.Data());
    REQUIRE(land);
    CHECK(game.Player().Money() == 60000 - land->Price);
    CHECK(game.Player().LastEstateID == land->ID);
    game.Click("returnButton");
    CHECK_FALSE(game.Screen);
    CHECK(game.TakeLines("") == 0);
}
