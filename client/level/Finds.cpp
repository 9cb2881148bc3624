/*
 * Collects discovered oil that has no joint yet, and derives from it where rigs and buildings can
 * go. ListFinds builds the list anew for FindNearest and FindOilSpot, while BlocksFind and
 * GetFindOfRig go through FindNearest. The finds point into the level's wells, so the level must
 * outlive them.
 */
#include "client/level/Finds.hpp"

#include <algorithm>
#include <functional>
#include <vector>

#include "client/foundation/texts/Localization.hpp"
#include "client/level/LeaseDates.hpp"
#include "client/level/pipes/MissedOil.hpp"

namespace Gushmere::Client {

// A visible well that a dowser has found is listed twice, with one mark at the dowser and one
// above the well.
static std::vector<Find> ListFinds(const Level& level) {
    const LevelData& data = level.Data();
    std::vector<Find> finds;
    const auto add = [&](int number, Fix32 mark) {
        if (!HasJoint(data, number)) finds.push_back({&data.Wells[number], mark});
    };
    for (const Dowser& dowser : data.Dowsers) {
        if (dowser.Done && dowser.TargetWellIndex >= 0) add(dowser.TargetWellIndex, dowser.Position);
    }
    for (int number = 0; number < data.Wells.Count(); ++number) {
        const Well& well = data.Wells[number];
        if (well.Supply.Oil > 0 && !data.Ground.FogAt(well.Position)) add(number, well.Position.I);
    }
    return finds;
}

std::optional<Find> FindNearest(const Level& level, Fix32 i) {
    const std::vector<Find> finds = ListFinds(level);
    const auto nearest = std::ranges::min_element(finds, {}, [&](const Find& one) { return Fix32::Abs(one.Mark - i); });
    return nearest == finds.end() ? std::nullopt : std::optional(*nearest);
}

bool IsInOpenGround(const Level& level, const Well& well) {
    return well.Position.J <= level.Data().CurrentGroundHeight;
}

std::optional<Fix32> FindOilSpot(const Level& level) {
    std::vector<Find> finds = ListFinds(level);
    std::erase_if(finds, [&](const Find& one) { return !IsInOpenGround(level, *one.Oil); });
    // J grows with depth, so the smallest J belongs to the highest well.
    const auto highest = std::ranges::min_element(finds, {}, [](const Find& one) { return one.Oil->Position.J; });
    return highest == finds.end() ? std::nullopt : std::optional(highest->Mark);
}

std::string ExplainNoFind(const Level& level) {
    const LevelData& data = level.Data();
    const Fix32 deepest = level.Config().DowserMaxSearchDepthFactor * level.Config().LevelHeight;
    bool isTaken = false;
    // A visible well that is too deep ends the search at once, so it outranks isTaken whatever the
    // order of the wells.
    for (int number = 0; number < data.Wells.Count(); ++number) {
        const Well& well = data.Wells[number];
        if (well.Supply.Oil <= 0 || HasJoint(data, number)) continue;
        // Only mentions wells that the player can already see.
        if (well.Position.J > deepest && !data.Ground.FogAt(well.Position))
            return Localization::GetString("dowser_found_deep");
        isTaken |= std::ranges::any_of(data.Dowsers,
                                       [&](const Dowser& one) { return one.Done && one.TargetWellIndex == number; });
    }
    const std::string words = Localization::GetString(isTaken ? "dowser_found_taken" : "dowser_found_nothing");
    // Advice is added only if dowsers can't reach the bottom. With LevelHeight 100 and deepest 60,
    // ground open to 70 leads to the line about pipes; ground open to 50 leads to the day on which
    // depth 60 opens, if the lease lasts that long.
    if (deepest >= level.Config().LevelHeight) return words;
    if (deepest < data.CurrentGroundHeight) return words + "\n" + Localization::GetString("dowser_deeper_pipes");
    if (!OpensDuringLease(level, deepest)) return words;
    return words + "\n" + Localization::GetString("dowser_deeper_ground", {"date", FormatOpeningDay(level, deepest)});
}

bool IsSearchFutile(const Level& level) {
    return std::ranges::any_of(level.Data().Dowsers,
                               [](const Dowser& one) { return one.Done && one.TargetWellIndex < 0; });
}

// With wanted 10, farthest 2 and margin 3, this tries 10, 9, 11, 8 and 12, testing also the points
// 3 to either side, and then the same places without the margin. A distant place with a margin
// thus beats a near one without.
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

bool BlocksFind(const Level& level, Fix32 i, Fix32 halfWidth) {
    const auto find = FindNearest(level, i);
    // With halfWidth 3 and RigHalfWidth 2, a mark 4 away is blocked, but one exactly 5 away isn't.
    // Other marks are no nearer, so one check is enough.
    return find && Fix32::Abs(find->Mark - i) < halfWidth + level.Config().RigHalfWidth;
}

std::optional<Find> GetFindOfRig(const Level& level, const Rig& rig) {
    constexpr int Farthest = 200;  // in this distance, there may be no room for a rig nearer to the oil
    const auto find = FindNearest(level, rig.Position);
    return find && Fix32::Abs(find->Mark - rig.Position) < Farthest ? find : std::nullopt;
}

}  // namespace Gushmere::Client
