#include "core/campaign/LandAuction.hpp"
#include "core/campaign/RivalAI.hpp"
#include "core/campaign/StockAuction.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"

using namespace Gushmere;
using namespace Gushmere::Campaign;

namespace {

std::string Events(CampaignData& data) {
    std::string text;
    for (const EndGameEvent& event : data.EndGameEvents) {
        text += std::string(EndGameEventTypeName(event.Type)) + " " + std::to_string(event.Tenant) + " " +
                std::to_string(event.RoundNumber) + "; ";
    }
    data.EndGameEvents.clear();
    return text;
}

void SetStocks(CampaignData& data, std::initializer_list<int> amounts) {
    size_t index = 0;
    for (const int amount : amounts) data.Tenants[index++].Stocks = amount;
}

}  // namespace

TEST_CASE("loans are repaid with interest, less with certain deals") {
    Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("classic");
    campaign.LoanUnitSize = 1000;
    campaign.LoanInterest = campaign.LoanInterestPerUnit = 0.125f;
    campaign.SaloonOffers[0].LevelModifiers[0].MinValues = {Fix32::Half()};
    campaign.SaloonOffers[0].LevelModifiers[0].MaxValues = {Fix32::Half()};
    CampaignData data = Testing::NewCampaign(campaign);
    data.ActivePlayer().SetMoney(10000);
    data.ActivePlayer().LoanUnits = 3;
    CHECK(data.GetTenantDebt(data.ActivePlayer()) == 4500);
    data.SaloonOffers = {SaloonOffer(4, campaign.SaloonOffers[0], 0, 0, {}, {Fix32::Half()})};
    data.BuySaloonOffer(data.ActivePlayer(), data.SaloonOffers[0]);
    const int paid = data.SaloonOffers[0].Price;
    data.FinishLevel(LevelResult{});
    CHECK(data.ActivePlayer().Money() == 10000 - paid - 3750);
    CHECK(data.ActivePlayer().LoanUnits == 0);
    CHECK(data.ActivePlayer().PurchasedSaloonOfferIDs.empty());
    CHECK(data.Occasion == 2);
}

TEST_CASE("consecutive years of bankruptcy end a campaign, unless its definition excludes it") {
    struct Case {
        int Limit;
        const char* SecondInARow;
    };
    for (const Case& each : {Case{2, "Bankrupt 0 -1; "}, Case{-1, ""}, Case{0, ""}}) {
        CAPTURE(each.Limit);
        Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("classic");
        campaign.MaxBankruptOccasions = each.Limit;
        CampaignData data = Testing::NewCampaign(campaign);
        for (const int money : {-50000, 50000, -50000}) {
            data.ActivePlayer().SetMoney(money);
            data.NextOccasion();
            CHECK(Events(data) == "");
            CHECK_FALSE(data.PlayerLost());
        }
        data.NextOccasion();
        CHECK(Events(data) == each.SecondInARow);
        CHECK(data.PlayerLost() == (each.Limit == 2));
    }
}

TEST_CASE("a majority is announced once, when it is bought") {
    CampaignData data = Testing::NewCampaign("classic");
    data.Occasion = 4;
    SetStocks(data, {25, 0, 0, 0});
    data.LevelStocks = {0, 0, 0, 30, 9};
    data.HandleStockAuctionWinner(data.ActivePlayer(), 100);
    CHECK(Events(data) == "PreEndgameWin 0 -1; ");
    CHECK_FALSE(data.PlayerWon());
    data.Occasion = 5;
    data.HandleStockAuctionWinner(data.ActivePlayer(), 100);
    CHECK(Events(data) == "");
}

TEST_CASE("the end game eliminates the weakest player until somebody has a majority") {
    CampaignData data = Testing::NewCampaign("classic");
    data.Occasion = data.Campaign->GetMaxOccasions();
    SetStocks(data, {45, 35, 20, 0});
    data.NextOccasion();
    CHECK(Events(data) == "RivalLost 2 1; ");
    CHECK(data.Tenants[3].Away);
    CHECK(data.GetStocks() == 20);
    SUBCASE("the player buys the shares of the eliminated rival") {
        data.HandleStockAuctionWinner(data.ActivePlayer(), 1);
        CHECK(Events(data) == "PlayerWon 0 2; ");
        CHECK(data.PlayerWon());
        CHECK(data.GameOver() == data.BonusIslandPlayed);
    }
    SUBCASE("a rival buys these shares") {
        data.HandleStockAuctionWinner(data.Tenants[1], 1);
        CHECK(Events(data) == "RivalWon 1 2; ");
        CHECK(data.PlayerLost());
    }
}

