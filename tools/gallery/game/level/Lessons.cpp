#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/level/Pupil.hpp"
#include "tools/gallery/game/level/School.hpp"

namespace {

// Takes a picture of each message while a simulated player follows the lesson.
void ShowLesson(Gallery::Stage& stage, const SchoolYear& year) {
    year.Open();
    Engine::Hand hand(stage.App, 0.05f);  // fast enough for a double click
    Pupil pupil(stage.App, hand);
    int count = 0;
    pupil.Reads = [&](const std::string&) {
        hand.Wait(0.45f);  // waits until the pointing finger has come down
        stage.Save(std::to_string(++count));
    };
    for (int i = 0; i < 900 && (i == 0 || IsInLesson(stage.App)); ++i) {
        if (pupil.Act()) continue;
        hand.Wait(0.25f);
        if (year.Year != 2) continue;  // only the third lesson waits until the player has built a rig
        Gushmere::Level& level = *Gushmere::Client::LevelScript::Of(*stage.App.FindScene("level")).level;
        if (level.Data().Rigs.Empty()) level.BuyRig(Gushmere::Fix32(0));
    }
}

}  // namespace

PICTURES(lesson_first) { ShowLesson(stage, {}); }
PICTURES(lesson_second) { ShowLesson(stage, {1}); }
PICTURES(lesson_third) { ShowLesson(stage, {2}); }
PICTURES(lesson_fourth) { ShowLesson(stage, {5}); }
PICTURES(lesson_gas) { ShowLesson(stage, {15}); }
PICTURES(lesson_upgrades) {
    ShowLesson(stage, {22,
                       {"mole", "scanner", "wagon_2", "company_switch_left", "elbow_right", "mole_diamond", "mole_gas",
                        "mole_lava", "supersilo", "elbow_thermal"}});
}
PICTURES(lesson_upgrades_vantrel) {
    ShowLesson(stage, {22, {"mole_artefact", "heat_growth_1", "heat_conversion_1", "deal_right"}, "vantrel"});
}
PICTURES(lesson_upgrades_underground) {
    ShowLesson(stage, {3, {"mole_water", "refinery_booster", "water_drill_1"}, "underground"});
}
