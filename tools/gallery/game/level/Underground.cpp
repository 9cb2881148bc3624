#include "client/foundation/content/Mappings.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PickupEffect.hpp"
#include "client/level/heat/HeatExpansionEffect.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "client/level/views/BuriedViews.hpp"
#include "client/level/views/DynamiteMoleBehaviour.hpp"
#include "client/level/views/ElbowScript.hpp"
#include "client/level/views/MoleBehaviour.hpp"
#include "client/level/views/PipeScript.hpp"
#include "client/level/views/ScannerViews.hpp"
#include "client/level/views/WellScript.hpp"
#include "engine/text/Label.hpp"
#include "tools/gallery/game/level/Objects.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

OBJECTS(diggers, .Kinds = {"mole", "dynamite_mole"}) {
    frame = Underground;
    TheLevel().Data().Ground.UncoverRange({Fix32(0), Fix32(70)}, Fix32(100), Fix32(100));
    auto mole = std::make_shared<Mole>(Fix32());
    mole->Position = mole->Goal = {Fix32(-70), Fix32(60)};
    Add<MoleBehaviour>("mole", mole);
    for (const bool isDown : {false, true}) {
        const GamePosition at{Fix32(isDown ? 70 : 0), Fix32(60)};
        auto dynamite = std::make_shared<Dynamite>(at, Fix32(), at + GamePosition(Fix32(0), Fix32(30)));
        dynamite->DroppedOffDynamite = isDown;
        Add<DynamiteMoleBehaviour>("dynamite_mole", dynamite);
    }
    TakePicture();
}

// Shows the diggers with the upgrade that lets them pick up diamonds.
PICTURES(objects_diggers_diamonds) {
    Objects_diggers().Show(stage, {.Rules = [](LevelConfig& rules) { rules.MolePickupDiamond = Fix32::One(); }});
}

PICTURES(objects_diggers_water) {
    Objects_diggers().Show(stage, {.Rules = [](LevelConfig& rules) { rules.MoleWaterRadiusSquared = Fix32::One(); }});
}

OBJECTS(scanners, .Kinds = {"scanner", "scanner_pulse"}) {
    frame = {{-40, -42}, {40, 2}};
    for (const int place : {-200, 0, 200})
        TheLevel().CreateScanner_({Fix32(place), Fix32(160)}, Fix32(place + 200) / 100);
    for (const auto& scanner : TheLevel().Data().Scanners) {
        auto& circle = LevelScript::Of(*scene).GetNode().AddTemplate<ScannerGhostDrawer>("level/scanner");
        circle.GetNode().SetLayer("pipes");
        circle.GetNode().SetPosition(GushmereHelper::Of(*scene).ToWorldPosition(scanner->Position));
        circle.SetRadius(scanner->Radius.Float());
        circle.GetNode().AddTemplate("level/scanner_pulse");
    }
    TakePicture();
}

OBJECTS(finds, .Kinds = {"diamond", "artifact"}) {
    frame = {{-30, -32}, {30, 1}};
    TheLevel().Data().Ground.UncoverRange({Fix32(0), Fix32(120)}, Fix32(400), Fix32(100));
    constexpr int Columns = 9;
    int count = 0;
    const auto next = [&] {
        const GamePosition at{GetPlace(count % Columns, Columns, 38), Fix32(count / Columns * 50 + 40)};
        ++count;
        return at;
    };
    auto diamond = std::make_shared<Diamond>();
    diamond->Position = next();
    Add<DiamondScript>("diamond", diamond);
    for (const SpriteEntry& entry : SpriteMapping::OfArtefacts().entries) {
        auto artefact = std::make_shared<LevelArtifact>();
        artefact->Position = next();
        artefact->Name = entry.key;
        Add<ArtifactScript>("artifact", artefact);
    }
    TakePicture();
}

OBJECTS(gem, .Kinds = {"gem"}, .IsDeep = true) {
    frame = Underground;
    auto gem = std::make_shared<DeepModeGem>();
    gem->Position = {Fix32(0), Fix32(80)};
    Add<GemScript>("gem", gem);
    TakePicture();
}

