#include <algorithm>

#include "core/level/Level.hpp"
#include "core/level/Price.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {

bool HasFinishedPipe(const Elbow& elbow) {
    return std::any_of(elbow.ConnectedPipes.begin(), elbow.ConnectedPipes.end(),
                       [](const Pipe* pipe) { return !pipe->Destroyed && pipe->Done; });
}

bool BelongsToBuyerOrRefinery(const Elbow& elbow) { return elbow.CompanyIndex != -1 || elbow.RefineryIndex != -1; }

// Returns whether a pipe can be drilled from this joint. A buyer's or refinery's joint exists from the start, but only
// counts once a finished pipe leads to it.
bool CanDrillFrom(const Elbow& elbow) {
    return elbow.Done && (!BelongsToBuyerOrRefinery(elbow) || HasFinishedPipe(elbow));
}

// The cost and the result of drilling a pipe for one tick.
struct DrillStep {
    Fix32 Part{};  // the drilled part, as a fraction of the pipe's length
    Fix64 Water{}, Cost{};
    // Cost includes RockCost; SavedOnPipe and SavedOnRock are savings due to water.
    Fix64 RockCost{}, SavedOnPipe{}, SavedOnRock{};
    Fix32 WaterShare{};  // the fraction of the drill's maximum water consumption that is available
    GamePosition Next{};
    bool InRock = false, InLava = false;
    bool IsRockTooHard = false;
};

// Computes how far a drill gets in one tick and how much water it uses. Water speeds up drilling.
DrillStep BeginDrillStep(const LevelConfig& config, const Pipe& pipe, const Elbow& from, Fix64 water) {
    DrillStep step;
    const Fix32 speed = GetElbowDrillSpeed(config, from);
    step.Part = speed * config.TickDelay / pipe.Length;
    const Fix64 need =
        Fix64(config.DrillWaterConsumption) * Fix64(speed * config.DrillWaterSpeedMultiplier * config.TickDelay);
    step.Water = TMath::Min(need, water);
    if (step.Water <= 0) return step;
    step.WaterShare = Fix32(step.Water / need);
    step.Part *= Fix32::One() + (config.DrillWaterSpeedMultiplier - 1) * step.WaterShare;
    return step;
}

// Adds the effects of rock in the drill's way. Rock is slow and expensive to drill, and only some drills can do it at
// all.
void AddRockEffects(LevelData& data, const LevelConfig& config, DrillStep& step, const Pipe& pipe, bool isStart) {
    const auto placeAt = [&](Fix32 part) {
        return GamePosition::Lerp(pipe.StartElbow().Position, pipe.EndElbow().Position, part);
    };
    const Fix32 progress = isStart ? pipe.ProgressStart : pipe.ProgressEnd;
    const bool hasDrill = (isStart ? pipe.StartElbow() : pipe.EndElbow()).HasDrill;
    if (hasDrill) {
        const GamePosition head = placeAt(progress);
        if (RockAt(data, head) && !WellAt(data, head)) step.Part *= config.RockDrillingSpeedMultiplier;
    }
    step.Next = placeAt(isStart ? progress + step.Part : progress - step.Part);

    const RockWell* rock = RockAt(data, step.Next);
    const bool lava = LavaAt(data, step.Next);
    const bool inWell = (rock || lava) && WellAt(data, step.Next);
    step.InRock = hasDrill && rock && !inWell;
    step.InLava = lava && !inWell;
    step.IsRockTooHard = rock && !inWell && (!hasDrill || rock->IsHardRock);
    if (step.InRock && config.RockDrillingCost != 0) {
        const Fix64 rockCost = ScalePrice(ScalePrice(config.RockDrillingCost, step.Part), pipe.Length);
        step.RockCost =
            ScalePrice(rockCost, Fix32::One() + (config.DrillWaterRockCostMultiplier - 1) * step.WaterShare);
        step.SavedOnRock = rockCost - step.RockCost;
        step.Cost += step.RockCost;
    }
}

void Book(CheckpointStats& checkpoint, const DrillStep& step) {
    checkpoint.SpentOnRockDrilling += step.RockCost;
    checkpoint.SavedOnPipesWithWater += step.SavedOnPipe;
    checkpoint.SavedOnRockDrillingWithWater += step.SavedOnRock;
}

