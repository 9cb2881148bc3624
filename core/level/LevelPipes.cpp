/*
 * Prices, builds and upgrades pipes. BuyPipe_ works out the price and has CanBuildPipe judge the
 * route before it records the command, pays and lets CreatePipe_ add the pipe, which is still
 * undrilled. UpgradePipe takes the full price at once, and DoPipeUpgradeTick then advances the
 * work and pays back what water saves. The estimates take their price from the same functions as
 * the purchases, and add the expected savings and rock costs.
 */
#include "base/Log.hpp"
#include "core/level/Level.hpp"
#include "core/level/Price.hpp"
#include "core/maths/Collision.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {

// An index of -1 means that the elbow doesn't belong to such an object. CanBuildPipe uses this to
// forbid a pipe that joins two of these objects directly.
bool IsFixed(const Elbow& elbow) {
    return elbow.CompanyIndex != -1 || elbow.RigIndex != -1 || elbow.RefineryIndex != -1;
}

// Pipes that share an elbow meet there, which must not count as crossing.
bool Touches(const Pipe& pipe, const Elbow& elbow) {
    return &pipe.StartElbow() == &elbow || &pipe.EndElbow() == &elbow;
}

bool Crosses(const Pipe& pipe, GamePosition from, GamePosition to) {
    return Collision::SegmentsIntersect(pipe.StartElbow().Position, pipe.EndElbow().Position, from, to);
}

// A supply of 30 for a need of 40 gives 0.75, and a supply of 100 gives 1. The need must not be 0;
// both callers check for a consumption of 0 beforehand.
Fix64 ShareOf(Fix64 supply, Fix64 need) { return TMath::Clamp(supply / need, Fix64::Zero(), Fix64::One()); }

}  // namespace

// --- Buying

Fix64 PipeBuildPrice(LevelData& data, const LevelConfig& config, const Elbow& startElbow, GamePosition target) {
    const Elbow* end = ElbowAt(data, config, target);
    // A target near an existing elbow is measured to that elbow, and no new elbow is charged. With
    // an elbow price of 10 and a unit price of 2, a pipe of length 5 costs 20 to a free place and
    // 10 to an elbow.
    const Fix32 length = startElbow.Position.DistanceTo(end ? end->Position : target);
    return (end ? Fix64() : Fix64(config.ElbowPrice)) + ScalePrice(config.PipeUnitPrice[0], length);
}

Pipe* Level::BuyPipe_(Elbow& startElbow, GamePosition target, bool nested) {
    if (!AcceptsCommand(CommandIDs::BUYPIPE)) return nullptr;
    const Fix64 price = PipeBuildPrice(*data, config, startElbow, target);
    if (data->Money < price) {
        const Refusal refusal = Refuse(CouldNotAffordException("Could not afford pipe"));
        Base::Log("Level").Warn("Buying pipe from {} to {} failed", startElbow.ToString(), target.ToString());
        return refusal;
    }
    // Checked before anything is recorded or paid, so a route that can't be built leaves the money
    // and the replay unchanged.
    if (!CanBuildPipe(startElbow, target)) return nullptr;
    // Records the target as it was given, not the elbow that it snaps to, so a replay has to find
    // the same elbow by the same lookup.
    if (!nested) StoreReplay(CommandIDs::BUYPIPE, startElbow.index, {target.I, target.J});
    // Pay gets no statistics entry here, because AddPipeExpense books the price in its own way.
    Pay(price);
    AddPipeExpense(price, startElbow.Position.J);
    // CreatePipe_ returns null just when CanBuildPipe fails, and that has passed for the same
    // arguments.
    Pipe& pipe = *CreatePipe_(startElbow, target);
    if (PipeBought) PipeBought.Raise(*this, {pipe, price});
    const GamePosition end = pipe.EndElbow().Position;
    ReportPurchase(IsDeepMode() ? end : (startElbow.Position + end) * Fix32::Half(), price);
    return &pipe;
}