// Top row: pipes of each tier, empty and with each fluid. Below: wells from full to empty.
OBJECTS(
    pipes, .Kinds = {"pipe", "elbow", "well", "planned_pipe", "heat_expansion"},
    .Rules = [](LevelConfig& rules) { rules.HeatGasGrowth = Fix32::One(); }) {
    frame = {{-52, -32}, {52, 3}};
    Level& level = TheLevel();
    LevelData& data = level.Data();
    data.Ground.UncoverRange({Fix32(0), Fix32(120)}, Fix32(500), Fix32(100));
    const auto addElbow = [&](Fix32 i, int j) -> Elbow& {
        Elbow& elbow = data.Elbows.Add(level, GamePosition(i, Fix32(j)), data.Elbows.Count(), true);
        Add<ElbowScript>("elbow", std::shared_ptr<Elbow>(std::shared_ptr<void>{}, &elbow));
        return elbow;
    };
    const auto fill = [](Container& container, int kind, Fix64 amount) {
        Fix64* kinds[] = {&container.Oil, &container.Gas, &container.Water};
        *kinds[kind] = amount;
    };
    const int tiers = level.Config().PipeUnitPrice.Count();
    int count = 0;
    for (int tier = 0; tier < tiers; ++tier) {
        for (int kind = -1; kind < 3; ++kind) {
            const Fix32 place = GetPlace(count++, 4 * tiers + 1, 54);
            const Elbow &from = addElbow(place, 20), &to = addElbow(place + 30, 130);
            auto pipe = std::make_shared<Pipe>(level, from.index, to.index, data.Elbows.Count(), true, tier);
            if (kind >= 0) fill(pipe->Flow, kind, Fix64(-1));
            Add<PipeScript>("pipe", pipe);
        }
    }
    count = 0;
    for (int kind = 0; kind < 3; ++kind) {
        for (const float share : {1.f, 0.5f, 0.f}) {
            auto well =
                std::make_shared<Well>(level.Config(), GamePosition(GetPlace(count++, 9, 78), Fix32(200)), Fix32(28));
            well->BorderThickness = Fix32(6);
            for (int corner = 0; corner < 7; ++corner) {
                const Engine::Vec2 at = Engine::Vec2{28, 0}.Rotated(static_cast<float>(corner) * 360 / 7);
                well->Corners.push_back(well->Position + GamePosition(Fix32(at.X), Fix32(at.Y)));
            }
            well->Supply = {};
            const Fix64 full = well->Storage.Oil;
            fill(well->Storage, kind, full);
            fill(well->Supply, kind, full * Fix64(share));
            Add<WellScript>("well", well);
        }
    }
    PipePlan plan;
    const Fix32 place = GetPlace(4 * tiers, 4 * tiers + 1, 54);
    plan.End = {place, Fix32(130)};
    plan.Price = 120;
    PipePlanner::Of(*scene).Show(plan, addElbow(place, 20));
    TakePicture();
    Clear();

    // Prepares a well with a hot joint, which makes the gas grow.
    Well& well = data.Wells[0];
    well.Supply = {};
    well.Supply.Gas = well.Storage.Gas = well.Storage.Oil;
    Elbow& hot = addElbow(well.Position.I, 0);
    hot.Position = well.Position;
    hot.WellIndex = 0;
    const auto borrow = [](auto& thing) {
        return std::shared_ptr<std::decay_t<decltype(thing)>>(std::shared_ptr<void>{}, &thing);
    };
    Add<WellScript>("well", borrow(well));
    Add<HeatExpansionEffect>("heat_expansion", borrow(hot));
    const Engine::Vec2 at = GushmereHelper::Of(*scene).ToWorldPosition(well.Position);
    frame = Engine::Rect::At(at - Engine::Vec2{12, 7}, {24, 14});
    TakePicture("hot");
}

OBJECTS(effects, .Kinds = {"explosion", "floating_text", "pickup_effect", "replay_reel"}) {
    frame = Underground;
    Level& level = TheLevel();
    level.Data().Ground.UncoverRange({Fix32(0), Fix32(70)}, Fix32(200), Fix32(100));
    Engine::Node& root = LevelScript::Of(*scene).GetNode();
    Engine::Node& blast = root.AddTemplate("level/explosion");
    blast.SetPosition({-12, -8});
    blast.SetActive(true);
    PickupEffect::Show(root, {0, -8}, SpriteMapping::OfArtefacts().entries.front().value).animationDelay = 4;
    ParticleManager::Of(*scene).EmitExpense(300, Engine::Vec2{10, -10});
    ParticleManager::Of(*scene).EmitRefund(120, Engine::Vec2{10, -6});
    root.AddTemplate("level/replay_reel").Find<Engine::Label>("userName")->Text = "Anna";
    TakePicture({}, 0.4f);
}
