#include "client/level/pipes/MissedOil.hpp"

#include <algorithm>

namespace Gushmere::Client {

constexpr int Beside = 25;  // a pipe that ends this close to a well was probably meant to reach it

// Returns the point between `from` and `to` that is nearest to `place`.
static GamePosition FindNearest(GamePosition from, GamePosition to, GamePosition place) {
    const GamePosition way = to - from, gone = place - from;
    const float length = way.I.Float() * way.I.Float() + way.J.Float() * way.J.Float();
    const float along = gone.I.Float() * way.I.Float() + gone.J.Float() * way.J.Float();
    return from + way * Fix32(length > 0 ? std::clamp(along / length, 0.f, 1.f) : 0.f);
}

bool HasJoint(const LevelData& data, int well) {
    return std::any_of(data.Elbows.begin(), data.Elbows.end(),
                       [&](const Elbow& elbow) { return !elbow.Destroyed && elbow.WellIndex == well; });
}

MissedOil MissedOil::Find(LevelData& data, Well& well, GamePosition from, GamePosition to) {
    if (well.Supply.Oil <= 0 || WellAt(data, to) == &well) return {};
    const GamePosition nearest = FindNearest(from, to, well.Position);
    if (WellAt(data, nearest) == &well && !data.Ground.FogAt(nearest)) return {&well, false};
    const Fix32 distance = to.DistanceTo(well.Position);
    if (WellAt(data, to) || distance > well.Radius + Beside || distance <= Fix32::Zero()) return {};
    const GamePosition rim = well.Position + (to - well.Position) * (well.Radius * Fix32(0.8f) / distance);
    return data.Ground.FogAt(rim) ? MissedOil{} : MissedOil{&well, true};
}

MissedOil MissedOil::Find(LevelData& data, GamePosition from, GamePosition to) {
    for (int number = 0; number < data.Wells.Count(); ++number) {
        if (HasJoint(data, number)) continue;
        if (const MissedOil missed = Find(data, data.Wells[number], from, to)) return missed;
    }
    return {};
}

}  // namespace Gushmere::Client