// Some refusals log a warning and raise a replay error; the others just return false.
bool Level::CanBuildPipe(const Elbow& start, GamePosition target) const {
    const auto refuse = [this](const char* warning, const char* why) {
        Base::Log("Level").Warn("{}", warning);
        return Refuse(InvalidReplayActionException(why));
    };
    if (start.Destroyed) return false;
    if (!CanBranchElbow(config, start))
        return refuse("Trying to build a pipe from an already maxed out elbow.",
                      "Cannot build a pipe from a max-branched elbow.");
    if (const Elbow* end = ElbowAt(*data, config, target)) {
        // An existing elbow must be another one, have a free branch, not be connected to the start
        // yet, and not belong to a fixed object if the start does.
        return end != &start && CanBranchElbow(config, *end) && !ElbowsConnected(start, *end) &&
               !(IsFixed(start) && IsFixed(*end)) && !PipeIntersects(*data, start, *end);
    }
    // A company or refinery without pipes can't be the start of a pipe to a free place. It can be
    // joined to an existing elbow, which has been handled above.
    if (GetElbowValency(start) == 0) {
        if (start.CompanyIndex != -1)
            return refuse("Trying to build an invalid new pipe from a company.",
                          "Cannot build new pipe from a company.");
        if (start.RefineryIndex != -1)
            return refuse("Trying to build an invalid new pipe from a refinery.",
                          "Cannot build new pipe from a refinery.");
    }
    return InBounds(config, target) && target.J <= data->CurrentGroundHeight && !PipeIntersects(*data, start, target);
}

Pipe* Level::CreatePipe_(Elbow& startElbow, GamePosition target) {
    // Checks for itself, so a caller doesn't have to go through BuyPipe_ first.
    if (!CanBuildPipe(startElbow, target)) return nullptr;
    Elbow* found = ElbowAt(*data, config, target);
    Elbow& end = found ? *found : CreateElbow(target);
    // The new end inherits the rig that drills the start, unless it already has one.
    if (end.DrillerRigIndex == -1) end.DrillerRigIndex = startElbow.DrillerRigIndex;
    // The reverse direction is for companies and refineries that have no rig yet. If a company
    // without one is joined to an elbow of rig 2, the company's elbow gets rig 2 as well.
    if ((startElbow.CompanyIndex != -1 || startElbow.RefineryIndex != -1) && startElbow.DrillerRigIndex == -1)
        startElbow.DrillerRigIndex = end.DrillerRigIndex;
    Pipe& pipe = AddPipe(startElbow, end);
    if (PipeCreated) PipeCreated.Raise(*this, {pipe});
    return &pipe;
}

// Adds a pipe that is yet to be drilled. If one of its ends is at a rig, also adds the pipe to the rig's list.
Pipe& Level::AddPipe(Elbow& start, Elbow& end) {
    const int index = data->Pipes.Count();
    Pipe& pipe = data->Pipes.Add(*this, start.index, end.index, index, false, 0);
    // The rig keeps pipe indexes, which are places in data->Pipes. If both ends had a rig, the one
    // at the start would get the pipe.
    if (Rig* rig = start.Rig() ? start.Rig() : end.Rig()) rig->connectedPipes.push_back(index);
    return pipe;
}

// --- Obstacles

std::vector<const Pipe*> GetIntersectingPipes(const LevelData& data, const Elbow& e1, const Elbow& e2) {
    std::vector<const Pipe*> pipes;
    for (const Pipe& pipe : data.Pipes)
        if (!pipe.Destroyed && !Touches(pipe, e1) && !Touches(pipe, e2) && Crosses(pipe, e1.Position, e2.Position))
            pipes.push_back(&pipe);
    return pipes;
}

