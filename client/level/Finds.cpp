#include "client/level/Finds.hpp"

#include "client/level/pipes/MissedOil.hpp"

namespace Gushmere::Client {
namespace {

constexpr int AtFind = 50;     // of a find: who holds a rig there means it
constexpr int Farthest = 200;  // beside it

}  // namespace

std::optional<Find> FindNearest(const Level& level, Fix32 i) {
    const LevelData& data = level.Data();
    std::optional<Find> nearest;
    const auto consider = [&](int number, Fix32 mark) {
        const bool isNearer = !nearest || Fix32::Abs(mark - i) < Fix32::Abs(nearest->Mark - i);
        if (isNearer && !HasJoint(data, number)) nearest = {&data.Wells[number], mark};
    };
    for (const Dowser& dowser : data.Dowsers) {
        if (dowser.Done && dowser.TargetWellIndex >= 0) consider(dowser.TargetWellIndex, dowser.Position);
    }
    for (int number = 0; number < data.Wells.Count(); ++number) {
        const Well& well = data.Wells[number];
        if (well.Supply.Oil > 0 && !data.Ground.FogAt(well.Position)) consider(number, well.Position.I);
    }
    return nearest;
}

std::optional<Fix32> FindRoom(Fix32 wanted, int farthest, const std::function<bool(Fix32)>& fits) {
    for (int away = 0; away <= farthest; ++away) {
        for (const Fix32 place : {wanted - away, wanted + away}) {
            if (fits(place)) return place;
        }
    }
    return {};
}

Fix32 FindRigSite(const Level& level, Fix32 i) {
    const auto fits = [&](Fix32 place) { return RigFits(level.Data(), level.Config(), place); };
    if (fits(i)) return i;
    const auto find = FindNearest(level, i);
    if (!find || Fix32::Abs(find->Mark - i) > AtFind) return i;
    return FindRoom(find->Mark, Farthest, fits).value_or(i);
}

std::optional<Find> FindOf(const Level& level, const Rig& rig) {
    const auto find = FindNearest(level, rig.Position);
    const Fix32 away = find ? Fix32::Abs(find->Mark - rig.Position) : Fix32(Farthest);
    return away <= AtFind || (away < Farthest && StandsAside(level, rig, *find)) ? find : std::nullopt;
}

bool StandsAside(const Level& level, const Rig& rig, const Find& find) {
    const LevelConfig& rules = level.Config();
    return Fix32::Abs(find.Oil->Position.I - rig.Position) >= find.Oil->Radius &&
           !BuildingFits(level.Data(), rules, find.Mark, rules.RigHalfWidth, &rig);
}

}  // namespace Gushmere::Client
