#include <algorithm>

#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/EstateGenerator.hpp"
#include "core/campaign/StockGenerator.hpp"
#include "core/records/Json.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"
#include "tests/core/campaign/ValidateDefinition.hpp"

using namespace Gushmere;
using namespace Gushmere::Campaign;
using nlohmann::json;

TEST_CASE("a campaign definition can be written and read") {
    for (const char* name : {"classic", "multiplayer", "underground"}) {
        const Gushmere::Campaign::Campaign campaign = Testing::TestCampaign(name);
        const std::string text = ToJson(campaign);
        CHECK(ToJson(ReadCampaign(text)) == text);
    }
}

TEST_CASE("a definition that would cause an endless loop or an error later is refused") {
    const json sound = json::parse(Testing::ReadRuleText("campaign/underground"));
    CHECK_NOTHROW(ReadCampaign(sound.dump()));
    const std::pair<const char*, json> breaks[] = {
        {"/UndergroundBadOfferResetChance", 1.0},
        {"/NumHigherLowerCards", 53},
        {"/WaterTestDrillPrices", json::array()},
        {"/NumPlayers", -1},
        {"/LevelLengths/0", 55'000},
        {"/LandAuctionConfig/BidIncrements/0", 0},
        {"/LandAuctionConfig/BidThresholds/0", 2001},
        {"/Areas/0/EstatePositions", json(1900, sound["Areas"][0]["EstatePositions"][0])},
        {"/Areas/0/TriangleIndices", json(3000, 0)},
        {"/EstateGeneratorConfig/NumAveragingRounds", 100},
        {"/PossibleTenants", json::array()},
        {"/StockGeneratorConfig/TierSizes/0", 2000000000},
        {"/DeepModeTargets/0/AIDepthRanges", json::array()},
        {"/DiamondPricesMax", json::array()},
        {"/SaloonOffers/0/MinPrices", json::array()},
        {"/SaloonOffers/0/LevelModifiers/0/MaxValues", json::array()},
        {"/Upgrades/0/LevelConfigModifiers/0/Type", "Additive"},
        {"/Areas", 5},
        {"/LoanUnitSize", 3000000000},
    };
    for (const auto& slip : breaks) {
        CAPTURE(slip.first);
        json broken = sound;
        broken[json::json_pointer(slip.first)] = slip.second;
        CHECK_THROWS(ReadCampaign(broken.dump()));
    }
}

TEST_CASE("missing fields of a definition are derived from its name") {
    struct {
        const char *Name, *Story, *Map;
        bool IsExpert, IsExclusive;
    } const cases[] = {{"gushmere_online", "gushmere", "gushmere", false, false},
                       {"gushmere_mpmap", "gushmere", "gushmere_mpmap", false, false},
                       {"vantrel_expert", "vantrel", "vantrel", true, false},
                       {"underground", "underground", "underground", false, true}};
    json old = json::parse(Testing::ReadRuleText("campaign/underground"));
    for (const auto& [name, story, map, isExpert, isExclusive] : cases) {
        old["Name"] = name;
        const Gushmere::Campaign::Campaign read = ReadCampaign(old.dump());
        CHECK(read.Story.Value == story);
        CHECK(read.Map.Value == map);
        CHECK(read.IsExpert.Value == isExpert);
        CHECK(read.HasExclusiveOffers.Value == isExclusive);
    }
}

TEST_CASE("errors in a definition are reported to its author") {
    // The tests' definitions have no town, which is an error as well. The check must report all errors together.
    Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("multiplayer");
    campaign.Name = "somewhere";
    const auto complains = [&campaign](std::string_view about) {
        return std::ranges::any_of(ValidateDefinition(campaign),
                                   [&](const std::string& fault) { return fault.find(about) != std::string::npos; });
    };
    CHECK(complains("the town lacks its bank"));

    struct Slip {
        const char* About;
        void (*Make)(Gushmere::Campaign::Campaign&);
    };
    using C = Gushmere::Campaign::Campaign;
    const Slip slips[] = {
        {"can't edit DowserPrise",
         [](C& c) {
             c.Upgrades[0].LevelConfigModifiers = {{"additive", "DowserPrise", Fix32(1), 0}};
         }},
        {"can't edit StartingRigCount",
         [](C& c) {
             c.Upgrades[0].LevelConfigModifiers = {{"replacement", "StartingRigCount", Fix32(1), 0}};
         }},
        {"needs lava",  // online land never has lava
         [](C& c) {
             c.Upgrades[0].LevelConfigModifiers = {{"additive", "HeatGasGrowth", Fix32(1), 0}};
         }},
        {"stocks instead of 100", [](C& c) { ++c.StockGeneratorConfig->StockAmounts.back(); }},
        {"too many rigs", [](C& c) { c.Config.RigPrice = Fix32(20000); }},
        {"3, 6 or 12 months", [](C& c) { c.LevelLengths[0] = 4; }},
        {"requires the unknown", [](C& c) { c.Upgrades[0].UpgradeRequirements = {"wings"}; }},
        {"a triangle refers to a vertex that doesn't exist", [](C& c) { c.Areas[1].TriangleIndices[0] = 500; }},
        {"outside the map", [](C& c) { c.Areas[0].EstatePositions[0].J = Fix32(1081); }},
        {"MaxBankruptOccasions", [](C& c) { c.MaxBankruptOccasions = 0; }},
        {"no town has a building called casino",
         [](C& c) {
             c.Buildings.push_back({"casino", "barney", 1});
         }},
        {"can't have stocks", [](C& c) { c.StockGeneratorConfig->StockAmounts[0] = 5; }},
    };
    for (const Slip& slip : slips) {
        CAPTURE(slip.About);
        CHECK_FALSE(complains(slip.About));
        const C sound = campaign;
        slip.Make(campaign);
        CHECK(complains(slip.About));
        campaign = sound;
    }
}

TEST_CASE("the calendar depends on the estates") {
    Gushmere::Campaign::Campaign campaign;
    campaign.NumPlayers = 4;
    for (const size_t estates : {8, 8, 12}) {
        campaign.Areas.emplace_back().EstatePositions.resize(estates);
        campaign.Areas.back().Province = "p" + std::to_string(campaign.Areas.size());
    }
    CHECK(campaign.GetMaxOccasions() == 7);
    const int areas[] = {0, 0, 1, 1, 2, 2, 2, -1};
    for (int occasion = 1; occasion <= 8; ++occasion) CHECK(campaign.GetAreaIndex(occasion) == areas[occasion - 1]);
    CHECK(campaign.GetFirstOccasionForProvince(2) == 5);
    CHECK(campaign.ProvinceOrdered(-1) == "p3");
    CHECK(campaign.ProvinceOrdered(99) == "p3");
}

TEST_CASE("profit modifiers apply until the next one") {
    LevelAIConfig config;
    CHECK(config.GetOccasionProfitModifiers(3) == std::vector(3, Fix64::One()));
    config.ProfitModifiers = {{1, Fix64(2)}, {3, Fix64(5)}};
    CHECK(config.GetOccasionProfitModifiers(5) == std::vector{Fix64(2), Fix64(2), Fix64(5), Fix64(5), Fix64(5)});
}

TEST_CASE("an estate without neighbours keeps its oil") {
    Gushmere::Campaign::Campaign campaign = Testing::TestCampaign("classic");
    campaign.Areas.resize(1);
    campaign.Areas[0].EstatePositions.resize(1);
    campaign.Areas[0].OilRandomizations.clear();
    campaign.Areas[0].DesiredTotalOil = {};
    const Estate only = campaign.GetEstateGenerator()->GenerateEstates(7)[0];
    CHECK(only.OilSupply > 3600);
    CHECK(only.OilSupply <= 18000);
}

TEST_CASE("the table of shares per year") {
    const auto stocks = StockGeneratorBuilder::CreateEmberRush()->GenerateLevelStocks(0);
    CHECK(stocks.size() == 30);
    CHECK(stocks[14] == 0);
    CHECK(stocks[15] == 5);
    CHECK(stocks[29] == 15);
}

TEST_CASE("a diamond's price is a multiple of its rounding step") {
    Gushmere::Campaign::Campaign campaign;
    campaign.DiamondPriceVarietyFactors = {0.5f, 0.5f};
    campaign.DiamondPricesMin = {100};
    campaign.DiamondPricesMax = {200};
    campaign.DiamondPriceRounding = 0.1f;
    for (uint64_t seed = 0; seed < 50; ++seed) CHECK(campaign.GenerateDiamondPrice(seed) % 10 == 0);
}