// Returns the starting depth of the pipe with which the joint was bought.
Fix32 DepthOfPurchase(const Elbow& elbow) {
    for (const Pipe* pipe : elbow.ConnectedPipes)
        if (&pipe->EndElbow() == &elbow) return pipe->StartElbow().Position.J;
    return elbow.Position.J;
}

}  // namespace

// Drills all planned pipes for one tick, including pipes that replace stopped ones during this tick.
void Level::DoPipeProgressTick() {
    std::optional<Fix64> networkWater;  // computed at most once per tick, when the first pipe is drilled
    const std::vector<Pipe*>& pipes = network.Pipes.In(data->Pipes);
    for (size_t i = 0; i < pipes.size(); ++i) {
        Pipe& pipe = *pipes[i];
        if (pipe.Destroyed || pipe.Done) continue;
        const bool fromStart = CanDrillFrom(pipe.StartElbow());
        if (!fromStart && !CanDrillFrom(pipe.EndElbow())) continue;
        if (!networkWater) networkWater = IsDeepMode() ? GetTotalWaterInNetwork() : Fix64();
        HandleDrillProgress(pipe, fromStart, *networkWater);
        network.Pipes.In(data->Pipes);  // drilling may have added pipes, so the list `pipes` is updated
    }
}

// Drills one pipe from one of its ends for a tick.
void Level::HandleDrillProgress(Pipe& pipe, bool isStart, Fix64& networkWater) {
    Elbow& from = isStart ? pipe.StartElbow() : pipe.EndElbow();
    Elbow& to = isStart ? pipe.EndElbow() : pipe.StartElbow();
    // A closed start joint keeps the drill dry even when it drills from the other end: the rules require it.
    const bool isDry = pipe.StartElbow().Closed || (IsDeepMode() && !data->DeepModeUsingWater);
    const Fix64 water = isDry ? Fix64() : IsDeepMode() ? networkWater : from.Supply.Water;
    DrillStep step = BeginDrillStep(config, pipe, from, water);
    pipe.ConsumingWater = step.Water > 0;
    if (pipe.ConsumingWater) {  // water reduces the price of the pipe
        step.SavedOnPipe = WaterSaving(config.PipeUnitPrice[0], step.Part, pipe.Length, step.WaterShare);
        step.Cost -= step.SavedOnPipe;
    }
    AddRockEffects(*data, config, step, pipe, isStart);
    DrillObstacles obstacles;
    obstacles.Artifact = ContainsArtifact(*data, config, step.Next) != nullptr;
    obstacles.Diamond = ContainsDiamond(*data, config, step.Next) != nullptr;
    obstacles.Gem = ContainsGem(*data, config, step.Next) != nullptr;
    obstacles.Rock = step.IsRockTooHard;
    obstacles.Lava = step.InLava && !HasHeatResistance(config);
    // A player in debt can continue to drill as long as the next step is free.
    obstacles.Price = step.Cost > data->Money && (step.Cost > 0 || !AppliesRule(RuleChange::FreeDrillingNeedsNoMoney));
    if (obstacles.Any()) return StopDrilling(pipe, isStart, step.Next, obstacles);

    if (IsDeepMode()) {
        RemoveWaterFromNetwork(step.Water, pipe);
        networkWater -= step.Water;
    } else {
        from.Supply.Water -= step.Water;
    }
    pipe.Flow = Container::WaterSupply(step.Water);
    if (isStart)
        pipe.ProgressStart += step.Part;
    else
        pipe.ProgressEnd -= step.Part;
    Rig* driller = from.Driller();
    if ((driller && driller->ChildPipeProgressed) || pipe.PipeProgressed) {
        const EventArgs::PipeProgressedEventArgs args{.Rig = driller,
                                                      .Elbow = from,
                                                      .Pipe = pipe,
                                                      .ProgressedLength = step.Part,
                                                      .DrillingRock = step.InRock,
                                                      .DrillingLava = step.InLava && HasHeatResistance(config),
                                                      .ConsumingWater = pipe.ConsumingWater};
        if (driller) driller->ChildPipeProgressed.Raise(*this, args);
        pipe.PipeProgressed.Raise(*this, args);
    }
    data->Ground.UncoverRange(step.Next, config.PipeFogUncoverRange, config.PipeFogUncoverIntensity);
    data->Money -= step.Cost;
    if (DeepModeStats) Book(DeepModeStats->GetCurrentCheckpointStats(pipe.StartElbow().Position.J), step);
    if (AppliesRule(RuleChange::WaterSavingIsBooked)) {
        pipe.SavedByWater += step.SavedOnPipe;
        if (Stats) Stats->SpentOnPipe[0] += step.Cost;
    }
    data->DepthReached = TMath::Max(data->DepthReached, step.Next.J);

    if (pipe.ProgressStart >= pipe.ProgressEnd) FinishPipe(pipe, from, to);
}

