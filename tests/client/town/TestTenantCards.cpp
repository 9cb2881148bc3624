#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/Jill.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere::Client;

namespace {

struct CardsGame : TownGame {
    CardsGame() {
        Data().Occasion = 7;
        for (auto& tenant : Data().Tenants) tenant.SetMoney(20000);
        OpenTown();
    }
    // Buys an upgrade for a rival, as the game does after an auction.
    int Buy(int tenant, const std::string& name) {
        auto& buyer = Data().Tenants.at(static_cast<size_t>(tenant));
        const auto& upgrades = Data().Campaign->Upgrades;
        const auto& upgrade = *std::ranges::find(upgrades, name, &Gushmere::Campaign::CampaignUpgrade::Name);
        REQUIRE(Data().TenantBuyUpgrade(buyer, upgrade));
        Data().RivalBoughtUpgrades.Raise(Data(), {buyer, {&upgrade}, Data().Occasion});
        return upgrade.Price;
    }
    MainStreetTenant& Card(int tenant) { return Street().cards->GetCard(tenant); }
    std::string Money(int tenant) { return Card(tenant).money->Text; }
};

}  // namespace

TEST_CASE("Rivals' purchases are shown card by card, and paid for when they are shown") {
    CardsGame game;
    game.Buy(1, "mole");
    game.Buy(2, "mole");
    game.Street().EnterTown();
    // The scroll only opens when the player hasn't pressed anything for a moment.
    for (int i = 0; i < 4; ++i) {
        game.Hand.Wait(1);
        CHECK_FALSE(game.Card(1).scroll->IsOpen());
        game.Hand.Click("cards/0/card");
    }
    game.Hand.Wait(1.8f);
    CHECK(game.Card(1).scroll->IsOpen());
    CHECK_FALSE(game.Card(2).scroll->IsOpen());
    CHECK(game.Money(1) == "¥20'000");
    game.Hand.Wait(1.9f);
    CHECK(game.Money(1) != "¥20'000");
    CHECK(game.Money(2) == "¥20'000");
    // The card with the rival's purchase closes as soon as the player does something else.
    CHECK(game.Street().BuildingClicked(BuildingType::BANK));
    game.Hand.Step(2);
    CHECK_FALSE(game.Card(1).scroll->IsOpen());
    game.Street().BuildingClicked(BuildingType::NONE);
    game.Hand.Wait(4);
    CHECK(game.Card(2).scroll->Shows("mole"));
    // A click reaches the wagon behind the scroll, and closes the scroll.
    game.Buy(3, "mole");
    game.Street().EnterTown();
    for (int i = 0; i < 300 && !game.Card(3).scroll->IsOpen(); ++i) game.Hand.Step();
    game.Hand.Wait(1);
    game.Hand.Click("street/playwagon");
    game.Hand.Step(2);
    CHECK(game.Street().GetJill()->IsPanelOpen());
    CHECK_FALSE(game.Card(3).scroll->IsOpen());
    CHECK(game.GetLines() == "");
}

TEST_CASE("A rival's purchase appears without an animation while that rival's scroll is open") {
    CardsGame game;
    game.Hand.Click("cards/1/handle");
    game.Hand.Wait(0.6f);
    game.Buy(1, "mole");
    game.Buy(2, "mole");
    game.Street().EnterTown();
    game.Hand.Wait(2.5f);
    CHECK(game.Card(1).scroll->IsOpen());
    CHECK(game.Card(1).scroll->Shows("mole"));
    CHECK(game.Card(2).scroll->Shows("mole"));
}

TEST_CASE("Money from a sale is added when it arrives on the card") {
    CardsGame game;
    game.Player().Diamonds = 1;
    game.Visit("bank");
    game.Hand.Click("1/button");
    game.Hand.Step(2);
    game.Hand.Click("confirmButton");
    game.Hand.Step(2);
    CHECK(game.Player().Money() == 20000 + game.Data().DiamondOffer);
    CHECK(game.Money(0) == "¥20'000");
    game.Hand.Wait(3.5f);
    CHECK(game.Money(0) == "¥" + Base::FormatNumber(game.Player().Money()));
    CHECK(game.GetLines() == "");
}

TEST_CASE("The tip of an empty slot explains what belongs there") {
    CardsGame game;
    game.Hand.Click("cards/0/handle");
    game.Hand.Wait(0.6f);
    const auto tiles = game.Card(0).GetNode().GetAllBelow<ScrollInvention>();
    const Engine::Node& tile = tiles.front()->GetNode();
    game.Hand.Press(tile.GetPixelPosition());
    game.Hand.Step();
    CHECK(game.Hand.Find("cursorText").Require<Engine::Label>().Text == "Steam drill");
    game.Hand.Release(tile.GetPixelPosition());
    CHECK(game.Card(0).scroll->IsOpen());
}
