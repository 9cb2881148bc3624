#include <algorithm>

#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

// Moves oil, gas and water from wells through pipes to rigs. Every pipe tries to move half the difference between its
// two joints, which would balance them. If a joint has too little content or free space for all its pipes, their
// amounts are reduced proportionally.
namespace Gushmere {

namespace {

// Handles each fluid in a separate call, so that the compiler creates specialised code: flows are the most expensive
// part of a tick.
[[gnu::always_inline]] inline void ForEachFluid(auto&& treat) {
    treat(&Container::Oil);
    treat(&Container::Gas);
    treat(&Container::Water);
}

bool IsUsable(const Pipe& pipe) { return pipe.Done && !pipe.Destroyed && !pipe.Upgrading; }

bool Carries(const Pipe& pipe) { return pipe.Flow != Container::Empty(); }

// Moves the flow halfway towards its target, which is half the difference between both ends but at most the limit. A
// flow above the limit slows down gradually.
Fix64 ApproachBalance(Fix64 flow, Fix64 start, Fix64 end, Fix64 limit) {
    const Fix64 fromStart = Fix64::Div2(start - end);
    const Fix64 fromEnd = Fix64::Div2(end - start);
    if (start - end > 0 && flow < fromStart) return TMath::Min(flow + Fix64::Div2(fromStart - flow), limit);
    if (end - start > 0 && flow > -fromEnd) return TMath::Max(flow + Fix64::Div2(-fromEnd - flow), -limit);
    return flow;
}

}  // namespace

void Level::DoPipeTransferTick() {
    if (data->CurrentTick % 64 == 0) RemoveWrecks();
    if (IsDeepMode()) {
        for (Pipe& pipe : data->Pipes) pipe.Flow = Container::Empty();
        return;
    }
    const bool heatDiffers = UpdateFlows();
    if (!network.CarryingPipes.empty()) {
        LimitEnteringFlows();
        LimitLeavingFlows();
        MoveFluids();
    }
    if (heatDiffers) ConductHeat();
}

// Stops processing removed pipes as soon as nothing flows in them any more. Removed joints follow when they have no
// well and all their pipes are gone.
void Level::RemoveWrecks() {
    const auto isWreck = [](const Pipe* pipe) { return pipe->Destroyed && !Carries(*pipe); };
    network.Pipes.Drop(isWreck);
    network.Elbows.Drop([&](const Elbow* elbow) {
        return elbow->Destroyed && elbow->WellIndex == -1 &&
               std::all_of(elbow->ConnectedPipes.begin(), elbow->ConnectedPipes.end(), isWreck);
    });
}

// Computes the flow that would balance each pipe, and lists all pipes that carry something. The list includes removed
// pipes: their last flow slows down gradually and counts towards the limits. Returns whether heat can be conducted.
bool Level::UpdateFlows() {
    network.CarryingPipes.clear();
    network.ElbowTraffic.resize(static_cast<size_t>(data->Elbows.Count()));
    if (network.TransferLimits.empty()) ReadTransferLimits();
    const Container* limits = network.TransferLimits.data();
    const int lastTier = static_cast<int>(network.TransferLimits.size()) - 1;
    static const Fix64 slowDown(0.9);
    bool heatDiffers = false;
    for (Pipe* pipe : network.Pipes.In(data->Pipes)) {
        const Elbow& start = pipe->StartElbow();
        const Elbow& end = pipe->EndElbow();
        const bool usable = IsUsable(*pipe);
        const bool open = usable && !start.Closed && !end.Closed;
        heatDiffers |= usable && start.Heat != end.Heat;
        const Container& limit = limits[TMath::Min(pipe->Tier, lastTier)];
        bool carries = false;
        ForEachFluid([&](const Fluid fluid) {
            Fix64& flow = pipe->Flow.*fluid;
            if (flow != 0) flow *= slowDown;
            if (open && start.Supply.*fluid != end.Supply.*fluid)
                flow = ApproachBalance(flow, start.Supply.*fluid, end.Supply.*fluid, limit.*fluid);
            if (flow == 0) return;
            carries = true;
            CountFlow(*pipe, fluid, 1);
        });
        if (carries) network.CarryingPipes.push_back(pipe);
    }
    return heatDiffers;
}

void Level::MoveFluids() {
    for (const Pipe* pipe : network.CarryingPipes) {
        Elbow& start = pipe->StartElbow();
        Elbow& end = pipe->EndElbow();
        if (!IsUsable(*pipe) || start.Closed || end.Closed) continue;
        ForEachFluid([&](const Fluid fluid) {
            start.Supply.*fluid -= pipe->Flow.*fluid;
            end.Supply.*fluid += pipe->Flow.*fluid;
        });
    }
}

// Reads how much a pipe of each tier can move per tick. The last entry also applies to higher tiers.
void Level::ReadTransferLimits() {
    const auto limit = [&](const Tiers<Fix32>& transfer, int tier) {
        return Fix64(GetTransferPerTick(config, transfer, tier));
    };
    const int tiers = TMath::Max(TMath::Max(config.PipeOilTransfer.Count(), config.PipeGasTransfer.Count()),
                                 TMath::Max(config.PipeWaterTransfer.Count(), 1));
    for (int tier = 0; tier < tiers; ++tier)
        network.TransferLimits.push_back({limit(config.PipeOilTransfer, tier),
                                          limit(config.PipeGasTransfer, tier),
                                          limit(config.PipeWaterTransfer, tier),
                                          {}});
}

// Adds a pipe's flow to the totals of its two joints, or subtracts it if `sign` is -1.
void Level::CountFlow(const Pipe& pipe, Fluid fluid, int sign) {
    const Fix64 flow = pipe.Flow.*fluid;
    const Elbow& from = flow > 0 ? pipe.StartElbow() : pipe.EndElbow();
    const Elbow& to = flow > 0 ? pipe.EndElbow() : pipe.StartElbow();
    network.ElbowTraffic[static_cast<size_t>(from.index)].Leaving.*fluid += Fix64::Abs(flow) * sign;
    network.ElbowTraffic[static_cast<size_t>(to.index)].Entering.*fluid += Fix64::Abs(flow) * sign;
}

// Scales all flows that enter or leave a joint. If the joint holds too much, the scale is negative and reverses the
// flows. Joints that are processed later take the reversed flows into account.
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
    const Container capacity = ElbowCapacity();
    for (const Elbow* elbow : network.Elbows.In(data->Elbows)) {
        const Container& entering = network.ElbowTraffic[static_cast<size_t>(elbow->index)].Entering;
        ForEachFluid([&](const Fluid fluid) {
            const Fix64 wanted = entering.*fluid;
            if (wanted == 0) return;
            const Fix64 room = capacity.*fluid - elbow->Supply.*fluid;
            // The rules require a comparison in single precision.
            if (wanted.Float() > (capacity.*fluid).Float() - (elbow->Supply.*fluid).Float())
                ScaleFlows(*elbow, fluid, true, room / wanted);
        });
    }
}

