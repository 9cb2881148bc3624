/*
 * Loads a level through the game's own scene switcher and lets a scripted player bring it to a
 * given tick before a picture is taken. The hand-over must be filled before LoadLevel reads it.
 * The player's loop ticks the level directly, without waiting for frames.
 */
#include "tools/gallery/game/level/Played.hpp"

#include "client/app/LevelOptions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/content/Rules.hpp"
#include "core/player/ScriptedPlayer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace Gallery {

Engine::Scene& PlayLevel(Stage& stage, const std::string& province, int untilTick,
                         const std::function<void(LevelConfig&)>& change) {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.Reset();
    const bool isDeep = province == "deepmode";
    scenes.HandOver.LevelGenInput.reset();
    scenes.HandOver.DeepModeLevelGenInput.reset();
    if (isDeep) {
        scenes.HandOver.DeepModeLevelGenInput = MakeDeepModeInput(7);
    } else {
        scenes.HandOver.LevelGenInput = MakeLevelInput(7, province);
        scenes.HandOver.LevelGenInput->StartingMoney = 6000;
    }
    scenes.HandOver.LevelConfig = GetUsualRules(isDeep);
    // Comes after the usual rules are set, so that the caller's change has the last word, and
    // before the level is loaded.
    if (change) change(*scenes.HandOver.LevelConfig);
    scenes.HandOver.TenantLevelInput = TenantLevelInput{3};
    Engine::Scene& scene = scenes.LoadLevel();
    stage.Hand.Step(2);
    LevelScript& script = LevelScript::Of(scene);
    Level& level = *script.level;
    script.isReplaySkipping = true;
    PlayStyle style = *FindPlayStyle("sound");
    style.LeavesEarly = false;
    ScriptedPlayer player(level, style);
    // Stops early if the level is done. With untilTick 0 the player makes no move at all.
    while (level.Data().CurrentTick < untilTick && !level.Data().Done) {
        player.Play();
        level.DoTick();
    }
    script.isReplaySkipping = false;
    stage.Hand.Wait(0.8f);
    return scene;
}

void EnableOffers(LevelConfig& rules) {
    rules.RigDrillPrice = Fix32(300);
    rules.SuperSiloPrice = Fix32(500);
    rules.SiloConversionPrice = Fix32(400);
    rules.RefineryBoostProductionMultiplier = Fix32(2);
}

}  // namespace Gallery
