/*
 * Plays a level, hands its replay to the clip panel and takes pictures of the chosen frame and of
 * the question before overwriting.
 */
#include "client/devtools/clips/ClipPanel.hpp"
#include "tools/gallery/game/devtools/Panels.hpp"
#include "tools/gallery/game/level/Played.hpp"

using namespace Gushmere::Client;

PICTURES(clip_maker) {
    Engine::Scene& scene = Gallery::PlayLevel(stage, "fertile", 900);
    auto& panel = Gallery::OpenPanel<ClipPanel>(stage, "Clip maker");
    panel.Maker->StoreReplay(*LevelScript::Of(scene).level);
    // Both saves need the same name, or the question doesn't appear.
    panel.Maker->FileName = "valve";
    panel.Maker->Options.CameraPosition = {6, -12};
    panel.Maker->Options.CameraZoom = 0.45f;
    panel.Maker->Options.StartTick = 500;
    stage.Hand.Step(2);
    stage.Save("frame");
    panel.Watch();
    stage.Hand.Step(30);
    panel.Maker->SaveReplay();  // saves a second time, to show the question about an existing name
    stage.Hand.Step(2);
    stage.Save("overwrite");
    // Stage::Clear closes scenes and popups but doesn't ask the panels to close.
    Panels::Begin().CloseAll();
}
