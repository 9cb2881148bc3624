/*
 * Takes pictures of texts, hints, alarms and dialogs that come up only at certain moments of a
 * level. Each picture starts from PlayLevel and then brings the moment about by writing the
 * level's data or calling its methods. Where the moment needs simulated time, LessonSparks::Tick
 * gets a condition to reach. Waits of the hand before Save give the views time to show the change.
 */
#include "client/foundation/texts/Localization.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "tools/gallery/game/level/LessonSparks.hpp"
#include "tools/gallery/game/level/Played.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

// Several pipes hit rock at the same moment.
PICTURES(hit_rock) {
    Engine::Scene& scene = Gallery::PlayLevel(stage, "cliffs");
    const Engine::Color color = scene.GetApp().Resources.GetColor("ink");
    // Rises by 25 before each text is placed, so the three texts stand at -25, 0 and 25.
    int side = -50;
    for (const char* words :
         {"you_hit_a_soft_rock_refund", "you_hit_granite_refund", "you_hit_a_drillable_rock_refund"})
        ParticleManager::Of(scene).EmitTextParticle(Localization::GetString(words, {"amount", "¥40"}),
                                                    {Fix32(side += 25), Fix32(60)}, color, 0.4f);
    stage.Hand.Wait(0.5f);
    stage.Save();
}

PICTURES(buyer_changes) {
    Engine::Scene& scene = Gallery::PlayLevel(stage, "fertile", Gallery::SpringTick, Gallery::EnableOffers);
    Level& level = *LevelScript::Of(scene).level;
    Company& buyer = level.Data().Companies[1];
    buyer.AllowProductSwitch = true;
    level.SwitchCompanyProduct(buyer);
    stage.Hand.Wait(1);
    stage.Save("now");
    // Waits for the product itself to change, so "now" shows the start of the switch and "done"
    // its result.
    LessonSparks::Tick(level, [&] { return buyer.CurrentProduct == ResourceType::Petrol; });
    stage.Hand.Wait(1);
    stage.Save("done");
}

PICTURES(hint_refinery) {
    Engine::Scene& scene = Gallery::PlayLevel(stage, "fertile", Gallery::SpringTick, Gallery::EnableOffers);
    const Refinery& refinery = LessonSparks::BuildRefinery(*LevelScript::Of(scene).level);
    const Engine::Vec2 foot = GushmereHelper::Of(scene).ToWorldPosition({refinery.Position, Fix32(0)});
    // Has to be a std::string, as "hint_" + words would not compile with two character pointers.
    // Only the text's key gets the prefix, not the picture's name.
    for (const std::string words : {"rig_full_refinery", "refinery_dry"}) {
        HintBalloon::Of(scene).SayAt("hint_" + words, foot, 12);
        stage.Save(words);
    }
}

PICTURES(refinery_alarm) {
    Engine::Scene& scene = Gallery::PlayLevel(stage, "fertile", Gallery::SpringTick, Gallery::EnableOffers);
    Level& level = *LevelScript::Of(scene).level;
    Refinery& refinery = LessonSparks::BuildRefinery(level);
    level.SetRefineryEnabledState(refinery, true);
    LessonSparks::Tick(level, [&] { return refinery.IsOverheating && refinery.OverheatTimer > Fix32(1); });
    stage.Hand.Wait(0.3f);
    stage.Save("overheating");
    // Goes on with the same refinery, so the overheating picture has to be taken before this call.
    LessonSparks::Tick(level, [&] { return refinery.HasExploded; });
    stage.Hand.Wait(1);
    stage.Save("exploded");
}

// The dialog for giving back the land, with all costs and refunds.
PICTURES(give_back) {
    const auto rules = [](LevelConfig& rules) {
        rules.CompanyDealStart = Fix32(2000);
        rules.EarlyWithdrawalBonus = Fix32(500);
    };
    Engine::Scene& scene = Gallery::PlayLevel(stage, "fertile", Gallery::SpringTick, rules);
    Level& level = *LevelScript::Of(scene).level;
    level.CompanyTakeDeal(level.Data().Companies[0]);
    level.TakeLoan();
    for (Well& well : level.Data().Wells) well.Supply = {};
    MenuListener::Of(scene).OpenMenu("pauseMenu");
    stage.Hand.Wait(0.3f);
    // One level serves both pictures: a fine of 340 gives "left", one of 9000 gives "short". The
    // fine is written before the click that opens the dialog.
    for (const auto& [fine, state] : {std::pair(340, "left"), std::pair(9000, "short")}) {
        level.Stats->SpillageFine = Fix64(fine);
        stage.Hand.Click("endLevel");
        stage.Hand.Wait(0.5f);
        stage.Save(state);
        stage.ClosePopups();
        stage.Hand.Step(2);
    }
}

// Shows overflowing rigs that are as close to the buyers as the rules allow.
PICTURES(spilling) {
    Level& level = *LevelScript::Of(Gallery::PlayLevel(stage)).level;
    level.Data().Money = Fix64(9000);
    for (const int side : {-1, 1}) {
        // Moves inward by one unit until a rig fits: for side -1 from -330 to -329, -328 and so
        // on.
        Fix32 place(side * 330);
        while (!RigFits(level.Data(), level.Config(), place)) place = place - side;
        Rig& rig = *level.BuyRig(place);
        // The condition also refills the rig on every check, so oil taken away in between can't
        // keep it from spilling.
        LessonSparks::Tick(level, [&] {
            rig.Supply.Oil = Fix64(level.Config().RigOilCapacity);
            return rig.TotalSpillage > 0;
        });
    }
    stage.Hand.Wait(0.3f);
    stage.Save();
}
