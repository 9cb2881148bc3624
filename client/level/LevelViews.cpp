#include "client/level/LevelView.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/motion/Entrance.hpp"
#include "engine/motion/Particles.hpp"

// Connects each kind of object with its layout data/layouts/level/<name>.json. The layout names the component that
// displays the object.
namespace Gushmere::Client {

// Lets a building that the player has just bought rise from the ground, in a cloud of dust. Other objects have no
// Entrance.
static void Rise(Engine::Node& building) {
    auto* entrance = building.Get<Engine::Entrance>();
    if (entrance) entrance->Play();
    if (!entrance || !entrance->IsPlaying()) return;
    auto& dust = building.GetParent()->AddTemplate<Engine::Particles>("effects/building_dust");
    dust.GetNode().SetPosition(building.GetPosition());
    dust.Play();
}

template <class T>
void LevelScript::AddView(std::string_view layout, T& object) {
    GetNode().AddTemplate<LevelView<T>>("level/" + std::string(layout)).Bind(object);
}

// Creates a view for each existing object.
template <class List>
void LevelScript::Show(std::string_view layout, List& objects) {
    for (auto& object : objects) AddView(layout, object);
}

// Creates a view for each existing object, and for each object that is added later. Only added objects play the sound,
// and rise from the ground if they are buildings.
template <class List, class Event>
void LevelScript::Show(std::string_view layout, List& objects, Event& added, const char* sound) {
    Show(layout, objects);
    Listen(added, [this, layout = std::string(layout), &objects, sound, shown = objects.Count()]() mutable {
        for (; shown < objects.Count(); ++shown) {
            AddView(layout, objects[shown]);
            if (!isReplaySkipping) Rise(GetNode().GetChild(GetNode().ChildCount() - 1));
            if (sound) PlaySound(sound);
        }
    });
}

void LevelScript::CreateViews() {
    LevelData& data = level->Data();
    Show("well", data.Wells);
    Show("artifact", data.Artifacts);
    Show("diamond", data.Diamonds);
    Show("gem", data.DeepModeGems);
    Show("pipe", data.Pipes, level->PipeCreated);
    Show("elbow", data.Elbows, level->ElbowCreated);
    Show("dowser", data.Dowsers, level->DowserBought, "level/dowser_placed");
    Show("mole", data.Moles, level->MoleCreated, "level/mole_placed");
    Show("dynamite_mole", data.Dynamite, level->DynamiteCreated, "level/mole_placed");
    Show("rig", data.Rigs, level->RigBought, "level/rig_placed");
    Show("silo", data.Silos, level->SiloBought, "level/silo_placed");
    Show("super_silo", data.SuperSilos, level->SuperSiloBought, "level/super_silo_placed");
    Show("refinery", data.Refineries, level->RefineryCreated, "level/silo_placed");
    Show("wagon", data.Wagons, level->WagonBought, "level/wagon_placed");
    Show("company", data.Companies);
    Listen(level->WagonsUpgraded, [this] { PlaySound("level/wagons_upgraded"); });
    Listen(level->CheckpointReached, [this](Level&, const auto& args) { CelebrateCheckpoint(args.Checkpoint); });
}

void LevelScript::CelebrateCheckpoint(int checkpoint) {
    if (checkpoint >= 10 && !IsReplay()) AchievementManager::Instance()->EarnAchievement("ach_1000_deep");
    // Also plays while ticks are skipped, but only once for all checkpoints among them.
    Engine::Audio& audio = GetApp().Audio;
    if (!audio.IsPlaying(checkpointVoice)) checkpointVoice = audio.Play(audio.GetSound("level/checkpoint_reached"));
    const Pipe* deepest = nullptr;
    for (const Pipe& pipe : level->Data().Pipes) {
        if (!pipe.Done && !pipe.Destroyed && (!deepest || pipe.DrillPosition().J > deepest->DrillPosition().J))
            deepest = &pipe;
    }
    if (!deepest) return;
    ParticleManager::Of(GetScene()).EmitRefund(level->Config().DeepModeLayerReward.Double(), deepest->DrillPosition());
}

}  // namespace Gushmere::Client
