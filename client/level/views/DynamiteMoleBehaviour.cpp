/*
 * Shows a mole's way to its goal, the charge it leaves behind and the explosion. Update reads the
 * state of the dynamite in each frame and switches from the carried to the deposited charge, while
 * the Exploded event triggers the blast once. Both share `fuse`, the running sound: Update starts
 * it after the drop, and Explode stops it. The node goes once the mole is done and the charge has
 * exploded.
 */
#include "client/level/views/DynamiteMoleBehaviour.hpp"

#include <utility>

#include "client/level/CameraController.hpp"
#include "client/level/RequireInScene.hpp"
#include "client/level/ground/RockScript.hpp"
#include "client/level/views/Digging.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(DynamiteMoleBehaviour);

void DynamiteMoleBehaviour::Bound() {
    if (Shown().Done && Shown().DidExplosion) return GetNode().Destroy();
    Listen(Shown().Exploded, [this](Level&, const EventArgs::DynamiteExplodedEventArgs& args) { Explode(args); });
    charge->SetActive(false);
    targetIndicator->SetActive(GetLevel().IsDeepMode());
}

void DynamiteMoleBehaviour::Update() {
    const Dynamite& dynamite = Shown();
    if (dynamite.Done && dynamite.DidExplosion) return GetNode().Destroy();
    ShowDigging(GetNode(), *figure, ToWorld(dynamite.Position));
    targetIndicator->SetWorldPosition(ToWorld(dynamite.Goal));
    // Until the drop, the dynamite's highlight marks the mole's own position. Afterwards it stays
    // at the explosion target, and the other highlight follows the mole.
    if (!dynamite.DroppedOffDynamite) {
        groundHighLight->Hide();
        return groundHighLightDynamite->ShowAt(dynamite.Position);
    }
    figure->SetName("world/mole");
    figure->GetNode().SetActive(!dynamite.Done);
    targetIndicator->SetActive(false);
    dynamite.Done ? groundHighLight->Hide() : groundHighLight->ShowAt(dynamite.Position);
    charge->SetActive(!dynamite.DidExplosion);
    // Explode sets `fuse` to 0, so without this return the sound would start again after the
    // explosion.
    if (dynamite.DidExplosion) return groundHighLightDynamite->Hide();
    groundHighLightDynamite->ShowAt(dynamite.ExplosionTarget);
    charge->SetWorldPosition(ToWorld(dynamite.ExplosionTarget));
    Audio& audio = GetApp().Audio;
    if (!fuse && GetLevelScript().PlaySounds())
        fuse = audio.Play(audio.GetSound("level/dynamite_fuse"), {.Loops = true, .PlaysWhilePaused = false});
}

void DynamiteMoleBehaviour::Explode(const EventArgs::DynamiteExplodedEventArgs& args) {
    GetApp().Audio.Stop(std::exchange(fuse, 0));
    groundHighLightDynamite->Hide();
    charge->SetActive(false);
    const bool hitsRock = !args.AffectedRockWellIndices.empty();
    if (hitsRock) RequireInScene<RockScript>(GetScene(), "land/rocks").CreateMesh();
    // Rocks are rebuilt above even while a replay skips ahead, because that change lasts; the
    // effects below are only momentary.
    if (GetLevelScript().isReplaySkipping) return;
    Node& blast = GetNode().GetParent()->AddTemplate("level/explosion");  // inactive until its position is set
    blast.SetPosition(ToWorld(Shown().ExplosionTarget));
    blast.SetActive(true);
    CameraController::Of(GetScene()).ScreenShake(screenShakeIntensity);
    PlaySound(hitsRock ? "level/dynamite_hit_rock" : "level/dynamite_miss_rock");
    if (args.HitHardRock && !GetLevelScript().IsReplay())
        AchievementManager::Instance()->EarnAchievement("ach_hard_boom");
}

}  // namespace Gushmere::Client
