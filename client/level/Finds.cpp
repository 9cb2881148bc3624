#include "client/level/Finds.hpp"

#include <algorithm>
#include <functional>
#include <map>
#include <vector>

#include "client/foundation/texts/Localization.hpp"
#include "client/level/LeaseDates.hpp"
#include "client/level/pipes/MissedOil.hpp"

namespace Gushmere::Client {
namespace {

constexpr int AtFind = 50;     // a rig this close to discovered oil counts as built for it
constexpr int Farthest = 200;  // the same if no rig fits above that oil

std::vector<Find> ListFinds(const Level& level) {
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

// A rig that has no pipe yet, with the discovered oil for which it was probably built.
struct Claim {
    const Rig* By;
    Find Of;
    Fix32 Away;
};

std::vector<Claim> ListClaims(const Level& level) {
    std::vector<Claim> claims;
    const std::vector<Find> finds = ListFinds(level);
    for (const Rig& rig : level.Data().Rigs) {
        if (!GetConnectedPipes(rig.Elbow()).empty()) continue;
        for (const Find& find : finds) {
            const Fix32 away = Fix32::Abs(find.Mark - rig.Position);
            if (away <= AtFind || (away < Farthest && IsBesideFind(level, rig, find)))
                claims.push_back({&rig, find, away});
        }
    }
    std::ranges::stable_sort(claims, std::less{}, &Claim::Away);
    return claims;
}

}  // namespace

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
    const auto highest = std::ranges::min_element(finds, {}, [](const Find& one) { return one.Oil->Position.J; });
    return highest == finds.end() ? std::nullopt : std::optional(highest->Mark);
}

std::string ExplainNoFind(const Level& level) {
    const LevelData& data = level.Data();
    const Fix32 deepest = level.Config().DowserMaxSearchDepthFactor * level.Config().LevelHeight;
    bool isTaken = false;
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
    if (deepest >= level.Config().LevelHeight) return words;
    if (deepest < data.CurrentGroundHeight) return words + "\n" + Localization::GetString("dowser_deeper_pipes");
    if (!OpensDuringLease(level, deepest)) return words;
    return words + "\n" + Localization::GetString("dowser_deeper_ground", {"date", FormatOpeningDay(level, deepest)});
}

bool IsSearchFutile(const Level& level) {
    return std::ranges::any_of(level.Data().Dowsers,
                               [](const Dowser& one) { return one.Done && one.TargetWellIndex < 0; });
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

bool BlocksFind(const Level& level, Fix32 i, Fix32 halfWidth) {
    const auto find = FindNearest(level, i);
    return find && Fix32::Abs(find->Mark - i) < halfWidth + level.Config().RigHalfWidth;
}

std::optional<Find> GetFindOfRig(const Level& level, const Rig& rig) {
    const std::vector<Claim> claims = ListClaims(level);
    std::map<const Rig*, Find> owned;
    const auto isFree = [&](const Find& find) {
        return std::ranges::none_of(owned, [&](const auto& one) { return one.second.Oil == find.Oil; });
    };
    for (const Claim& claim : claims) {
        if (!owned.contains(claim.By) && isFree(claim.Of)) owned.emplace(claim.By, claim.Of);
    }
    for (const Claim& claim : claims) {
        const auto own = owned.find(claim.By);
        const bool isBetter =
            own != owned.end() && IsInOpenGround(level, *claim.Of.Oil) && !IsInOpenGround(level, *own->second.Oil);
        // A rig only switches to a better discovery if that one is right below the rig.
        const bool isBelow = claim.Away <= level.Config().RigHalfWidth;
        if (isBelow && isBetter && isFree(claim.Of)) own->second = claim.Of;
    }
    const auto own = owned.find(&rig);
    return own == owned.end() ? std::nullopt : std::optional(own->second);
}

bool IsBesideFind(const Level& level, const Rig& rig, const Find& find) {
    const LevelConfig& rules = level.Config();
    return Fix32::Abs(find.Oil->Position.I - rig.Position) >= find.Oil->Radius &&
           !BuildingFits(level.Data(), rules, find.Mark, rules.RigHalfWidth, &rig);
}

}  // namespace Gushmere::Client