void Level::FinishPipe(Pipe& pipe, Elbow& from, Elbow& to) {
    from.Finish();
    to.Finish();
    pipe.ProgressStart = Fix32::One();
    pipe.ProgressEnd = Fix32::Zero();
    pipe.Done = true;
    pipe.ConsumingWater = false;
    PropagateElbowUpgrades(from);
    PropagateElbowUpgrades(to);
    if (pipe.PipeFinished) pipe.PipeFinished.Raise(*this, {pipe});
    FindThermalGrowth();
}

// Keeps the finished part of the pipe, refunds the rest, and removes everything that is no longer connected.
void Level::StopDrilling(Pipe& pipe, bool isStart, GamePosition position, const DrillObstacles& obstacles) {
    data->Ground.UncoverRange(position, config.PipeCollisionUncoverRange, config.PipeCollisionFogUncoverIntensity);
    pipe.Destroy();
    Fix64 refund;
    for (Elbow* elbow : {&pipe.StartElbow(), &pipe.EndElbow()})
        if (!elbow->Done || BelongsToBuyerOrRefinery(*elbow)) refund += ElbowFloodFillCleanup(*elbow);

    const Fix32 cut = isStart ? pipe.ProgressStart : pipe.ProgressEnd;
    const auto [startPart, startPrice] = CreatePartAsPipe(pipe, PipeEnd::Start, cut);
    const auto [endPart, endPrice] = CreatePartAsPipe(pipe, PipeEnd::End, cut);
    const Fix64 unbuilt = ScalePrice(config.PipeUnitPrice[0], pipe.Length) - startPrice - endPrice -
                          DivideWaterSaving(pipe, startPart, endPart);
    refund += unbuilt;
    AddPipeExpense(-unbuilt, pipe.StartElbow().Position.J);

    const EventArgs::PipeCollisionEventArgs args{pipe, position, refund};
    if (obstacles.Artifact) pipe.HitArtifact.Raise(*this, args);
    if (obstacles.Diamond) pipe.HitDiamond.Raise(*this, args);
    if (obstacles.Gem) pipe.HitGem.Raise(*this, args);
    if (obstacles.Rock) pipe.HitRock.Raise(*this, args);
    if (obstacles.Price) pipe.CantAffordDrillRock.Raise(*this, args);
    if (obstacles.Lava) pipe.HitLava.Raise(*this, args);
    data->Money += refund;
}

// Divides the money that was saved by drilling with water among the remaining parts of a stopped pipe. Returns the
// share of the removed part.
Fix64 Level::DivideWaterSaving(const Pipe& pipe, Pipe* startPart, Pipe* endPart) {
    if (pipe.SavedByWater == 0) return {};
    const Fix32 fromStart = pipe.ProgressStart * pipe.Length, fromEnd = (1 - pipe.ProgressEnd) * pipe.Length;
    Fix64 lost = pipe.SavedByWater;
    for (const auto& [part, drilled] : {std::pair(startPart, fromStart), std::pair(endPart, fromEnd)}) {
        if (!part) continue;
        const Fix32 kept = TMath::Min(drilled, part->Length);
        part->SavedByWater = pipe.SavedByWater * Fix64(kept) / Fix64(fromStart + fromEnd);
        lost -= part->SavedByWater;
    }
    return lost;
}

