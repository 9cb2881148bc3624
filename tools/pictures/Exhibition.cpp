#include "tools/pictures/Exhibition.hpp"

#include <algorithm>
#include <filesystem>

#include "base/Log.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PickupEffect.hpp"
#include "client/level/heat/HeatExpansionEffect.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "client/level/views/ArtifactScript.hpp"
#include "client/level/views/BuriedViews.hpp"
#include "client/level/views/DowserScript.hpp"
#include "client/level/views/DynamiteMoleBehaviour.hpp"
#include "client/level/views/ElbowScript.hpp"
#include "client/level/views/MoleBehaviour.hpp"
#include "client/level/views/PipeScript.hpp"
#include "client/level/views/RefineryScript.hpp"
#include "client/level/views/ScannerViews.hpp"
#include "client/level/views/SiloScript.hpp"
#include "client/level/views/SuperSiloScript.hpp"
#include "client/level/views/WagonScript.hpp"
#include "client/level/views/WellScript.hpp"
#include "engine/app/App.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace Pictures {

void WithOffers(LevelConfig& rules) {
    rules.RigDrillPrice = Fix32(300);
    rules.SuperSiloPrice = Fix32(500);
    rules.SiloConversionPrice = Fix32(400);
    rules.RefineryBoostProductionMultiplier = Fix32(2);
}

const std::vector<Exhibition::Page>& Exhibition::GetPages() {
    static const std::vector<Page> pages{
        {"rigs", {"rig"}, &Exhibition::ShowRigs, WithOffers},
        {"silos", {"silo", "merge_button"}, &Exhibition::ShowSilos, WithOffers},
        {"super-silos", {"super_silo"}, &Exhibition::ShowSuperSilos},
        {"refineries", {"refinery"}, &Exhibition::ShowRefineries, WithOffers},
        {"wagons", {"wagon"}, &Exhibition::ShowWagons},
        {"buyers", {"company", "wagon_count"}, &Exhibition::ShowBuyers, {}, false, true},
        {"dowsers", {"dowser"}, &Exhibition::ShowDowsers},
        {"diggers", {"mole", "dynamite_mole"}, &Exhibition::ShowDiggers},
        {"diggers-diamonds",
         {"mole"},
         &Exhibition::ShowDiggers,
         [](LevelConfig& rules) { rules.MolePickupDiamond = Fix32::One(); }},
        {"diggers-water",
         {"mole"},
         &Exhibition::ShowDiggers,
         [](LevelConfig& rules) { rules.MoleWaterRadiusSquared = Fix32::One(); }},
        {"scanners", {"scanner"}, &Exhibition::ShowScanners},
        {"finds", {"diamond", "artifact"}, &Exhibition::ShowFinds},
        {"gem", {"gem"}, &Exhibition::ShowGem, {}, true},
        {"pipes",
         {"pipe", "elbow", "well", "planned_pipe", "heat_expansion"},
         &Exhibition::ShowPipes,
         [](LevelConfig& rules) { rules.HeatGasGrowth = Fix32::One(); }},
        {"effects", {"explosion", "floating_text", "pickup_effect"}, &Exhibition::ShowEffects},
    };
    return pages;
}

void Exhibition::FindForgotten() {
    const auto folder = GetRunningApp().Resources.GetDataFolder() / "layouts/level";
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        const std::string kind = file.path().stem().string();
        const bool isShown = std::ranges::any_of(
            GetPages(), [&](const Page& one) { return std::ranges::find(one.Kinds, kind) != one.Kinds.end(); });
        if (!isShown) Base::Log("Exhibition").Error("No page shows level/{}", kind);
    }
}

void Exhibition::Show(const std::string& province, const std::function<bool(const std::string& name)>& isWanted) {
    FindForgotten();
    for (const Page& one : GetPages()) {
        page = "objects-" + (one.IsDeep ? "deepmode" : province) + "-" + one.Name;
        if (!isWanted(page)) continue;
        scene = &open(one.IsDeep ? "deepmode" : province, one.Rules);
        TheLevel().Data().Money = Fix64(30000);
        for (const char* part : {"hud", "upgrades", "balloons"}) scene->Find(part)->SetActive(false);
        if (!one.ShowsLand) {
            for (const char* part : {"land/lava", "land/rocks"}) scene->Find(part)->SetActive(false);
            Engine::Node& views = LevelScript::Of(*scene).GetNode();
            for (size_t i = 0; i < views.ChildCount(); ++i) views.GetChild(i).SetActive(false);
        }
        (this->*one.Fill)();
    }
}