TEST_CASE("players who are eliminated when the land is used up don't bid any more") {
    Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("classic");
    campaign.MaxBankruptOccasions = 1;
    CampaignData data = Testing::NewCampaign(campaign);
    data.Occasion = data.Campaign->GetMaxOccasions();
    SUBCASE("before the end game, a majority saves nobody from bankruptcy") {
        SetStocks(data, {51, 24, 15, 10});
        data.Occasion = 5;
        data.BankruptOccasions = 1;
        CHECK(data.PlayerLost());
        return;
    }
    SUBCASE("the player owns no shares") {
        SetStocks(data, {0, 45, 35, 20});
        data.NextOccasion();
        CHECK(Events(data) == "RivalLost 3 1; ");
    }
    SUBCASE("the player is bankrupt, and the others buy the shares") {
        SetStocks(data, {30, 45, 15, 10});
        data.ActivePlayer().SetMoney(-100000);
        data.NextOccasion();
        CHECK(Events(data) == "Bankrupt 0 -1; ");
        CHECK(data.GetStocks() == 30);
    }
    SUBCASE("the player is bankrupt, but has a majority") {
        SetStocks(data, {51, 24, 15, 10});
        data.ActivePlayer().SetMoney(-100000);
        data.NextOccasion();
        CHECK(Events(data) == "PlayerWon 0 1; ");
        CHECK_FALSE(data.PlayerLost());
        return;
    }
    CHECK(data.ActivePlayer().Away);
    data.ActivePlayer().SetMoney(1'000'000);
    StockAuctionBlind auction(data, 1);
    auction.MakePlayerBid(1'000'000);
    CHECK(&auction.GetWinner() != &data.ActivePlayer());
}

TEST_CASE("if two players can't buy anything more, their money decides") {
    CampaignData data = Testing::NewCampaign("classic");
    data.Tenants.resize(2);
    data.Tenants[0].SetMoney(100);
    data.Tenants[1].SetMoney(100);
    CHECK(data.DetermineWinner() == &data.Tenants[0]);
    data.Tenants[1].SetMoney(101);
    CHECK(data.DetermineWinner() == &data.Tenants[1]);
}

TEST_CASE("players who pass a deep target share its rewards") {
    Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("underground");
    const auto range = [](int depth) { return DeepModeTarget::AIDepthRange{Fix64(depth), Fix64(depth)}; };
    campaign.DeepModeTargets[0].AIDepthRanges = {range(15), range(11), range(9)};
    campaign.Upgrades.back().Occasion = 2;  // a refinery, which waits for the deep level of its first year
    CampaignData data = Testing::NewCampaign(campaign);
    data.Occasion = 2;
    for (TenantData& tenant : data.Tenants) tenant.SetMoney(0);
    REQUIRE(data.ReadyToPlayDeepMode());
    const CampaignUpgrade& refinery = data.Campaign->Upgrades.back();
    CHECK_FALSE(data.UpgradeAvailable(refinery, data.ActivePlayer()));

    LevelConfig config = campaign.DeepModeConfig;
    config.DepthTarget = Fix64(10);
    config.DepthTargetMoneyReward = Fix32(900);
    config.DepthTargetStockReward = 10;
    LevelResult result;
    result.Profit = 900;
    result.DepthReached = Fix32(120);
    result.DeepModeConfig = &config;
    data.FinishLevel(result);

    CHECK(data.Occasion == 2);
    CHECK_FALSE(data.ReadyToPlayDeepMode());
    CHECK(data.UpgradeAvailable(refinery, data.ActivePlayer()));
    const int money[] = {300, 300, 300, 0};
    const int stocks[] = {5, 5, 0, 0};  // no shares for a tenant who got no deeper than earlier ones
    for (size_t i = 0; i < 4; ++i) {
        CHECK(data.Tenants[i].Money() == money[i]);
        CHECK(data.Tenants[i].Stocks == stocks[i]);
    }
    CHECK(data.TenantWonDepthStocksEvents.size() == 2);
}

