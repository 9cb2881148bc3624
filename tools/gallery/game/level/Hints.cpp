/*
 * Takes pictures of the hints that help a player in a level, and of planned pipes. The first sets
 * call the balloon and the planner directly with places from the running level. The last two build
 * up a situation instead: a rig near an oil well, whose pipe is planned to different ends and then
 * really drilled, and a find on a guided land.
 */
#include "client/foundation/texts/Localization.hpp"
#include "client/level/Finds.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/hints/LevelHints.hpp"
#include "client/level/pipes/MissedOil.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "tools/gallery/game/level/Played.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

PICTURES(hint) {
    Engine::Scene& scene = Gallery::PlayLevel(stage);
    Level& level = *LevelScript::Of(scene).level;
    HintBalloon& balloon = HintBalloon::Of(scene);
    // Takes the elbow of the newest rig and the first elbow of the level, so the played level must
    // have at least one rig.
    Elbow &foot = level.Data().Rigs[level.Data().Rigs.Count() - 1].Elbow(), &inlet = level.Data().Elbows[0];
    LevelHints::Of(scene).Explain(foot);
    stage.Hand.Wait(0.8f);
    stage.Save("drag");
    LevelHints::Of(scene).Explain(inlet);
    stage.Save("inlet");
    balloon.ShowHintBelow("hint_fast_forward", *scene.Find("hud/fastForward"));
    stage.Save("fast_forward");
    const Well& well = level.Data().Wells[0];
    const GushmereHelper& places = GushmereHelper::Of(scene);
    for (const std::string state : {"well_passed", "well_waits"}) {
        // The distance from the well is its radius, converted from the level's units to those of
        // the world.
        balloon.SayAt("hint_" + state, places.ToWorldPosition(well.Position),
                      well.Radius.Float() * places.WorldScale());
        stage.Save(state);
    }
    for (const std::string state : {"broke", "broke_without_loan"}) {
        balloon.ShowPermanentHint("hint_" + state);
        stage.Save(state);
    }
    balloon.SayAt("hint_idle_wagons", places.ToWorldPosition({level.Data().Companies[0].Position, Fix32()}), 0.5f);
    stage.Save("idle_wagons");
    const std::string date = Localization::GetString("date_3_short", {"daynumber", "31"});
    for (const std::string state : {"lease", "lease_last_month"}) {
        balloon.Announce(Localization::GetString("hint_" + state, {"date", date}));
        stage.Save(state);
    }
    balloon.Announce(Localization::GetString("hint_lease_over"));
    stage.Save("lease_over");
    // Hides the last announcement, so that it doesn't cover the planned pipe.
    balloon.Hide();
    // Looks for the first intact joint from which a pipe to the inlet is allowed, and shows only
    // that plan.
    for (Elbow& joint : level.Data().Elbows) {
        const PipePlan plan = PipePlan::Make(level, joint, inlet.Position);
        if (joint.Destroyed || plan.Refusal) continue;
        PipePlanner::Of(scene).Show(plan, joint);
        break;
    }
    stage.Save("to_inlet");
}

PICTURES(hint_numbers) {
    Engine::Scene& scene = Gallery::PlayLevel(stage);
    HintBalloon& balloon = HintBalloon::Of(scene);
    const GamePosition rig{LevelScript::Of(scene).level->Data().Rigs[0].Position, Fix32(0)};
    // The list alternates between a name and its value. One set serves all three hints, each of
    // which may use just some of the names.
    const Localization::Values values{
        "days",  "62",   "date",      Localization::GetString("date_12_short", {"daynumber", "31"}),
        "count", "12",   "who",       Localization::GetString("guy_name_short_edward"),
        "year",  "1906", "invention", Localization::GetString("invention_name_mole_diamond")};
    for (const std::string state : {"hoard", "rig_full_wagons", "mole_untaught_yet"}) {
        const Engine::Vec2 place =
            state == "hoard" ? Engine::Vec2{-40, 0} : GushmereHelper::Of(scene).ToWorldPosition(rig);
        balloon.ShowTextAt(Localization::GetStringWithOptionalValues("hint_" + state, values), place, 2);
        stage.Save(state);
    }
    balloon.ShowHintBelow("hint_first_rig", *scene.Find("hud/buying/buyRig"));
    stage.Save("first_rig");
}

