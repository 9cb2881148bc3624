#include <algorithm>
#include <cmath>

#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

// Oil, gas and water on their way from wells through pipes into rigs. Every pipe seeks half the difference between its
// two elbows; what an elbow can take in or give away then limits all its pipes alike.
namespace Gushmere {

namespace {

constexpr Fluid Fluids[] = {&Container::Oil, &Container::Gas, &Container::Water};

bool Usable(const Pipe& pipe) { return pipe.Done && !pipe.Destroyed && !pipe.Upgrading; }

bool Carries(const Pipe& pipe) {
    return (pipe.Flow.Oil.m_rawValue | pipe.Flow.Gas.m_rawValue | pipe.Flow.Water.m_rawValue) != 0;
}

// Half-way towards half the difference, but not past the limit. A flow already beyond is left to slow down.
Fix64 SeekBalance(Fix64 flow, Fix64 start, Fix64 end, Fix64 limit) {
    const Fix64 fromStart = Fix64::Div2(start - end);
    const Fix64 fromEnd = Fix64::Div2(end - start);
    if (start - end > 0 && flow < fromStart) return TMath::Min(flow + Fix64::Div2(fromStart - flow), limit);
    if (end - start > 0 && flow > -fromEnd) return TMath::Max(flow + Fix64::Div2(-fromEnd - flow), -limit);
    return flow;
}

}  // namespace

void Level::DoPipeTransferTick() {
    if (IsDeepMode()) {
        for (Pipe& pipe : data->Pipes) pipe.Flow = Container::Empty();
        return;
    }
    const bool heatDiffers = SeekFlows();
    LimitEnteringFlows();
    LimitLeavingFlows();
    for (const Pipe* pipe : network.CarryingPipes) {
        Elbow& start = pipe->StartElbow();
        Elbow& end = pipe->EndElbow();
        if (!Usable(*pipe) || start.Closed || end.Closed) continue;
        for (const Fluid fluid : Fluids) {
            start.Supply.*fluid -= pipe->Flow.*fluid;
            end.Supply.*fluid += pipe->Flow.*fluid;
        }
    }
    if (heatDiffers) ConductHeat();
}

// Sets what each pipe would like to carry and notes the pipes that carry something, destroyed ones included: their
// last flow slows down and takes part in the limits. Tells whether heat may move, too.
bool Level::SeekFlows() {
    network.CarryingPipes.clear();
    network.ElbowTraffic.assign(static_cast<size_t>(data->Elbows.Count()), {});
    static const Fix64 slowDown(0.9);
    bool heatDiffers = false;
    for (Pipe& pipe : data->Pipes) {
        if (Carries(pipe))
            for (const Fluid fluid : Fluids) pipe.Flow.*fluid *= slowDown;
        const Elbow& start = pipe.StartElbow();
        const Elbow& end = pipe.EndElbow();
        if (Usable(pipe)) {
            heatDiffers |= start.Heat != end.Heat;
            if (!start.Closed && !end.Closed) {
                const Container& limit = TransferLimit(pipe.Tier);
                for (const Fluid fluid : Fluids)
                    pipe.Flow.*fluid =
                        SeekBalance(pipe.Flow.*fluid, start.Supply.*fluid, end.Supply.*fluid, limit.*fluid);
            }
        }
        if (!Carries(pipe)) continue;
        network.CarryingPipes.push_back(&pipe);
        for (const Fluid fluid : Fluids) CountFlow(pipe, fluid, 1);
    }
    return heatDiffers;
}

// The most that a pipe of this tier moves in a tick.
const Container& Level::TransferLimit(int tier) {
    std::vector<Container>& limits = network.TransferLimits;
    while (static_cast<size_t>(tier) >= limits.size()) {
        const int next = static_cast<int>(limits.size());
        const auto limit = [&](const Tiers<Fix32>& table) { return Fix64(table.UpTo(next) * config.TickDelay); };
        limits.push_back({limit(config.PipeOilTransfer),
                          limit(config.PipeGasTransfer),
                          config.PipeWaterTransfer.Empty() ? Fix64() : limit(config.PipeWaterTransfer),
                          {}});
    }
    return limits[static_cast<size_t>(tier)];
}

// Adds a flow to what its elbows give away and take in, or with `sign` -1 takes it out again.
void Level::CountFlow(const Pipe& pipe, Fluid fluid, int sign) {
    const Fix64 flow = pipe.Flow.*fluid;
    const int from = flow > 0 ? pipe.StartElbowIndex : pipe.EndElbowIndex;
    const int to = flow > 0 ? pipe.EndElbowIndex : pipe.StartElbowIndex;
    network.ElbowTraffic[static_cast<size_t>(from)].Leaving.*fluid += Fix64::Abs(flow) * sign;
    network.ElbowTraffic[static_cast<size_t>(to)].Entering.*fluid += Fix64::Abs(flow) * sign;
}

// Scales an elbow's flows that enter or leave it. A negative scale, of an elbow that holds too much, turns them round:
// they then count for the elbows that come later.
void Level::ScaleFlows(const Elbow& elbow, Fluid fluid, bool entering, Fix64 scale) {
    for (Pipe* pipe : elbow.ConnectedPipes) {
        const int sign = Fix64::Sign(pipe->Flow.*fluid) * (&pipe->StartElbow() == &elbow ? -1 : 1);
        if (sign != (entering ? 1 : -1)) continue;
        CountFlow(*pipe, fluid, -1);
        pipe->Flow.*fluid *= scale;
        CountFlow(*pipe, fluid, 1);
    }
}

void Level::LimitEnteringFlows() {
    const Container capacity{
        Fix64(config.ElbowOilStorage), Fix64(config.ElbowGasStorage), Fix64(config.ElbowWaterStorage), {}};
    for (size_t i = 0; i < network.ElbowTraffic.size(); ++i) {
        const Container& entering = network.ElbowTraffic[i].Entering;
        if (entering == Container::Empty()) continue;
        const Elbow& elbow = data->Elbows[static_cast<int>(i)];
        for (const Fluid fluid : Fluids) {
            const Fix64 wanted = entering.*fluid;
            // Single precision decides, by rule.
            if (wanted == 0 || wanted.Float() <= (capacity.*fluid).Float() - (elbow.Supply.*fluid).Float()) continue;
            ScaleFlows(elbow, fluid, true, (capacity.*fluid - elbow.Supply.*fluid) / wanted);
        }
    }
}

void Level::LimitLeavingFlows() {
    for (size_t i = 0; i < network.ElbowTraffic.size(); ++i) {
        const Container& leaving = network.ElbowTraffic[i].Leaving;
        if (leaving == Container::Empty()) continue;
        const Elbow& elbow = data->Elbows[static_cast<int>(i)];
        for (const Fluid fluid : Fluids) {
            const Fix64 wanted = leaving.*fluid;
            if (wanted > elbow.Supply.*fluid) ScaleFlows(elbow, fluid, false, elbow.Supply.*fluid / wanted);
        }
    }
}

// The hotter end of a pipe warms the other one; some heat is lost on the way. A closed elbow keeps its heat.
void Level::ConductHeat() {
    for (Pipe& pipe : data->Pipes) {
        if (!Usable(pipe) || pipe.StartElbow().Heat == pipe.EndElbow().Heat) continue;
        const bool fromStart = pipe.StartElbow().Heat > pipe.EndElbow().Heat;
        Elbow& hot = fromStart ? pipe.StartElbow() : pipe.EndElbow();
        Elbow& cold = fromStart ? pipe.EndElbow() : pipe.StartElbow();
        if (hot.Closed || hot.Heat <= config.HeatTransferMin) continue;
        const Fix32 kept =
            TMath::Max(Fix32::Zero(), Fix32::One() - config.PipeHeatCooldownFactorPerLength * pipe.Length);
        const Fix32 wanted =
            TMath::Max(hot.Heat * config.HeatTransferFactor, config.HeatTransferMin) * config.TickDelay;
        const Fix32 moved = TMath::Max(Fix32::Zero(), TMath::Min(wanted, Fix32::One() - cold.Heat));
        hot.Heat -= moved;
        cold.Heat += moved * kept;
    }
}

// A rig takes all gas and water that reach its elbow, and oil as far as it has room.
void Level::DoRigElbowTransferTick() {
    for (Rig& rig : data->Rigs) {
        rig.PreviousSupply2 = rig.PreviousSupply;
        rig.PreviousSupply = rig.Supply;
        Container& waiting = rig.Elbow().Supply;
        const Fix64 room = Fix64(config.RigOilCapacity) - rig.Supply.Oil;
        const Container taken{TMath::Clamp(waiting.Oil, Fix64::Zero(), room), waiting.Gas, waiting.Water, {}};
        waiting -= taken;
        if (waiting.Oil < config.OilSupplyMargin) waiting.Oil = {};
        rig.Supply += taken;
        rig.LastElbowTransfer = taken;
    }
}

void Level::DoWellTransferTick() {
    const Container capacity{
        Fix64(config.ElbowOilStorage), Fix64(config.ElbowGasStorage), Fix64(config.ElbowWaterStorage), {}};
    for (Elbow& elbow : data->Elbows) {
        if (elbow.WellIndex == -1 || elbow.Destroyed || !elbow.Done) continue;
        elbow.LastWellTransfer = Container::Empty();
        if (elbow.Closed) continue;
        Well& well = data->Wells[elbow.WellIndex];
        for (const Fluid fluid : Fluids) {
            const Fix64 room = capacity.*fluid - elbow.Supply.*fluid;
            const Fix64 drawn = TMath::Clamp(room, Fix64::Zero(), well.Supply.*fluid);
            elbow.Supply.*fluid += drawn;
            well.Supply.*fluid -= drawn;
            elbow.LastWellTransfer.*fluid = drawn;
        }
    }
}

}  // namespace Gushmere
