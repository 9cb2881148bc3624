/*
 * Shows a level's buildings, wagons, buyers and dowsers in their various states. Each OBJECTS body
 * runs twice, for fertile and for snow, in a newly loaded level. Some rows create objects, write a
 * state into them and hand them to Add; others buy from the level or use what it already holds,
 * and raise events by hand after writing a state directly. A body sets frame before TakePicture,
 * and Clear removes the added views before the same level shows another set.
 */
#include <algorithm>

#include "client/level/views/DowserScript.hpp"
#include "client/level/views/RefineryScript.hpp"
#include "client/level/views/SiloScript.hpp"
#include "client/level/views/SuperSiloScript.hpp"
#include "client/level/views/WagonScript.hpp"
#include "tools/gallery/game/level/Objects.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

// With 3 speed tiers this makes 6 rigs with 0, 1, 2, 3, 3 and 3 upgrades. The fourth also gets the
// drill, and the last two are made to overflow. BuyRig can return null, which leaves a gap in the
// row.
OBJECTS(rigs, .Kinds = {"rig"}, .Rules = Gallery::EnableOffers) {
    frame = Surface;
    Level& level = TheLevel();
    const int tiers = level.Config().RigSpeedPrice.Count();
    for (int i = 0; i < tiers + 3; ++i) {
        Rig* rig = level.BuyRig(GetPlace(i, tiers + 3, 140));
        for (int tier = 0; rig && tier < std::min(i, tiers); ++tier) level.UpgradeRigSpeed(*rig);
        if (rig && i == tiers) level.UpgradeRigDrill(*rig);
    }
    GetHand().Wait(4);  // waits until the flying prices have disappeared
    for (int i = 1; i < 3 && level.Data().Rigs.Count() > i; ++i) {
        Rig& rig = level.Data().Rigs[level.Data().Rigs.Count() - i];
        rig.Supply.Oil = Fix64(level.Config().RigOilCapacity) * 4;
        // The last rig has the full timer and is breached as well; the one before it has half the
        // timer and has only begun to overflow.
        rig.OverflowTimer = level.Config().RigTimer / (i == 1 ? Fix32::One() : Fix32::Two());
        rig.RigOverflowTimerStarted.Raise(level, {rig});
        if (i == 1) rig.RigOverflowTimerBreached.Raise(level, {rig});
    }
    TakePicture({}, 0.4f);
}

OBJECTS(silos, .Kinds = {"silo", "merge_button"}, .Rules = Gallery::EnableOffers) {
    frame = Surface;
    const int tiers = MaxSiloTier(TheLevel().Config()) + 1;
    for (int i = 0; i < 2 * tiers; ++i) {
        auto silo = std::make_shared<Silo>(TheLevel(), GetPlace(i, 2 * tiers, 130), i);
        // Each tier has two silos, an empty one and one filled to 80%: number 5 has tier 2 and is
        // filled.
        silo->Tier = i / 2;
        silo->Supply.Oil = Fix64(silo->OilStorage()) * (i % 2) * Fix64(Fix32(0.8f));
        Add<SiloScript>("silo", silo);
    }
    TakePicture();
    Clear();
    Level& level = TheLevel();
    int place = -100;
    // Tries each position from -100 to 199 until two silos are bought, so the second stands at the
    // next place that fits after the first. Each is upgraded as far as the level permits.
    for (int count = 0; count < 2 && place < 200; ++place) {
        Silo* silo = SiloFits(level.Data(), level.Config(), Fix32(place)) ? level.BuySilo(Fix32(place)) : nullptr;
        if (!silo) continue;
        ++count;
        while (!SiloIsMaxTier(level.Config(), *silo) && level.UpgradeSilo(*silo)) continue;
    }
    TakePicture("to-merge", 4);
}

OBJECTS(super_silos, .Kinds = {"super_silo"}) {
    frame = Surface;
    const Fix64 storage(TheLevel().Config().SuperSiloOilStorage);
    for (int i = 0; i < 3; ++i) {
        auto silo = std::make_shared<SuperSilo>(GetPlace(i, 3, 260), i);
        // Empty, half full and full for i = 0, 1 and 2.
        silo->Supply.Oil = storage * i / 2;
        Add<SuperSiloScript>("super_silo", silo);
    }
    TakePicture();
}

OBJECTS(refineries, .Kinds = {"refinery"}, .Rules = Gallery::EnableOffers) {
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
        // Runs after the supplies are filled, so that the overheating state can empty the water
        // again.
        state(*refinery);
        Add<RefineryScript>("refinery", refinery);
    }
    TakePicture({}, 4);
}

