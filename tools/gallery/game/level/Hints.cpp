#include "client/foundation/texts/Localization.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/hints/LevelHints.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "tools/gallery/game/level/Played.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

PICTURES(hint) {
    Engine::Scene& scene = Gallery::PlayLevel(stage);
    Level& level = *LevelScript::Of(scene).level;
    HintBalloon& balloon = HintBalloon::Of(scene);
    Elbow &foot = level.Data().Rigs[level.Data().Rigs.Count() - 1].Elbow(), &inlet = level.Data().Elbows[0];
    LevelHints::Of(scene).Explain(foot);
    stage.Hand.Wait(0.8f);
    stage.Save("drag");
    LevelHints::Of(scene).Explain(inlet);
    stage.Save("inlet");
    balloon.SayUnder("hint_fast_forward", *scene.Find("hud/fastForward"));
    stage.Save("fast_forward");
    const Well& well = level.Data().Wells[0];
    const GushmereHelper& places = GushmereHelper::Of(scene);
    for (const std::string state : {"well_passed", "well_waits"}) {
        balloon.SayAt("hint_" + state, places.ToWorldPosition(well.Position),
                      well.Radius.Float() * places.WorldScale());
        stage.Save(state);
    }
    for (const std::string state : {"broke", "broke_without_loan"}) {
        balloon.SayInSky("hint_" + state);
        stage.Save(state);
    }
    balloon.SayAt("hint_idle_wagons", {-40, 0}, 0.5f);
    stage.Save("idle_wagons");
    const std::string date = Localization::GetString("date_3_short", {"daynumber", "31"});
    for (const std::string state : {"lease", "lease_last_month"}) {
        balloon.Announce(Localization::GetString("hint_" + state, {"date", date}));
        stage.Save(state);
    }
    balloon.Announce(Localization::GetString("hint_lease_over"));
    stage.Save("lease_over");
    balloon.Hide();
    for (Elbow& joint : level.Data().Elbows) {
        const PipePlan plan = PipePlan::Make(level, joint, inlet.Position);
        if (joint.Destroyed || plan.Refusal) continue;
        PipePlanner::Of(scene).Show(plan, joint);
        break;
    }
    stage.Save("to_inlet");
}
