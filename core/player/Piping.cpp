#include "core/player/ScriptedPlayer.hpp"

// Connects gas wells to the buyers, and water and oil to a refinery, for the scripted player.
namespace Gushmere {

bool ScriptedPlayer::ConnectGasToBuyers() {
    LevelData& data = level.Data();
    if (!style.BoostsPrices || data.Rigs.Empty() || TimeLeft() < 120) return false;
    // Waits until the nearest oil is tapped, because pipes can't cross and a gas line would cut off what lies behind
    // it.
    if (level.CurrentTime() < 60) return false;
    // Waits until there are enough wagons and money to sell oil, because gas only raises the oil price.
    if (WagonCount(data) < 4 || Money() < 700) return false;
    int lines = 0;
    for (const Company& company : data.Companies)
        if (company.elbowIndex >= 0 && lines++ < style.GasLines &&
            GetElbowValency(data.Elbows[company.elbowIndex]) == 0)
            return DrillToJoint([](const Well& well) { return well.Supply.Gas > 0; }, data.Elbows[company.elbowIndex]);
    return false;
}

// Builds a silo near known water. Once a silo is empty, converts it into a refinery.
bool ScriptedPlayer::BuildRefinery() {
    LevelData& data = level.Data();
    if (TimeLeft() < 130 || level.CurrentTime() < 40 || WagonCount(data) < 4) return false;
    if (!HasMoneyFor((rules.SiloPrice[0] + rules.SiloConversionPrice).Double() + 250)) return false;
    for (int w = 0; w < data.Wells.Count(); ++w) {
        if (!known[static_cast<size_t>(w)] || data.Wells[w].Supply.Water < 200) continue;
        for (int distance = 0; distance < 120; distance += 12)
            for (const int side : {-1, 1}) {
                const Fix32 place = data.Wells[w].Position.I + side * distance;
                if (!RefineryFits(data, rules, place)) continue;
                Silo* silo = level.BuySilo(place);
                if (!silo) continue;
                actions += 2;
                return level.ConvertSiloToRefinery(*silo);
            }
    }
    return false;
}

// Connects water, switches the refinery on and sends petrol to the right buyer.
bool ScriptedPlayer::RunRefinery() {
    LevelData& data = level.Data();
    if (!style.Refines || !IsRefineryUnlocked(rules) || data.Rigs.Empty()) return false;
    if (data.Refineries.Empty()) return BuildRefinery();
    Refinery& refinery = data.Refineries[0];
    const int sources = GetElbowValency(refinery.Elbow1());
    const bool dry = refinery.WaterSupply < 5 && refinery.IsOverheating;
    if (TimeLeft() > 60 && (sources == 0 || (dry && sources < 3)))
        return DrillToJoint([](const Well& well) { return well.Supply.Water > 100; }, refinery.Elbow1());
    const bool wet = refinery.WaterSupply > 10;
    if (refinery.HasExploded) return level.RepairRefinery(refinery) && ++actions;
    if (refinery.Enabled != (refinery.Enabled ? refinery.WaterSupply > 2 : wet)) {
        level.ToggleRefineryEnabled(refinery);
        return ++actions;
    }
    Company& buyer = data.Companies[1];
    if (wet && buyer.AllowProductSwitch && buyer.BuysOil() && !IsCompanySwitchingProduct(data, rules, buyer)) {
        level.SwitchCompanyProduct(buyer);
        return ++actions;
    }
    return false;
}

// Drills to `target`, through a well that satisfies `wanted`. A closed joint on the way keeps the well's content from
// flowing to the rig.
bool ScriptedPlayer::DrillToJoint(const std::function<bool(const Well&)>& wanted, Elbow& target) {
    LevelData& data = level.Data();
    Route there;
    Route onward;
    int source = -1;
    for (int w = 0; w < data.Wells.Count(); ++w) {
        const Well& well = data.Wells[w];
        const auto i = static_cast<size_t>(w);
        if (!known[i] || !wanted(well) || attempts[i] >= 4) continue;
        Route first;
        for (const Elbow& elbow : data.Elbows)  // continues from a joint on this well, if there is one
            if (!elbow.Destroyed && elbow.WellIndex == w) first.From = elbow.index;
        if (first.From < 0) {
            FindRoute(well.Position, -1, 0, first);
            if (first.Stops.empty()) continue;
        }
        Route second;
        Route start;
        start.From = first.Stops.empty() ? first.From : -1;
        start.Cost = first.Cost + rules.ElbowWrapPrice.Double() + rules.ElbowPrice.Double();
        Extend(well.Position, target.Position, target.index, 0, start, second);
        if (second.Stops.empty() || second.Gain <= onward.Gain) continue;
        there = first;
        onward = second;
        source = w;
    }
    if (source < 0) return false;
    ++attempts[static_cast<size_t>(source)];
    if (there.Stops.empty()) return Build(onward) != nullptr;
    if (there.Stops.size() == 1) {
        const GamePosition start = data.Elbows[there.From].Position;
        there.Stops.insert(there.Stops.begin(), GamePosition::Lerp(start, there.Stops.front(), Fix32::Half()));
    }
    Elbow* reached = Build(there);
    if (!reached) return false;
    Elbow& joint = reached->ConnectedPipes.front()->StartElbow();
    if (ElbowToggleAvailable(rules) && joint.RigIndex < 0 && !joint.Closed) level.ToggleElbow(joint);
    onward.From = reached->index;
    Build(onward);
    return true;
}

}  // namespace Gushmere
