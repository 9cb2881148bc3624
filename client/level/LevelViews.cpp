#include "client/hud/UICompanyScript.hpp"
#include "client/level/LevelScript.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/views/ArtifactScript.hpp"
#include "client/level/views/BuriedViews.hpp"
#include "client/level/views/DowserScript.hpp"
#include "client/level/views/DynamiteMoleBehaviour.hpp"
#include "client/level/views/ElbowScript.hpp"
#include "client/level/views/MoleBehaviour.hpp"
#include "client/level/views/PipeScript.hpp"
#include "client/level/views/RefineryScript.hpp"
#include "client/level/views/RigScript.hpp"
#include "client/level/views/SiloScript.hpp"
#include "client/level/views/SuperSiloScript.hpp"
#include "client/level/views/WagonScript.hpp"
#include "client/level/views/WellScript.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/app/App.hpp"

// Which view shows what. A view's node is data/layouts/level/<name>.json.
namespace Gushmere::Client {

// A view for each object that is there.
template <class View, class List>
void LevelScript::Show(std::string_view layout, List& objects) {
    for (auto& object : objects) GetNode().AddTemplate<View>("level/" + std::string(layout)).Bind(object);
}

// And for each that joins them, with a sound.
template <class View, class List, class Event>
void LevelScript::Show(std::string_view layout, List& objects, Event& added, const char* sound) {
    Show<View>(layout, objects);
    Listen(added, [this, layout = std::string(layout), &objects, sound, shown = objects.Count()]() mutable {
        for (; shown < objects.Count(); ++shown) {
            GetNode().AddTemplate<View>("level/" + layout).Bind(objects[shown]);
            if (sound) PlaySound(sound);
        }
    });
}

void LevelScript::CreateViews() {
    LevelData& data = level->Data();
    Show<WellScript>("well", data.Wells);
    Show<ArtifactScript>("artifact", data.Artifacts);
    Show<DiamondScript>("diamond", data.Diamonds);
    Show<GemScript>("gem", data.DeepModeGems);
    Show<PipeScript>("pipe", data.Pipes, level->PipeCreated);
    Show<ElbowScript>("elbow", data.Elbows, level->ElbowCreated);
    Show<DowserScript>("dowser", data.Dowsers, level->DowserBought, "level/dowser_placed");
    Show<MoleBehaviour>("mole", data.Moles, level->MoleCreated, "level/mole_placed");
    Show<DynamiteMoleBehaviour>("dynamite_mole", data.Dynamite, level->DynamiteCreated, "level/dynamite_placed");
    Show<RigScript>("rig", data.Rigs, level->RigBought, "level/rig_placed");
    Show<SiloScript>("silo", data.Silos, level->SiloBought, "level/silo_placed");
    Show<SuperSiloScript>("super_silo", data.SuperSilos, level->SuperSiloBought, "level/super_silo_placed");
    Show<RefineryScript>("refinery", data.Refineries, level->RefineryCreated, "level/silo_placed");
    Show<WagonScript>("wagon", data.Wagons, level->WagonBought, "level/wagon_placed");
    Show<UICompanyScript>("company", data.Companies);
    Listen(level->WagonsUpgraded, [this] { PlaySound("level/wagons_upgraded"); });
    Listen(level->CheckpointReached, [this](Level&, const EventArgs::CheckpointEventArgs& args) {
        if (args.Checkpoint > 9 && !IsReplay()) AchievementManager::Instance()->EarnAchievement("ach_1000_deep");
        GetApp().Audio.Play(
            GetApp().Audio.GetSound("level/checkpoint_reached"));  // heard even if the way there is skipped
        const Pipe* deepest = nullptr;
        for (const Pipe& pipe : level->Data().Pipes) {
            if (!pipe.Done && !pipe.Destroyed && (!deepest || pipe.DrillPosition().J > deepest->DrillPosition().J))
                deepest = &pipe;
        }
        if (!deepest) return;
        ParticleManager::Of(GetScene())
            .EmitRefund(level->Config().DeepModeLayerReward.Double(), deepest->DrillPosition());
    });
}

}  // namespace Gushmere::Client
