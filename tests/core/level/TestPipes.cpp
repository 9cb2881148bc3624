#include "tests/core/level/PipeField.hpp"

using namespace Gushmere;

namespace {
LevelConfig WithWater() {
    LevelConfig rules = PipeField::Rules();
    rules.DrillWaterConsumption = Fix32(1);
    rules.DrillWaterSpeedMultiplier = Fix32(2);
    rules.DrillWaterCostMultiplier = Fix32::Half();
    return rules;
}
}  // namespace

TEST_CASE("A pipe costs its length and, at a free position, a joint") {
    PipeField field;
    Elbow& top = field.Rig(0).Elbow();
    Elbow& joint = field.Elbow(0, 53);
    CHECK(PipeBuildPrice(field.Level->Data(), field.Level->Config(), top, {0, 40}) == 80 + 10);
    CHECK(PipeBuildPrice(field.Level->Data(), field.Level->Config(), top, {0, 50}) ==
          106);  // no new joint is paid for, since the pipe ends at an existing one

    Pipe* pipe = field.Level->BuyPipe(top, {0, 50});
    REQUIRE(pipe);
    CHECK(&pipe->EndElbow() == &joint);
    CHECK(field.Money() == 10000 - 106);
    CHECK(field.Level->Stats->SpentOnPipe[0] == 106);
    field.Data.Money = Fix64(105);
    CHECK(field.Level->BuyPipe(top, {106, 0}) == nullptr);
}

TEST_CASE("The longest pipe of the most expensive kind has a positive price") {
    LevelConfig rules = PipeField::Rules();
    rules.PipeUnitPrice = {Fix32(100), Fix32(100)};
    PipeField field(rules);
    field.Data.Money = Fix64(100000);
    Pipe* pipe = field.Level->BuyPipe(field.Rig(-400).Elbow(), {400, 0});
    REQUIRE(pipe);
    CHECK(field.Money() == 100000 - 80010);
    pipe->Done = true;
    field.Data.Money = Fix64(79999);
    CHECK_FALSE(field.Level->UpgradePipe(*pipe));
}

TEST_CASE("Where pipes can be built") {
    PipeField field;
    Elbow& top = field.Rig(0).Elbow();
    Elbow& other = field.Rig(100).Elbow();
    Elbow& buyers = field.Elbow(200, 20);
    buyers.CompanyIndex = 0;
    Elbow& joint = field.Elbow(50, 50);
    field.Pipe(joint, field.Elbow(50, 100));
    Level& level = *field.Level;

    struct Case {
        std::string Name;
        Elbow& From;
        GamePosition To;
        bool Fits;
    };
    for (const Case& c :
         {Case{"across another pipe", top, {100, 150}, false}, Case{"out of the field", top, {0, 301}, false},
          Case{"from rig to rig", top, {100, 0}, false}, Case{"to itself", top, {2, 2}, false},
          Case{"from a buyer nobody reached", buyers, {250, 50}, false}, Case{"to a buyer", joint, {200, 20}, true},
          Case{"a second one to the same elbow", joint, {200, 20}, false},
          Case{"from a buyer that is reached", buyers, {250, 50}, true},
          Case{"to a free place", other, {100, 30}, true}}) {
        CAPTURE(c.Name);
        const Fix64 money = field.Data.Money;
        const int elbows = field.Data.Elbows.Count();
        CHECK((level.BuyPipe(c.From, c.To) != nullptr) == c.Fits);
        if (c.Fits) continue;
        CHECK(field.Data.Money == money);
        CHECK(field.Data.Elbows.Count() == elbows);
    }
    level.IsReplay = true;
    Elbow& lonely = field.Elbow(-200, 20);
    lonely.RefineryIndex = 0;
    CHECK_THROWS_AS(level.BuyPipe(lonely, {-250, 50}), InvalidReplayActionException);
}

TEST_CASE("Upgrades take a drill's time and end at the last tier") {
    PipeField field;
    Pipe& pipe = field.Pipe(field.Elbow(0, 50), field.Elbow(30, 50));
    for (const int price : {30, 90}) {
        const int money = field.Money();
        CHECK(field.Level->UpgradePipe(pipe));
        CHECK_FALSE(field.Level->UpgradePipe(pipe));  // refused while another upgrade of the pipe is in progress
        CHECK(field.Money() == money - price);
        field.Ticks(2);
        CHECK(pipe.Upgrading);
        field.Ticks(2);
        CHECK_FALSE(pipe.Upgrading);
    }
    CHECK(pipe.Tier == 2);
    CHECK(PipeIsMaxTier(field.Level->Config(), pipe));
    CHECK_FALSE(field.Level->UpgradePipe(pipe));
}

TEST_CASE("Water accelerates an upgrade and refunds half of its price") {
    PipeField field(WithWater());
    Pipe& pipe = field.Pipe(field.Elbow(0, 50), field.Elbow(40, 50));
    pipe.StartElbow().Supply.Water = Fix64(15);
    pipe.EndElbow().Supply.Water = Fix64(15);
    REQUIRE(field.Level->UpgradePipe(pipe));
    const int money = field.Money();
    field.Ticks(1);  // half of the pipe's 40 units are upgraded, using 20 units of water
    CHECK(pipe.UpgradeProgress == Fix32::Half());
    CHECK(pipe.StartElbow().Supply.Water + pipe.EndElbow().Supply.Water == 10);
    CHECK(field.Money() == money + 20);
}

TEST_CASE("A planned pipe includes rock, hard rock and savings from water") {
    LevelConfig rules = WithWater();
    rules.RockDrillingCost = Fix32(3);
    rules.DrillWaterRockCostMultiplier = Fix32::Half();
    PipeField field(rules);
    Elbow& top = field.Rig(0).Elbow();
    field.Rock(-25, 18, 10, 42);
    const auto estimate = [&] { return field.Level->EstimatePipeBuildPrice(top, {0, 100}); };

    CHECK(estimate().Price == 210);
    CHECK(estimate().RockCost == 0);  // rock that the player hasn't discovered doesn't affect the estimate
    field.Data.Ground.UncoverSquare({0, 50}, Fix32(100), Fix32(200), Fix32(100));
    CHECK(estimate().RockCost == 3 * 30);  // the samples at 20, 30 and 40 hit rock; each stands for ten units
    CHECK(estimate().WaterSavings == 0);
    CHECK(estimate().HitHardRockProgress == -1);

    top.Supply.Water = Fix64(100);
    CHECK(estimate().WaterSavings == 100 + 45);
    field.Rock(-25, 55, 10, 75, true);
    CHECK(estimate().Price == 210);
    CHECK(estimate().HitHardRockProgress.Float() == doctest::Approx(0.6));
    CHECK(estimate().WaterSavings.Float() == doctest::Approx(60 + 45).epsilon(0.001));
}

TEST_CASE("A planned pipe can start at a drill that isn't moving") {
    LevelConfig rules = PipeField::Rules();
    rules.PipeDrillSpeed = {Fix32::Zero()};
    PipeField field(rules);
    CHECK(field.Level->EstimatePipeBuildPrice(field.Rig(0).Elbow(), {0, 100}).Price == 210);
}
