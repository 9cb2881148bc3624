#include "client/level/Finds.hpp"

#include <algorithm>

#include "client/foundation/texts/Localization.hpp"
#include "client/level/ground/ClosedGround.hpp"
#include "client/level/pipes/MissedOil.hpp"

namespace Gushmere::Client {
namespace {

constexpr int AtFind = 50;     // of a find: who holds a rig there means it
constexpr int Farthest = 200;  // beside it

std::optional<Find> FindNearest(const Level& level, Fix32 i, Fix32 deepest) {
    const LevelData& data = level.Data();
    std::optional<Find> nearest;
    const auto consider = [&](int number, Fix32 mark) {
        const bool isNearer = !nearest || Fix32::Abs(mark - i) < Fix32::Abs(nearest->Mark - i);
        const bool isOpen = data.Wells[number].Position.J <= deepest;
        if (isNearer && isOpen && !HasJoint(data, number)) nearest = {&data.Wells[number], mark};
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

}  // namespace

std::optional<Find> FindNearest(const Level& level, Fix32 i) {
    return FindNearest(level, i, level.Config().LevelHeight);
}

std::optional<Find> FindNearestOpen(const Level& level, Fix32 i) {
    return FindNearest(level, i, level.Data().CurrentGroundHeight);
}

std::string ExplainNoFind(const Level& level) {
    const LevelData& data = level.Data();
    const Fix32 deepest = level.Config().DowserMaxSearchDepthFactor * level.Config().LevelHeight;
    bool isTaken = false;
    for (int number = 0; number < data.Wells.Count(); ++number) {
        const Well& well = data.Wells[number];
        if (well.Supply.Oil <= 0 || HasJoint(data, number)) continue;
        // What the player doesn't see either stays hidden.
        if (well.Position.J > deepest && !data.Ground.FogAt(well.Position))
            return Localization::GetString("dowser_found_deep");
        isTaken |= std::ranges::any_of(data.Dowsers, [&](const Dowser& one) { return one.TargetWellIndex == number; });
    }
    const std::string words = Localization::GetString(isTaken ? "dowser_found_taken" : "dowser_found_nothing");
    if (deepest <= data.CurrentGroundHeight || !OpensDuringLease(level, deepest)) return words;
    return words + "\n" + Localization::GetString("dowser_deeper_ground", {"date", FormatOpeningDay(level, deepest)});
}

std::optional<Fix32> FindRoom(Fix32 wanted, Fix32 farthest, const std::function<bool(Fix32)>& fits, Fix32 margin) {
    const auto hasRoom = [&](Fix32 place, Fix32 beside) {
        return fits(place) && (beside == Fix32::Zero() || (fits(place - beside) && fits(place + beside)));
    };
    for (Fix32 beside = margin;; beside = Fix32::Zero()) {
        for (Fix32 away; away <= farthest; away += Fix32::One()) {
            for (const Fix32 place : {wanted - away, wanted + away}) {
                if (hasRoom(place, beside)) return place;
            }
        }
        if (beside == Fix32::Zero()) return {};
    }
}

Fix32 FindRigSite(const Level& level, Fix32 i) {
    const auto fits = [&](Fix32 place) { return RigFits(level.Data(), level.Config(), place); };
    if (fits(i)) return i;
    const auto find = FindNearest(level, i);
    if (!find || Fix32::Abs(find->Mark - i) > AtFind) return i;
    return FindRoom(find->Mark, Fix32(Farthest), fits).value_or(i);
}

bool BlocksFind(const Level& level, Fix32 i, Fix32 halfWidth) {
    const auto find = FindNearest(level, i);
    return find && Fix32::Abs(find->Mark - i) < halfWidth + level.Config().RigHalfWidth;
}

std::optional<Find> FindOf(const Level& level, const Rig& rig) {
    for (const auto& find : {FindNearestOpen(level, rig.Position), FindNearest(level, rig.Position)}) {
        const Fix32 away = find ? Fix32::Abs(find->Mark - rig.Position) : Fix32(Farthest);
        if (away <= AtFind || (away < Farthest && StandsAside(level, rig, *find))) return find;
    }
    return {};
}

bool StandsAside(const Level& level, const Rig& rig, const Find& find) {
    const LevelConfig& rules = level.Config();
    return Fix32::Abs(find.Oil->Position.I - rig.Position) >= find.Oil->Radius &&
           !BuildingFits(level.Data(), rules, find.Mark, rules.RigHalfWidth, &rig);
}

}  // namespace Gushmere::Client
