/*
 * Keeps one fan of waves for each gas well that has a thermal ring of pipes. Level events and the
 * wells present at creation lead to `Show`, which orders the ring's joints and builds the fan
 * between them and the well. Each update gives all fans the same wave and hides those whose well
 * can't grow at the moment. The end of growth destroys the fan.
 */
#include <algorithm>
#include <cmath>
#include <map>

#include "client/foundation/looks/Palettes.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/heat/HeatExpansionEffect.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Returns the joints of a closed ring of pipes, in order.
static std::vector<const Elbow*> WalkRing(const std::vector<Pipe*>& pipes) {
    // Steps from pipe to pipe through shared joints, as the list itself need not be in order.
    // `pipes` must not be empty. For pipes AB, BC and CA that start at A, the walk takes CA, BC
    // and AB and returns C, B, A.
    std::vector<const Elbow*> ring;
    const Pipe* last = pipes.front();
    const Elbow* at = &last->StartElbow();
    for (size_t i = 0; i < pipes.size(); ++i) {
        const auto next = std::find_if(pipes.begin(), pipes.end(), [&](const Pipe* pipe) {
            return pipe != last && (&pipe->StartElbow() == at || &pipe->EndElbow() == at);
        });
        // If no other pipe meets this joint, the ring isn't closed and the joints found so far are
        // returned.
        if (next == pipes.end()) break;
        last = *next;
        at = &last->StartElbow() == at ? &last->EndElbow() : &last->StartElbow();
        ring.push_back(at);
    }
    return ring;
}

// Shows waves from a ring of closed pipes towards the gas well that grows inside it.
class ThermalExpansionEffects : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, effectSpeed, 1))

    void Created() override {
        Listen(GetLevel().ThermalGrowthFound, [this](Level&, const EventArgs::ThermalEventArgs& args) {
            PlaySound("level/thermal_started");
            Show(args.TargetWell);
        });
        // Growth that already exists gets its fan without the starting sound.
        Listen(GetLevel().ThermalGrowthExistingFound,
               [this](Level&, const EventArgs::ThermalEventArgs& args) { Show(args.TargetWell); });
        Listen(GetLevel().ThermalGrowthEnded, [this](Level&, const EventArgs::ThermalEndedEventArgs& args) {
            PlaySound("level/thermal_stopped");
            const auto fan = fans.find(&args.TargetWell);
            // A well without a ring never got a fan, so there may be nothing to remove.
            if (fan == fans.end()) return;
            if (fan->second) fan->second->Destroy();
            fans.erase(fan);
        });
        // When a level is continued, some wells are already growing.
        for (const Well& well : GetLevel().Data().Wells) Show(well);
    }

    void Update() override {
        const Palettes& palettes = *Palettes::Instance();
        const Effect wave =
            Effect::Wave(palettes.Get("level", "ThermalSeismicCenter"), palettes.Get("level", "ThermalSeismicEdge"),
                         palettes.Get("level", "ThermalSeismicWave"),
                         static_cast<float>(-std::fmod(GetClock().WorldTime * effectSpeed, 600.0)));
        for (auto& [well, fan] : fans) {
            if (!fan) continue;
            // Only hidden, so the fan can return without being built again.
            fan->SetActive(well->ThermalGrowthPossible());
            fan->Require<MeshGraphic>().Effect = wave;
        }
    }

private:
    void Show(const Well& well) {
        const std::vector<Pipe*>& pipes = GetLevelScript().Wells->Of(well).ThermalRing;
        if (pipes.empty()) return;
        // Creates an empty handle for a new well. A repeated call for the same well reuses its
        // node and graphic, and `MakeFan` clears the old mesh, so fans don't pile up.
        Handle<Node>& fan = fans[&well];
        if (!fan) fan = &GetNode().AddChild();
        fan->SetOpacity(0.55f);  // transparent, so that the well stays visible
        std::vector<Vec2> rim;
        for (const Elbow* elbow : WalkRing(pipes)) rim.push_back(ToWorld(elbow->Position));
        MeshGraphic* graphic = fan->Get<MeshGraphic>();
        if (!graphic) graphic = &fan->Add<MeshGraphic>();
        MakeFan(graphic->Mesh, ToWorld(well.Position), rim);
    }

    // Keyed by the well's address, so a well must stay in place in memory while it has an entry.
    std::map<const Well*, Handle<Node>> fans;
};
ENGINE_COMPONENT(ThermalExpansionEffects);

}  // namespace Gushmere::Client