template <class View, class Thing>
View& Exhibition::Add(const char* layout, std::shared_ptr<Thing> thing) {
    View& view = LevelScript::Of(*scene).GetNode().AddTemplate<View>("level/" + std::string(layout));
    view.Bind(*thing);
    things.push_back(std::move(thing));
    shown.emplace_back(view.GetNode());
    return view;
}

Fix32 Exhibition::GetPlace(int number, int count, int apart) { return Fix32((2 * number - count + 1) * apart / 2); }

void Exhibition::TakePicture(const std::string& name, float seconds) {
    CameraController& camera = CameraController::Of(*scene);
    const Engine::Rect seen = camera.GetCamera().GetView();
    camera.isZoomedIn = true;  // it stays where it is put
    camera.GetCamera().HalfHeight *= std::max(frame.Width() / seen.Width(), frame.Height() / seen.Height());
    camera.GetNode().SetPosition(frame.Centre());
    hand.Wait(seconds);
    save(name.empty() ? page : page + "-" + name);
}

void Exhibition::Clear() {
    for (const auto& node : shown) {
        if (node) node->Destroy();
    }
    shown.clear();
}

// --- At the surface

constexpr Engine::Rect Surface{{-60, -8}, {60, 26}};

void Exhibition::ShowRigs() {
    frame = Surface;
    Level& level = TheLevel();
    const int tiers = level.Config().RigSpeedPrice.Count();
    for (int i = 0; i < tiers + 3; ++i) {
        Rig* rig = level.BuyRig(GetPlace(i, tiers + 3, 140));
        for (int tier = 0; rig && tier < std::min(i, tiers); ++tier) level.UpgradeRigSpeed(*rig);
        if (rig && i == tiers) level.UpgradeRigDrill(*rig);
    }
    hand.Wait(4);  // until the prices have flown off
    for (int i = 1; i < 3 && level.Data().Rigs.Count() > i; ++i) {
        Rig& rig = level.Data().Rigs[level.Data().Rigs.Count() - i];
        rig.Supply.Oil = Fix64(level.Config().RigOilCapacity) * 4;
        rig.OverflowTimer = level.Config().RigTimer / (i == 1 ? Fix32::One() : Fix32::Two());
        rig.RigOverflowTimerStarted.Raise(level, {rig});
        if (i == 1) rig.RigOverflowTimerBreached.Raise(level, {rig});
    }
    TakePicture({}, 0.4f);
}

void Exhibition::ShowSilos() {
    frame = Surface;
    const int tiers = TheLevel().MaxSiloTier() + 1;
    for (int i = 0; i < 2 * tiers; ++i) {
        auto silo = std::make_shared<Silo>(TheLevel(), GetPlace(i, 2 * tiers, 130), i);
        silo->Tier = i / 2;
        silo->Supply.Oil = Fix64(silo->OilStorage()) * (i % 2) * Fix64(Fix32(0.8f));
        Add<SiloScript>("silo", silo);
    }
    TakePicture();
    Clear();
    Level& level = TheLevel();
    int place = -100;
    for (int count = 0; count < 2 && place < 200; ++place) {
        Silo* silo = level.SiloFits(Fix32(place)) ? level.BuySilo(Fix32(place)) : nullptr;
        if (!silo) continue;
        ++count;
        while (!level.SiloIsMaxTier(*silo) && level.UpgradeSilo(*silo)) continue;
    }
    TakePicture("to-merge", 4);
}

void Exhibition::ShowSuperSilos() {
    frame = Surface;
    const Fix64 storage(TheLevel().Config().SuperSiloOilStorage);
    for (int i = 0; i < 3; ++i) {
        auto silo = std::make_shared<SuperSilo>(GetPlace(i, 3, 260), i);
        silo->Supply.Oil = storage * i / 2;
        Add<SuperSiloScript>("super_silo", silo);
    }
    TakePicture();
}