std::vector<const Pipe*> GetIntersectingPipes(const LevelData& data, const Elbow& p1, GamePosition p2) {
    std::vector<const Pipe*> pipes;
    // The free end has no elbow yet, so just the pipes at p1 are exempt from the test.
    for (const Pipe& pipe : data.Pipes)
        if (!pipe.Destroyed && !Touches(pipe, p1) && Crosses(pipe, p1.Position, p2)) pipes.push_back(&pipe);
    return pipes;
}

// --- Speeds

Fix32 GetTransferPerTick(const LevelConfig& config, const Tiers<Fix32>& transfer, int tier) {
    // Tiers beyond the list use its last value. With speeds of 5 and 8 and a tick of 0.1, tier 3
    // moves 0.8 per tick. An empty list means no transfer.
    return transfer.Empty() ? Fix32::Zero() : transfer.AtOrLast(tier) * config.TickDelay;
}

Fix32 GetPipeOilTransferSpeed(const LevelConfig& config, const Pipe& pipe) {
    return GetTransferPerTick(config, config.PipeOilTransfer, pipe.Tier);
}

Fix32 GetPipeGasTransferSpeed(const LevelConfig& config, const Pipe& pipe) {
    return GetTransferPerTick(config, config.PipeGasTransfer, pipe.Tier);
}

Fix32 GetPipeWaterTransferSpeed(const LevelConfig& config, const Pipe& pipe) {
    return GetTransferPerTick(config, config.PipeWaterTransfer, pipe.Tier);
}

Fix32 GetElbowDrillSpeed(const LevelConfig& config, const Elbow& elbow) {
    // A speed per unit of time, unlike the transfer speeds above, so callers multiply by TickDelay
    // themselves.
    return config.PipeDrillSpeed.AtOrLast(elbow.SpeedTier);
}

Fix32 GetPipeDrillSpeed(const LevelConfig& config, const Pipe& pipe) {
    // The faster of the two ends sets the speed.
    return config.PipeDrillSpeed.AtOrLast(TMath::Max(pipe.StartElbow().SpeedTier, pipe.EndElbow().SpeedTier));
}

// --- Upgrades

bool PipeIsMaxTier(const LevelConfig& config, const Pipe& pipe) {
    // With three unit prices the tiers are 0 to 2, and tier 2 is the last, as 2 + 1 >= 3. In deep
    // mode each pipe counts as being at the last tier.
    return pipe.Tier + 1 >= config.PipeUnitPrice.Count() || config.IsDeepMode;
}

Fix32 PipeUnitPrice(const LevelConfig& config, const Pipe& pipe) {
    // The test keeps the index within the list. A price of 0 here means that there is no further
    // tier, not that the upgrade is free, so callers must test the tier as well.
    return PipeIsMaxTier(config, pipe) ? Fix32::Zero() : config.PipeUnitPrice[pipe.Tier + 1];
}

Fix64 PipeUpgradePrice(const LevelConfig& config, const Pipe& pipe) {
    return ScalePrice(PipeUnitPrice(config, pipe), pipe.Length);
}

bool CanAffordPipeUpgrade(const LevelData& data, const LevelConfig& config, const Pipe& pipe) {
    return !PipeIsMaxTier(config, pipe) && data.Money >= PipeUpgradePrice(config, pipe);
}

bool Level::UpgradePipe(Pipe& pipe) {
    if (pipe.Upgrading || !pipe.Done || PipeIsMaxTier(config, pipe) || !AcceptsCommand(CommandIDs::UPGRADEPIPE))
        return false;
    if (!CanAffordPipeUpgrade(*data, config, pipe))
        return Refuse(CouldNotAffordException("Could not afford to upgrade pipe while we are playing a replay"));
    StoreReplay(CommandIDs::UPGRADEPIPE, pipe.index);
    // Booked under the tier that the pipe will reach.
    const Fix64 price = Pay(PipeUpgradePrice(config, pipe), &LevelStats::SpentOnPipe, pipe.Tier + 1);
    pipe.Upgrading = true;
    pipe.UpgradeProgress = Fix32::Zero();
    if (pipe.PipeUpgradeStarted) pipe.PipeUpgradeStarted.Raise(*this, {pipe, price});
    return true;
}