// Limits the flows out of each joint to its content, then resets all totals for the next tick.
void Level::LimitLeavingFlows() {
    for (const Elbow* elbow : network.Elbows.In(data->Elbows)) {
        NetworkScratch::Traffic& traffic = network.ElbowTraffic[static_cast<size_t>(elbow->index)];
        ForEachFluid([&](const Fluid fluid) {
            const Fix64 wanted = traffic.Leaving.*fluid;
            if (wanted > elbow->Supply.*fluid) ScaleFlows(*elbow, fluid, false, elbow->Supply.*fluid / wanted);
        });
    }
    std::fill(network.ElbowTraffic.begin(), network.ElbowTraffic.end(), NetworkScratch::Traffic());
}

// Moves heat from the hotter end of each pipe to the colder one, with some loss. A closed joint keeps its heat.
void Level::ConductHeat() {
    for (const Pipe* pipe : network.Pipes.In(data->Pipes)) {
        if (!IsUsable(*pipe) || pipe->StartElbow().Heat == pipe->EndElbow().Heat) continue;
        const bool fromStart = pipe->StartElbow().Heat > pipe->EndElbow().Heat;
        Elbow& hot = fromStart ? pipe->StartElbow() : pipe->EndElbow();
        Elbow& cold = fromStart ? pipe->EndElbow() : pipe->StartElbow();
        if (hot.Closed || hot.Heat <= config.HeatTransferMin) continue;
        const Fix32 kept =
            TMath::Max(Fix32::Zero(), Fix32::One() - config.PipeHeatCooldownFactorPerLength * pipe->Length);
        const Fix32 wanted =
            TMath::Max(hot.Heat * config.HeatTransferFactor, config.HeatTransferMin) * config.TickDelay;
        const Fix32 moved = TMath::Max(Fix32::Zero(), TMath::Min(wanted, Fix32::One() - cold.Heat));
        hot.Heat -= moved;
        cold.Heat += moved * kept;
    }
}

// A rig takes all gas and water that reach its joint, and as much oil as it has space for.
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
    const Container capacity = ElbowCapacity();
    for (Elbow* elbow : network.WellElbows) {
        if (elbow->Destroyed || !elbow->Done) continue;
        elbow->LastWellTransfer = Container::Empty();
        if (elbow->Closed) continue;
        Container& left = data->Wells[elbow->WellIndex].Supply;
        ForEachFluid([&](const Fluid fluid) {
            if (left.*fluid == 0) return;
            const Fix64 drawn = TMath::Clamp(capacity.*fluid - elbow->Supply.*fluid, Fix64::Zero(), left.*fluid);
            elbow->Supply.*fluid += drawn;
            left.*fluid -= drawn;
            elbow->LastWellTransfer.*fluid = drawn;
        });
    }
}

Container Level::ElbowCapacity() const {
    return {Fix64(config.ElbowOilStorage), Fix64(config.ElbowGasStorage), Fix64(config.ElbowWaterStorage), {}};
}

}  // namespace Gushmere
