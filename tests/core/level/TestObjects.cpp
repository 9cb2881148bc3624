#include "core/level/WellCollision.hpp"
#include "core/maths/Collision.hpp"
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"

using namespace Gushmere;

TEST_CASE("A joint is finished once, and then registers with its well") {
    const auto level = Testing::BareLevel(Testing::ClassicRules());
    Well& well = level->Data().Wells.Add(level->Config(), GamePosition(0, 90), Fix32(20));
    Elbow& elbow = level->CreateElbow({0, 90});
    elbow.Done = false;
    elbow.WellIndex = 0;
    std::string told;
    const auto finished = elbow.ElbowFinished.Subscribe([&](Elbow&, const auto&) { told += "elbow "; });
    const auto drilled = well.WellDrilled.Subscribe([&](Elbow& sender, const EventArgs::WellEventArgs& args) {
        CHECK(&sender == &elbow);
        CHECK(&args.Well == &well);
        told += "well ";
    });
    elbow.Finish();
    elbow.Finish();
    CHECK(told == "elbow well ");

    well.Supply = Container::WaterSupply(Fix64(5));
    CHECK(elbow.ContainsSufficientWaterForDrill(Fix64(4)));
    CHECK_FALSE(elbow.ContainsSufficientWaterForDrill(Fix64(5)));
    elbow.Closed = true;
    CHECK_FALSE(elbow.ContainsSufficientWaterForDrill(Fix64(4)));
}

TEST_CASE("Switches only report real changes") {
    const auto level = Testing::BareLevel(Testing::ClassicRules());
    Well& well = level->Data().Wells.Add(level->Config(), GamePosition(0, 90), Fix32(20));
    int changes = 0;
    const auto subscription =
        well.ThermalGrowthPossibleChanged.Subscribe([&](Well&, const EventArgs::GrowthPossibleEventArgs& args) {
            CHECK(args.PreviousGrowthPossible);
            CHECK_FALSE(args.NewGrowthPossible);
            ++changes;
        });
    well.SetThermalGrowthPossible(true);
    well.SetThermalGrowthPossible(false);
    well.SetThermalGrowthPossible(false);
    CHECK(changes == 1);
}

TEST_CASE("A pipe knows its path, its drill and the wells that it crosses") {
    const auto level = Testing::BareLevel(Testing::ClassicRules());
    LevelData& data = level->Data();
    const Elbow& start = level->CreateElbow({0, 0});
    const Elbow& end = level->CreateElbow({30, 40});
    data.Elbows[start.index].Done = true;
    const Pipe& pipe = data.Pipes.Add(*level, start.index, end.index, 0, false, 0);
    CHECK(pipe.Length == 50);
    CHECK(pipe.direction.I.Double() == doctest::Approx(0.6).epsilon(0.001));
    CHECK(pipe.perpendicualarDirection.J == -pipe.direction.I);
    CHECK(pipe.DrillPosition() == start.Position);
    CHECK(start.ConnectedPipes.size() == 1);

    const auto passes = [&](GamePosition position) {
        Well well(level->Config(), position, Fix32(10));
        for (const GamePosition side : {GamePosition(-10, -10), {10, -10}, {10, 10}, {-10, 10}}) {
            well.Corners.push_back(position + side);
        }
        return Collision::WellPipeIntersect(well, pipe);
    };
    CHECK(passes({15, 25}));
    CHECK_FALSE(passes({15, 50}));
    CHECK_FALSE(passes({60, 80}));
}

TEST_CASE("A wagon has at most one existing target") {
    const auto level = Testing::BareLevel(Testing::ClassicRules());
    LevelData& data = level->Data();
    data.Silos.Add(*level, Fix32(50), 0);
    data.Rigs.Add(*level, Fix32(-80), 0);
    data.Refineries.Add(*level, Fix32(100), 0);
    Wagon wagon(*level, Fix32(-80) + level->Config().WagonRange);
    CHECK_FALSE(wagon.AtGoal());
    wagon.SetTargetSiloIndex(0);
    wagon.SetTargetRigIndex(0);
    CHECK(wagon.TargetSilo() == nullptr);
    CHECK(wagon.TargetRig() == &data.Rigs[0]);
    CHECK(wagon.goalPosition == -80);
    CHECK_FALSE(wagon.AtGoal());  // a distance equal to the range doesn't count as reached
    wagon.Position -= Fix32::FromRaw(1);
    CHECK(wagon.AtGoal());
    wagon.SetTargetRefineryIndex(0);
    CHECK(wagon.goalPosition == Fix32(100) - level->Config().RefineryHalfWidth);
    wagon.SetOperation(WagonOperation::Left);
    CHECK(wagon.TargetRefineryIndex() == -1);
    CHECK_FALSE(wagon.hasGoal);
}

TEST_CASE("A refinery needs water and more oil than one tick uses") {
    const auto level = Testing::BareLevel(Testing::ClassicRules());
    const LevelConfig& rules = level->Config();
    Refinery refinery(*level, Fix32(0), 0);
    refinery.OilSupply = Fix64(rules.RefineryOilConsumption * rules.TickDelay);
    refinery.WaterSupply = Fix64(10);
    CHECK_FALSE(refinery.HasRequiredOilSupply());
    refinery.OilSupply += Fix64::FromRaw(1);
    CHECK(refinery.HasRequiredOilSupply());
    CHECK_FALSE(refinery.CanProducePetrol());
    refinery.Enabled = true;
    CHECK(refinery.CanProducePetrol());
    refinery.WaterSupply = Fix64::Zero();
    CHECK_FALSE(refinery.CanProducePetrol());
    CHECK(refinery.CanBurnOil());
    CHECK(refinery.CanOverheat());
    refinery.HasExploded = true;
    CHECK_FALSE(refinery.CanOverheat());
    CHECK(refinery.CanLeakOil());
}

TEST_CASE("Silos beyond the last tier have its capacity; a placed scanner stays visible") {
    const auto level = Testing::BareLevel(Testing::ClassicRules());
    Silo silo(*level, Fix32(0), 0);
    silo.Tier = 99;
    CHECK(silo.OilStorage() == level->Config().SiloOilStorage.Values().back());
    ScannerGhost ghost(*level, {0, 0});
    ghost.MoveTo({7, 30000});
    CHECK(ghost.Position == GamePosition(Fix32(7), level->Data().CurrentGroundHeight));
}

TEST_CASE("A buyer's price is that of the product that it buys") {
    Company company(3);
    company.BaseOilPrice = Fix32(1);
    company.BasePetrolPrice = Fix32(2);
    company.BaseWaterPrice = Fix32(3);
    company.OilPriceIncrement = Fix32::Half();
    const struct {
        ResourceType Product;
        double Price;
    } cases[] = {
        {ResourceType::Oil, 1.5}, {ResourceType::Gas, 1.5}, {ResourceType::Petrol, 2}, {ResourceType::Water, 3}};
    for (const auto& [product, price] : cases) {
        company.CurrentProduct = product;
        CHECK(company.CurrentPrice() == Fix32(price));
    }
}