// Continues the upgrades of pipes. Water at the ends of a pipe makes an upgrade faster and cheaper. Deep mode has no
// upgrades.
void Level::DoPipeUpgradeTick() {
    for (Pipe* upgraded : network.Pipes.In(data->Pipes)) {
        Pipe& pipe = *upgraded;
        if (pipe.Destroyed || !pipe.Upgrading) continue;
        Elbow& start = pipe.StartElbow();
        Elbow& end = pipe.EndElbow();
        const Fix32 speed = GetPipeDrillSpeed(config, pipe);
        // Progress is a fraction of the pipe's length: a speed of 2, a tick of 0.1 and a length of
        // 10 give 0.02, or 50 ticks without water.
        Fix32 step = speed * config.TickDelay / pipe.Length;
        // The distance that this tick would cover with full water, which sets how much water is
        // needed.
        const Fix64 reach(speed * config.DrillWaterSpeedMultiplier * config.TickDelay);
        // The rules require this calculation in single precision.
        const Fix64 need(config.DrillWaterConsumption.Float() * reach.Float());
        const Fix64 fromStart = TMath::Min(need, start.Supply.Water);
        // The end supplies what the start lacks. For a need of 5 with 3 at the start and 4 at the
        // end, 3 and 2 are taken.
        const Fix64 fromEnd = TMath::Min(need - fromStart, end.Supply.Water);
        const Fix64 water = fromStart + fromEnd;
        pipe.ConsumingWater = water > 0;
        if (pipe.ConsumingWater) {
            const Fix32 share(water / need);
            // The gain grows with the share of water. With a multiplier of 3 and half the water,
            // the step is 1 + 2 * 0.5 = 2 times as long.
            step *= Fix32::One() + (config.DrillWaterSpeedMultiplier - 1) * share;
            // Uses the step already lengthened by water, so the saving covers all that is drilled
            // in this tick.
            const Fix64 saving = WaterSaving(config.PipeUnitPrice[pipe.Tier], step, pipe.Length, share);
            data->Money += saving;
            // Under older rules the money is returned without lowering the expense, and replays of
            // those versions need the same statistics.
            if (AppliesRule(RuleChange::WaterSavingIsBooked))
                AddExpense(&LevelStats::SpentOnPipe, pipe.Tier + 1, -saving);
        }
        pipe.Flow = Container::WaterSupply(water);
        start.Supply.Water -= fromStart;
        end.Supply.Water -= fromEnd;
        pipe.UpgradeProgress += step;
        if (pipe.UpgradeProgress >= Fix32::One()) {
            pipe.FinishUpgrade();
            if (pipe.PipeUpgradeFinished) pipe.PipeUpgradeFinished.Raise(*this, {pipe});
        } else if (pipe.PipeUpgradeProgressed) {
            pipe.PipeUpgradeProgressed.Raise(*this, {pipe});
        }
    }
}

// Returns the money that water saves when drilling `step`, a fraction of the pipe's length. `share` is the available
// fraction of the water that the drill can use.
Fix64 Level::WaterSaving(Fix32 unitPrice, Fix32 step, Fix32 length, Fix32 share) const {
    // With a unit price of 10, a step of 0.02 and a length of 50, the part costs 10. A cost
    // multiplier of 0.6 and a share of 0.5 then save 10 * 0.4 * 0.5 = 2.
    const Fix64 price = ScalePrice(ScalePrice(unitPrice, step), length);
    return ScalePrice(ScalePrice(price, Fix32::One() - config.DrillWaterCostMultiplier), share);
}

// --- Price estimates for planned pipes