OBJECTS(wagons, .Kinds = {"wagon"}) {
    frame = {{-32, -3}, {38, 12}};
    Level& level = TheLevel();
    for (int tier = 0; tier <= MaxWagonTier(level.Config()); ++tier) {
        // Set before the wagons are made, because their load is 70% of the storage that
        // WagonOilStorage works out from the level's data.
        level.Data().WagonTier = tier;
        int count = 0;
        const auto add = [&](WagonOperation operation, ResourceType product) {
            for (Company& company : level.Data().Companies) company.CurrentProduct = product;
            auto wagon = std::make_shared<Wagon>(level, GetPlace(count++, 5, 90));
            wagon->SetOperation(operation);
            const Fix64 load = Fix64(WagonOilStorage(level.Data(), level.Config())) * Fix64(Fix32(0.7f));
            (product == ResourceType::Petrol ? wagon->Supply.Petrol : wagon->Supply.Oil) = load;
            Add<WagonScript>("wagon", wagon);
        };
        // Five wagons per tier: one with the operation Rig, then left and right with oil, then
        // left and right with petrol.
        add(WagonOperation::Rig, ResourceType::Oil);
        for (const ResourceType product : {ResourceType::Oil, ResourceType::Petrol}) {
            for (const WagonOperation side : {WagonOperation::Left, WagonOperation::Right}) add(side, product);
        }
        TakePicture(std::to_string(tier));
        Clear();
        GetHand().Step(2);
    }
}

// ShowsLand keeps the level's own views visible, which this row needs: the buyers come with the
// level and aren't created through Add.
OBJECTS(buyers, .Kinds = {"company", "wagon_count"}, .ShowsLand = true) {
    for (const auto& [name, product] :
         {std::pair{"oil", ResourceType::Oil}, std::pair{"petrol", ResourceType::Petrol}}) {
        for (Company& company : TheLevel().Data().Companies) {
            company.CurrentProduct = product;
            company.AllowProductSwitch = true;
            company.CompanyChangedProduct.Raise(TheLevel(), {company});
        }
        for (const float side : {-1.f, 1.f}) {
            // Each picture is centred on a side's 42: the two span -60 to -24 and 24 to 60.
            frame = Engine::Rect::At({side * 42 - 18, -10}, {36, 32});
            TakePicture(std::string(name) + (side < 0 ? "-left" : "-right"));
        }
    }
    Level& level = TheLevel();
    // Places a rig so close to each buyer that the buyer stands behind the counter.
    for (const Company& buyer : level.Data().Companies) {
        // Leaves 5 units between the edges of buyer and rig. The rig goes on the side toward the
        // middle, so a buyer at a positive position gets it at a smaller one.
        const Fix32 beside = level.Config().CompanyHalfWidth + level.Config().RigHalfWidth + 5;
        level.BuyRig(buyer.Position + (buyer.Position > 0 ? -beside : beside));
    }
    GetHand().Wait(4);  // waits until the flying prices have disappeared
    for (Rig& rig : level.Data().Rigs) {
        rig.Supply.Oil = Fix64(level.Config().RigOilCapacity) * 4;
        rig.OverflowTimer = level.Config().RigTimer / 2;  // keeps the rig overflowing
        rig.RigOverflowTimerStarted.Raise(level, {rig});
        rig.RigOverflowTimerBreached.Raise(level, {rig});
    }
    frame = Surface;
    TakePicture("spilling", 0.4f);
}

OBJECTS(dowsers, .Kinds = {"dowser", "opening_sign"}) {
    frame = {{-20, -4}, {20, 10}};
    int count = 0;
    // The values 0, 1 and 5 go into the timer; -1 marks a dowser that is done, with its timer at
    // 0.
    for (const int wait : {0, 1, 5, -1}) {
        auto dowser = std::make_shared<Dowser>(TheLevel(), GetPlace(count++, 4, 50));
        dowser->Waypoints = {dowser->Position};
        dowser->CurrentTimer = Fix32(std::max(wait, 0));
        dowser->Done = wait < 0;
        Add<DowserScript>("dowser", dowser);
    }
    TakePicture();
    Clear();
    frame = Underground;
    // Placed without Add, because no game object is bound to the sign.
    auto& sign = LevelScript::Of(*scene).GetNode().AddTemplate<OpeningSign>("level/opening_sign");
    sign.ShowAt({Fix32(0), Fix32(220)});
    TakePicture("closed");
}