// Keeps the finished part at one end of a stopped pipe as a separate pipe. It ends at the last position before the cut
// where a joint can be placed. Returns the new pipe and its price.
std::pair<Pipe*, Fix64> Level::CreatePartAsPipe(Pipe& pipe, PipeEnd end, Fix32 t) {
    const bool atStart = end == PipeEnd::Start;
    Elbow& kept = atStart ? pipe.StartElbow() : pipe.EndElbow();
    if (kept.Destroyed) return {};

    const Fix32 unit = Fix32::One() / pipe.Length;
    const auto placeAt = [&](Fix32 part) {
        return GamePosition::Lerp(pipe.StartElbow().Position, pipe.EndElbow().Position, part);
    };
    while (!ElbowAllowedAt(*data, config, placeAt(t))) {
        t = atStart ? t - unit : t + unit;
        if (t < 0 || t > 1 || unit == 0) return {};
    }
    // Returns nothing if the remaining pipe is only planned and ends at a buyer or refinery, because no drill could
    // build it.
    if (AppliesRule(RuleChange::PlansNeedDrills) ? BelongsToBuyerOrRefinery(kept) && !HasFinishedPipe(kept)
                                                 : kept.RefineryIndex != -1 && GetElbowValency(kept) == 0)
        return {};

    Elbow& cut = CreateElbow(placeAt(t));
    cut.DrillerRigIndex = kept.DrillerRigIndex;
    cut.HasDrill = kept.HasDrill;
    Pipe& part = atStart ? AddPipe(kept, cut) : AddPipe(cut, kept);
    if (PipeCreated) PipeCreated.Raise(*this, {part});

    const bool drilled = atStart ? pipe.ProgressStart >= t : pipe.ProgressEnd <= t;
    if (drilled) {
        cut.Finish();
        part.Done = true;
        part.ProgressStart = Fix32::One();
        if (part.PipeFinished) part.PipeFinished.Raise(*this, {part});
    } else if (atStart) {
        part.ProgressStart = TMath::Fraction(pipe.ProgressStart, Fix32::Zero(), t);
    } else if (pipe.ProgressEnd < 1) {
        part.ProgressEnd = Fix32::One() - (Fix32::One() - pipe.ProgressEnd) * pipe.Length / part.Length;
    }
    return {&part, Fix64(config.ElbowPrice) + ScalePrice(config.PipeUnitPrice[0], part.Length)};
}

// Removes the joint and everything that is connected to it, and returns the refund. Does nothing if there is a
// connection to a finished joint.
Fix64 Level::ElbowFloodFillCleanup(Elbow& elbow) {
    if (elbow.Destroyed) return {};
    std::vector<bool> hanging(static_cast<size_t>(data->Elbows.Count()));
    std::vector<Elbow*> open{&elbow};
    hanging[static_cast<size_t>(elbow.index)] = true;
    while (!open.empty()) {
        const Elbow& current = *open.back();
        open.pop_back();
        for (const Pipe* pipe : current.ConnectedPipes) {
            if (pipe->Destroyed) continue;
            Elbow& next = &pipe->StartElbow() == &current ? pipe->EndElbow() : pipe->StartElbow();
            if (hanging[static_cast<size_t>(next.index)]) continue;
            if (next.Done && !BelongsToBuyerOrRefinery(next)) return {};
            hanging[static_cast<size_t>(next.index)] = true;
            open.push_back(&next);
        }
    }

    Fix64 refund;
    for (size_t i = 0; i < hanging.size(); ++i) {
        if (!hanging[i]) continue;
        Elbow& removed = data->Elbows[static_cast<int>(i)];
        for (Pipe* pipe : removed.ConnectedPipes) {
            if (pipe->Destroyed) continue;
            Fix64 price = ScalePrice(config.PipeUnitPrice[0], pipe->Length);
            if (AppliesRule(RuleChange::WaterSavingIsBooked))
                price -= pipe->SavedByWater;
            else if (pipe->ConsumingWater)
                price *= Fix64(config.DrillWaterCostMultiplier);
            refund += price;
            AddPipeExpense(-price, pipe->StartElbow().Position.J);
            pipe->Destroy();
        }
        if (BelongsToBuyerOrRefinery(removed)) continue;
        if (removed.Closed) {
            refund += config.ElbowWrapPrice;
            if (Stats) Stats->SpentOnElbowClose -= config.ElbowWrapPrice;
        }
        refund += config.ElbowPrice;
        AddPipeExpense(-Fix64(config.ElbowPrice), DepthOfPurchase(removed));
        removed.Destroy();
    }
    return refund;
}

}  // namespace Gushmere