Level::PipeEstimate Level::EstimatePipeUpgradePrice(Pipe& pipe) {
    PipeEstimate estimate;
    estimate.Price = PipeUpgradePrice(config, pipe);
    if (config.DrillWaterConsumption == 0) return estimate;
    Fix64 capacity;
    // A closed start is replaced by the other end for the water lookup. The capacity is required
    // by the call but not used here.
    const Fix64 supply = GetWaterSupply(pipe.StartElbow().Closed ? pipe.EndElbow() : pipe.StartElbow(), capacity);
    // Compares the supply with the need of the whole pipe: a consumption of 2 over a length of 30
    // needs 60, so a supply of 45 gives a share of 0.75.
    const Fix64 share = ShareOf(supply, Fix64(config.DrillWaterConsumption) * Fix64(pipe.Length));
    estimate.WaterSavings =
        ScalePrice(ScalePrice(estimate.Price, Fix32::One() - config.DrillWaterCostMultiplier), Fix32(share));
    return estimate;
}

Level::PipeEstimate Level::EstimatePipeBuildPrice(Elbow& startElbow, GamePosition target) {
    PipeEstimate estimate;
    const Elbow* end = ElbowAt(*data, config, target);
    const GamePosition start = startElbow.Position;
    const Fix32 length = start.DistanceTo(end ? end->Position : target);
    Fix64 pipeCost = ScalePrice(config.PipeUnitPrice[0], length);
    estimate.Price = PipeBuildPrice(*data, config, startElbow, target);

    // Stays 0 if drilling uses no water, and then none of the savings below apply.
    Fix64 waterShare;
    if (config.DrillWaterConsumption != 0) {
        Fix64 capacity;
        waterShare = ShareOf(GetWaterSupply(startElbow, capacity), Fix64(config.DrillWaterConsumption) * Fix64(length));
    }

    // The route is sampled once per tick of drilling, or less often if DeepModeRockCostPredictionPrecision is below 1
    // or the drill is very slow.
    const Fix32 coarser = TMath::Max(Fix32::One() / config.DeepModeRockCostPredictionPrecision, Fix32::One());
    constexpr int MostSteps = 10'000;
    // The lower limit of length / MostSteps bounds the number of samples, even if the drill's
    // speed is 0. A precision of 0.5 doubles the distance between samples, while one above 1
    // changes nothing.
    const Fix32 stepLength =
        TMath::Max(GetElbowDrillSpeed(config, startElbow) * config.TickDelay * coarser, length / MostSteps);
    const Fix64 rockCost = ScalePrice(config.RockDrillingCost, stepLength);
    const Fix64 rockSaving = ScalePrice(rockCost, Fix32::One() - config.DrillWaterRockCostMultiplier);
    for (Fix32 drilled; drilled < length; drilled += stepLength) {
        const Fix32 part = drilled / length;
        const GamePosition at = GamePosition::Lerp(start, target, part);
        const RockWell* rock = RockAt(*data, at);
        // Rock inside a well or under fog adds no cost and doesn't stop the estimate.
        if (rock && !WellAt(*data, at) && !data->Ground.FogAt(at)) {
            if (rock->IsHardRock) {
                estimate.HitHardRockProgress = part;
                // Drilling ends at hard rock, so water can save on the part before it alone: a
                // cost of 100 and a hit at 0.4 leave 40. The estimated price itself isn't reduced.
                pipeCost = ScalePrice(pipeCost, part);
                break;
            }
            // The water is assumed to serve the first part of the route. With a share of 0.6, rock
            // in the first 60 percent gets the saving and later rock costs the full amount.
            if (Fix64(part) < waterShare) estimate.WaterSavings += rockSaving;
            estimate.RockCost += rockCost;
        }
        // Stopping before the addition also keeps a step of 0 from looping forever.
        if (stepLength <= 0 || stepLength >= length - drilled) break;  // the step is 0 if the pipe is very short
    }
    // Adds the saving on the pipe to the savings on rock that the loop has gathered.
    estimate.WaterSavings +=
        ScalePrice(ScalePrice(pipeCost, Fix32::One() - config.DrillWaterCostMultiplier), Fix32(waterShare));
    return estimate;
}

}  // namespace Gushmere