void Exhibition::ShowRefineries() {
    frame = Surface;
    const LevelConfig& rules = TheLevel().Config();
    using State = std::function<void(Refinery&)>;
    const State states[] = {
        [](Refinery&) {},
        [](Refinery& r) { r.Enabled = r.IsProducingPetrol = true; },
        [](Refinery& r) { r.Enabled = r.IsProducingPetrol = r.Boosted = true; },
        [](Refinery& r) { r.Enabled = r.IsEvaporatingWater = true; },
        [&](Refinery& r) {
            r.Enabled = r.IsOverheating = r.IsBurningOil = true;
            r.WaterSupply = Fix64();
            r.OverheatTimer = rules.RefineryOverheatTimer / 2;
        },
        [](Refinery& r) { r.HasExploded = r.IsLeakingOil = r.IsLeakingPetrol = r.IsLeakingWater = true; },
    };
    int count = 0;
    for (const State& state : states) {
        const Fix32 place = GetPlace(count++, static_cast<int>(std::size(states)), 130);
        auto refinery = std::make_shared<Refinery>(TheLevel(), place, 0);
        refinery->OilSupply = Fix64(rules.RefineryOilStorage) * Fix64(Fix32(0.7f));
        refinery->WaterSupply = Fix64(rules.RefineryWaterStorage) * Fix64(Fix32(0.5f));
        refinery->PetrolSupply = Fix64(rules.RefineryPetrolStorage) * Fix64(Fix32(0.3f));
        state(*refinery);
        Add<RefineryScript>("refinery", refinery);
    }
    TakePicture({}, 4);
}

void Exhibition::ShowWagons() {
    frame = {{-32, -3}, {38, 12}};
    Level& level = TheLevel();
    for (int tier = 0; tier <= level.MaxWagonTier(); ++tier) {
        level.Data().WagonTier = tier;
        int count = 0;
        const auto add = [&](WagonOperation operation, ResourceType product) {
            for (Company& company : level.Data().Companies) company.CurrentProduct = product;
            auto wagon = std::make_shared<Wagon>(level, GetPlace(count++, 5, 90));
            wagon->SetOperation(operation);
            const Fix64 load = Fix64(level.WagonOilStorage()) * Fix64(Fix32(0.7f));
            (product == ResourceType::Petrol ? wagon->Supply.Petrol : wagon->Supply.Oil) = load;
            Add<WagonScript>("wagon", wagon);
        };
        add(WagonOperation::Rig, ResourceType::Oil);
        for (const ResourceType product : {ResourceType::Oil, ResourceType::Petrol}) {
            for (const WagonOperation side : {WagonOperation::Left, WagonOperation::Right}) add(side, product);
        }
        TakePicture(std::to_string(tier));
        Clear();
        hand.Step(2);
    }
}

void Exhibition::ShowBuyers() {
    for (const auto& [name, product] :
         {std::pair{"oil", ResourceType::Oil}, std::pair{"petrol", ResourceType::Petrol}}) {
        for (Company& company : TheLevel().Data().Companies) {
            company.CurrentProduct = product;
            company.AllowProductSwitch = true;
            company.CompanyChangedProduct.Raise(TheLevel(), {company});
        }
        for (const float side : {-1.f, 1.f}) {
            frame = Engine::Rect::At({side * 42 - 18, -10}, {36, 32});
            TakePicture(std::string(name) + (side < 0 ? "-left" : "-right"));
        }
    }
}

void Exhibition::ShowDowsers() {
    frame = {{-20, -4}, {20, 10}};
    int count = 0;
    for (const int wait : {0, 1, 5, -1}) {
        auto dowser = std::make_shared<Dowser>(TheLevel(), GetPlace(count++, 4, 50));
        dowser->CurrentTimer = Fix32(std::max(wait, 0));
        dowser->Done = wait < 0;
        Add<DowserScript>("dowser", dowser);
    }
    TakePicture();
}

// --- Underground

constexpr Engine::Rect Underground{{-20, -20}, {20, 2}};

void Exhibition::ShowDiggers() {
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

void Exhibition::ShowScanners() {
    frame = {{-40, -42}, {40, 2}};
    for (const int place : {-200, 0, 200})
        TheLevel().CreateScanner_({Fix32(place), Fix32(160)}, Fix32(place + 200) / 100);
    for (const auto& scanner : TheLevel().Data().Scanners) {
        auto& circle = LevelScript::Of(*scene).GetNode().AddTemplate<ScannerGhostDrawer>("level/scanner");
        circle.GetNode().SetLayer("pipes");
        circle.GetNode().SetPosition(GushmereHelper::Of(*scene).ToWorldPosition(scanner->Position));
        circle.SetRadius(scanner->Radius.Float());
    }
    TakePicture();
}

void Exhibition::ShowFinds() {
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

void Exhibition::ShowGem() {
    frame = Underground;
    auto gem = std::make_shared<DeepModeGem>();
    gem->Position = {Fix32(0), Fix32(80)};
    Add<GemScript>("gem", gem);
    TakePicture();
}

// Above: each tier empty and with each thing that flows; below: wells from full to empty.
void Exhibition::ShowPipes() {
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

    // A hot joint makes the gas of its well grow.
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

void Exhibition::ShowEffects() {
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
    TakePicture({}, 0.4f);
}

}  // namespace Pictures