// Shows a planned pipe that ends in unexplored ground, in oil, beside the oil and beyond it. The last picture shows the
// hint about a pipe that ends beside the oil.
PICTURES(planned_pipe) {
    Engine::Scene& scene = Gallery::PlayLevel(stage, "fertile", 1);
    Level& level = *LevelScript::Of(scene).level;
    LevelData& data = level.Data();
    stage.App.Preferences.SetInt("Hints.Wells", 0);  // as if the hint had never been shown
    // Searches for the first well that holds oil and has no joint in it yet. The search has no end
    // of its own, so the level must contain such a well.
    int number = 0;
    while (data.Wells[number].Supply.Oil <= 0 || HasJoint(data, number)) ++number;
    Well& well = data.Wells[number];
    // Uncovers the ground around the well, because the pictures after the first need a well that
    // has been explored.
    data.Ground.UncoverSquare(well.Position, Fix32(200), Fix32(200), Fix32(1000));
    // Starts right above the well and moves towards the middle of the land in steps of five until
    // a rig fits, for example from 112 to 107 and 102.
    Fix32 place = well.Position.I;
    while (!RigFits(data, level.Config(), place)) place = place + (place > 0 ? -5 : 5);
    data.Money = Fix64(5000);
    Rig& rig = *level.BuyRig(place);
    stage.App.Preferences.SetInt("Hints.PipeEnds", 0);
    // Lies 250 towards the other side of the land, away from the ground that was uncovered around
    // the well.
    const GamePosition dark = rig.Elbow().Position + GamePosition(Fix32(place > 0 ? -250 : 250), Fix32(60));
    PipePlanner::Of(scene).Show(PipePlan::Make(level, rig.Elbow(), dark), rig.Elbow());
    stage.Save("dark");
    const GamePosition way = well.Position - rig.Elbow().Position;
    const Fix32 length = way.Length();
    // Plans a pipe on the line from the rig through the well's centre, ending `beyond` units past
    // it. With a length of 100 and `beyond` 10 the way is scaled by 1.1; a negative value stops
    // short of the centre.
    const auto plan = [&](Fix32 beyond, const char* state) {
        const GamePosition end = rig.Elbow().Position + way * ((length + beyond) / length);
        PipePlanner::Of(scene).Show(PipePlan::Make(level, rig.Elbow(), end), rig.Elbow());
        stage.Save(state);
        return end;
    };
    plan(Fix32(0), "reaches");
    // Ends five units past the far edge of the well.
    plan(well.Radius + 5, "through");
    // Ends five units before the near edge, so the pipe misses the oil. This end is kept for the
    // real pipe below.
    const GamePosition end = plan(-well.Radius - 5, "beside");
    PipePlanner::Of(scene).Hide();
    // The plan is hidden first, then the same pipe is bought and the level runs until it is
    // finished, which is when the hint about its end can appear.
    Pipe& pipe = *level.BuyPipe(rig.Elbow(), end);
    while (!pipe.Done) level.DoTick();
    stage.Hand.Step(3);
    stage.Save("told");
}

// A dowser's find on a guided land, where marks lead to the oil: with a rig in hand, and after it was built.
PICTURES(find) {
    Engine::Scene& scene = Gallery::PlayLevel(stage, "fertile", 1);
    LevelScript::Of(scene).IsGuided = true;
    // The nearest find is measured from the middle of the land. The result is used directly, so
    // the land must have one.
    const Fix32 mark = FindNearest(*LevelScript::Of(scene).level, Fix32(0))->Mark;
    // Depth counts downwards, so -10 is a little above the ground.
    const Engine::Vec2 place = GushmereHelper::Of(scene).ToWorldPosition({mark, Fix32(-10)});
    stage.Hand.Click("buyRig");
    // The rig is only held over the place here. The click that builds it comes after the first
    // picture.
    stage.Hand.Move(stage.Hand.ToPixels(place));
    stage.Hand.Wait(0.5f);
    stage.Save("in_hand");
    stage.Hand.Click(place);
    stage.Hand.Wait(1);
    stage.Save("built");
}
