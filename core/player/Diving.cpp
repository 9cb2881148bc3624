#include <algorithm>
#include <array>

#include "core/player/ScriptedPlayer.hpp"

// How the scripted player plays deep mode, where nothing is sold and only depth counts.
namespace Gushmere {

void ScriptedPlayer::Dive() {
    LevelData& data = level.Data();
    const bool drilling = std::any_of(data.Pipes.begin(), data.Pipes.end(),
                                      [](const Pipe& pipe) { return !pipe.Destroyed && !pipe.Done; });
    const bool digging = std::any_of(data.Moles.begin(), data.Moles.end(), [](const Mole& mole) { return !mole.Done; });
    if (data.DepthReached > deepestSeen) {
        deepestSeen = data.DepthReached;
        deepestSeenTime = level.CurrentTime();
    }
    if (level.CurrentTime() - deepestSeenTime > 30) {  // no progress for 30 seconds: the drills are surrounded by rock
        level.EndNow();
        return;
    }
    if (style.ComparesCosts && FetchGem()) return;
    if (drilling) return;
    if (style.ComparesCosts && DrillToWater()) return;
    if (DrillDeeper() || digging) return;
    level.EndNow();
    ++actions;
}

// Drills further down. Careful play styles choose the route with the most depth for its cost; others drill straight
// down.
bool ScriptedPlayer::DrillDeeper() {
    LevelData& data = level.Data();
    std::vector<Elbow*> deepest;
    for (Elbow& elbow : data.Elbows)
        if (!elbow.Destroyed && elbow.Done && CanBranchElbow(rules, elbow)) deepest.push_back(&elbow);
    std::stable_sort(deepest.begin(), deepest.end(),
                     [](const Elbow* a, const Elbow* b) { return a->Position.J > b->Position.J; });
    if (deepest.size() > 5) deepest.resize(5);
    static constexpr std::array sides = {0, -25, 25, -55, 55, -90, 90, -140, 140};
    Elbow* from = nullptr;
    GamePosition to;
    double best = 0;
    for (Elbow* elbow : deepest) {
        for (const int down : {110, 70, 40, 20}) {
            for (const int side : sides) {
                const GamePosition target = elbow->Position + GamePosition(side, down);
                if (!InBounds(rules, target) || target.J > data.CurrentGroundHeight ||
                    !ElbowAllowedAt(data, rules, target) || PipeIntersects(data, *elbow, target))
                    continue;
                const Level::PipeEstimate estimate = level.EstimatePipeBuildPrice(*elbow, target);
                const double cost = (estimate.Price + estimate.RockCost - estimate.WaterSavings).Double();
                if (!HasMoneyFor(std::max(cost, estimate.Price.Double()))) continue;
                if (style.ComparesCosts && estimate.HitHardRockProgress >= 0) continue;
                const double depth = target.J.Double() - deepest.front()->Position.J.Double();
                const double worth = (depth + (style.ComparesCosts ? 0.2 * down : 0)) / std::max(1.0, cost);
                if (worth <= best) continue;
                best = worth;
                from = elbow;
                to = target;
            }
            if (!style.ComparesCosts && from) break;
        }
    }
    return from && level.BuyPipe(*from, to) && ++actions;
}

// Connects a water well, since water makes each further metre cheaper.
bool ScriptedPlayer::DrillToWater() {
    LevelData& data = level.Data();
    for (int w = 0; w < data.Wells.Count(); ++w) {
        const Well& well = data.Wells[w];
        const auto i = static_cast<size_t>(w);
        if (!known[i] || well.Supply.Water < 50 || attempts[i] > 1) continue;
        const bool tapped = std::any_of(data.Elbows.begin(), data.Elbows.end(),
                                        [&](const Elbow& elbow) { return !elbow.Destroyed && elbow.WellIndex == w; });
        if (tapped) continue;
        Elbow* nearest = ElbowNearest(data, well.Position, Fix32(150));
        if (!nearest || !nearest->Done || !CanBranchElbow(rules, *nearest)) continue;
        const Level::PipeEstimate estimate = level.EstimatePipeBuildPrice(*nearest, well.Position);
        if (estimate.HitHardRockProgress >= 0 || !HasMoneyFor((estimate.Price + estimate.RockCost).Double() * 2))
            continue;
        ++attempts[i];
        if (level.BuyPipe(*nearest, well.Position)) return ++actions;
    }
    return false;
}

bool ScriptedPlayer::FetchGem() {
    LevelData& data = level.Data();
    if (!IsOffered(rules, CommandIDs::BUYMOLE) || rules.MolePickupGem <= 0 || !HasMoneyFor(rules.MolePrice.Double()))
        return false;
    for (const DeepModeGem& gem : data.DeepModeGems) {
        if (gem.PickedUp || data.Ground.FogAt(gem.Position) || gem.Position.J > data.CurrentGroundHeight) continue;
        const bool fetched = std::any_of(data.Moles.begin(), data.Moles.end(), [&](const Mole& mole) {
            return !mole.Done && mole.Goal.DistanceTo(gem.Position) < rules.GemRadius;
        });
        if (!fetched) return level.BuyMole(gem.Position) && ++actions;
    }
    return false;
}

}  // namespace Gushmere