TEST_CASE("a campaign whose artefacts all lie deeper has no market yet") {
    Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("classic");
    for (Artifact& artifact : campaign.Artifacts) artifact.Province = campaign.Areas.back().Province;
    CampaignData data = Testing::NewCampaign(campaign);
    data.NextOccasion();
    CHECK(data.ArtifactMarketOffers.empty());
    data.Occasion = campaign.GetFirstOccasionForProvince(2) - 1;
    data.NextOccasion();
    CHECK(data.ArtifactMarketOffers.size() == 3);
    CHECK(data.ArtifactCollectionBonus);  // counts as complete, because no artefacts could be found in earlier years
}

TEST_CASE("a campaign whose land was used up early continues to its end, and no shares are lost") {
    CampaignData data = Testing::NewCampaign("classic");
    const int last = data.Campaign->GetMaxOccasions();
    data.Occasion = last - 1;
    data.CheckAndFixGlitchedBonusIsland();
    CHECK(data.Occasion == last - 1);  // not all land has been used yet
    for (Estate& estate : data.Estates) estate.Occasion = 1;
    std::ranges::fill(data.LevelStocks, 0);
    data.LevelStocks.front() = 20;
    SetStocks(data, {10, 60, 5, 5});
    data.CheckAndFixGlitchedBonusIsland();
    CHECK(data.IsEndGame());
    int total = 0;
    for (const TenantData& tenant : data.Tenants) {
        CHECK_FALSE(tenant.HasMajority());
        total += tenant.Stocks;
    }
    CHECK(total == 100);
}

TEST_CASE("purchases in the town") {
    CampaignData data = Testing::NewCampaign("classic");
    data.Occasion = 3;
    data.NextOccasion();
    TenantData& human = data.ActivePlayer();
    human.SetMoney(5000);

    const DynamiteOffer first = data.DynamiteOffer.value();
    const uint64_t seed = data.CurrentSeed;
    const int sticks = human.Dynamites;
    data.BuyDynamite(human);
    CHECK(human.Dynamites == sticks + first.Amount);
    CHECK(human.Money() == 5000 - first.Price);
    CHECK(data.CurrentSeed != seed);

    human.SetMoney(5000);
    // The player can test two estates for water each year, for 300 and 500. In this test, an additional factor raises
    // both prices by a quarter.
    const int32_t drilled[] = {3, 3, 4, 5};
    data.DrillForWater(drilled);
    CHECK(data.EstatesDrilledForWater == std::vector<int32_t>{3, 4});
    int price = 0;
    for (const int each : data.Campaign->WaterTestDrillPrices) price += each * 5 / 4;
    CHECK(human.Money() == 5000 - price);

    const CampaignUpgrade& wagon = *data.Campaign->FindUpgrade("wagon_3");
    human.SetMoney(wagon.Price);
    CHECK_FALSE(data.TenantBuyUpgrade(human, wagon));  // refused, because this upgrade requires wagon_2
    human.OwnedUpgrades = {"wagon_2"};
    CHECK(data.TenantBuyUpgrade(human, wagon));
    CHECK_FALSE(data.TenantBuyUpgrade(human, wagon));
    CHECK(human.Money() == 0);
}

TEST_CASE("rivals keep a reserve for land and only buy useful upgrades") {
    const Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("classic");
    const int price = campaign.FindUpgrade("pipe_2")->Price;
    const auto wants = [&](int money, int occasion) {
        return RivalAI::GetAIUpgradePreferences(campaign, {}, static_cast<float>(money), 0, occasion, -1);
    };
    CHECK(wants(price + 3000, 1).empty());
    REQUIRE(wants(price + 3001, 1).size() == 1);
    CHECK(wants(price + 3001, 1)[0]->Name == "pipe_2");
    for (const CampaignUpgrade* upgrade : wants(1000000, 9)) CHECK(upgrade->AIPriority >= -98);
}
