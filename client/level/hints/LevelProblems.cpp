/*
 * Examines a level for situations in which the player earns less than they could, and reports each
 * as a flag, a pointer or a text key for a hint. The small static predicates decide what counts as
 * open, connected, free or a store, and the public checks combine them, so a change to one
 * predicate shifts several hints at once. Pipe and well checks follow the network of joints
 * through FindConnected, while wagon and selling checks mostly rest on IsFree, HasRoomForOil and
 * FindBestOilBuyer. Nothing is remembered between calls: FindIdleWell depends on its caller to
 * pass in the hints that were already shown.
 */
#include "client/level/hints/LevelProblems.hpp"

#include <algorithm>
#include <cmath>

#include "client/level/pipes/MissedOil.hpp"
#include "client/level/pipes/PipePlan.hpp"

namespace Gushmere::Client {

static bool HoldsOil(const Elbow& elbow) { return elbow.Well() && elbow.Well()->Supply.Oil > 0; }

// FindConnected applies this to the joints it reaches but not to the one it starts from, so
// callers that need an open start must test it themselves.
static bool IsOpen(const Elbow& elbow) { return elbow.Done && !elbow.Closed && !elbow.Destroyed; }

// Returns all joints that are connected through finished pipes and open joints.
static std::vector<const Elbow*> FindConnected(const Elbow& joint) {
    // The vector is both the result and the queue of joints still to visit, and the search ends
    // when the index catches up with its size. It must be walked by index, because push_back may
    // move the elements and would invalidate iterators.
    std::vector<const Elbow*> reached{&joint};
    for (size_t i = 0; i < reached.size(); ++i) {
        for (const Pipe* pipe : GetConnectedPipes(*reached[i])) {
            // Finds the far end of the pipe by comparing addresses, so the joint passed in must be
            // the level's own object and not a copy.
            const Elbow& next = &pipe->StartElbow() == reached[i] ? pipe->EndElbow() : pipe->StartElbow();
            // Without the search for duplicates, a closed loop of pipes would keep this running
            // forever.
            if (pipe->Done && IsOpen(next) && std::ranges::find(reached, &next) == reached.end())
                reached.push_back(&next);
        }
    }
    return reached;
}

// Returns whether a pipe without oil at its end was probably meant to find some. That isn't the case if the pipe
// continues there or leads to the surface.
static bool MissesOil(const Pipe& pipe) {
    const Elbow& end = pipe.EndElbow();
    // A count of 1 means that this pipe is the only one at its end.
    return !end.Rig() && !end.Company() && !end.Refinery() && GetConnectedPipes(end).size() == 1;
}

// Looks for the first pipe, in list order, that went past the well or stopped beside it. A well
// that has a joint, or in which an unfinished pipe is going to end, is never reported. Since the
// first finding is returned, a pipe that stopped beside the well can hide a later one that crossed
// it.
static std::optional<IdleWell> FindMissedWell(Level& level, int number) {
    LevelData& data = level.Data();
    Well& well = data.Wells[number];
    const auto willReachIt = [&](const Pipe& pipe) {
        return !pipe.Done && !pipe.Destroyed && WellAt(data, pipe.EndElbow().Position) == &well;
    };
    if (HasJoint(data, number) || std::any_of(data.Pipes.begin(), data.Pipes.end(), willReachIt)) return {};
    for (Pipe& pipe : data.Pipes) {
        if (pipe.Destroyed) continue;
        // The point that the drill has reached.
        const GamePosition end = pipe.Done ? pipe.EndElbow().Position : pipe.DrillPosition();
        // For an unfinished pipe only the stretch already drilled is tested, so a plan that leads
        // past the well doesn't count until the drill has got there.
        const MissedOil missed = MissedOil::Find(data, well, pipe.StartElbow().Position, end);
        if (missed && !missed.IsBeside) return IdleWell{number, well.Position, well.Radius, "hint_well_passed", true};
        // Stopping beside the well only counts once the pipe is finished, is a dead end and could
        // still be continued to the well. The hint then points at the joint, hence the position of
        // the pipe's end and the radius of zero.
        if (missed && pipe.Done && MissesOil(pipe) && HasFreeWay(level, pipe.EndElbow(), well))
            return IdleWell{number, end, Fix32::Zero(), "hint_well_beside", true};
    }
    return {};
}

// Stored oil and petrol only count above 1 unit, so a remainder of 0.6 in a rig doesn't keep
// HasRunDry or IsOutOfMoney from reporting. In wells any amount counts, and a closed joint still
// counts because only destroyed ones are left out.
static bool HasOilToCome(const LevelData& data) {
    const auto holds = [](const auto& thing) { return thing.Supply.Oil > 1 || thing.Supply.Petrol > 1; };
    const auto any = [&](const auto& things) { return std::any_of(things.begin(), things.end(), holds); };
    return any(data.Rigs) || any(data.Silos) || any(data.SuperSilos) || any(data.Wagons) ||
           std::any_of(data.Refineries.begin(), data.Refineries.end(),
                       [](const Refinery& one) { return one.OilSupply > 1 || one.PetrolSupply > 1; }) ||
           std::any_of(data.Elbows.begin(), data.Elbows.end(),
                       [](const Elbow& elbow) { return !elbow.Destroyed && HoldsOil(elbow); });
}

// Returns whether any drilling or pumping that may bring money is still in progress.
static bool IsBusy(const LevelData& data) {
    // Dowsers and moles are judged by Done alone. Pipes must also be intact, because one that was
    // destroyed before it was finished would otherwise look busy for good.
    const auto works = [](const auto& thing) { return !thing.Done; };
    return std::any_of(data.Pipes.begin(), data.Pipes.end(),
                       [](const Pipe& pipe) { return !pipe.Done && !pipe.Destroyed; }) ||
           std::any_of(data.Dowsers.begin(), data.Dowsers.end(), works) ||
           std::any_of(data.Moles.begin(), data.Moles.end(), works) ||
           std::any_of(data.Elbows.begin(), data.Elbows.end(),
                       [](const Elbow& elbow) { return elbow.Company() && elbow.Supply.Gas > 0; });
}

// Any operation other than Rig makes a wagon count as sent.
static bool IsFree(const Wagon& wagon) { return wagon.Operation() == WagonOperation::Rig; }

// Returns whether some wagons contain oil and none is on its way to a buyer.
static bool HasUnsoldWagons(const LevelData& data) {
    // A single wagon that isn't free makes the result false. An empty list would satisfy all_of,
    // but any_of has already required a wagon with oil.
    return std::ranges::any_of(data.Wagons, [](const Wagon& wagon) { return wagon.Supply.Oil > 1; }) &&
           std::ranges::all_of(data.Wagons, IsFree);
}

// Silos that were converted or merged can still be in the list, so the checks for room, for
// forgotten silos and for the selling time filter them out with this.
static bool IsStore(const Silo& silo) { return !silo.Converted && !silo.Merged; }

static bool HasRoomForOil(const Level& level) {
    const LevelData& data = level.Data();
    const LevelConfig& rules = level.Config();
    return std::ranges::any_of(
               data.Silos,
               [](const Silo& silo) { return IsStore(silo) && silo.Supply.Oil + 1 < Fix64(silo.OilStorage()); }) ||
           std::ranges::any_of(
               data.SuperSilos,
               [&](const SuperSilo& silo) { return silo.Supply.Oil + 1 < Fix64(rules.SuperSiloOilStorage); }) ||
           std::ranges::any_of(data.Refineries, [&](const Refinery& refinery) {
               return refinery.OilSupply + 1 < Fix64(rules.RefineryOilStorage);
           });
}

bool IsWaiting(const Elbow& joint) {
    const auto draws = [](const Elbow& elbow, double least) { return elbow.LastWellTransfer.Oil > Fix64(least); };
    constexpr double Drop = 0.001;
    // From here on the joint itself is known to draw no more than Drop. It is part of `connected`
    // too, but can therefore never satisfy the search for a joint that draws from the same well.
    if (!IsOpen(joint) || !HoldsOil(joint) || draws(joint, Drop)) return false;
    const auto connected = FindConnected(joint);
    // Returns whether a connected joint extracts at least this much oil: from the same well if `same` is true,
    // otherwise from another one.
    const auto drawsFrom = [&](bool same, double least) {
        return std::ranges::any_of(connected, [&](const Elbow* other) {
            return HoldsOil(*other) && (other->WellIndex == joint.WellIndex) == same && draws(*other, least);
        });
    };
    // If another joint already draws from the same well, that well isn't idle. The other well must
    // deliver ten times as much as the limit for this one, so that a trickle isn't taken for a
    // full pipe: 0.005 there doesn't make this joint wait, 0.02 does.
    return !drawsFrom(true, Drop) && drawsFrom(false, 10 * Drop);
}

const Elbow* FindBareRig(const Level& level) {
    for (const Rig& rig : level.Data().Rigs) {
        if (GetConnectedPipes(rig.Elbow()).empty()) return &rig.Elbow();
    }
    return nullptr;
}

// Works in two passes: the first picks a gas joint without a buyer, the second the inlet nearest
// to it. The first loop doesn't stop at a match, so the last such joint in the list decides from
// where the distance is measured.
const Elbow* FindInletForGas(const Level& level) {
    const LevelData& data = level.Data();
    const Elbow* gas = nullptr;
    for (const Elbow& elbow : data.Elbows) {
        const Well* well = elbow.Well();
        if (!IsOpen(elbow) || !well || well->Supply.Gas <= 1) continue;
        if (std::ranges::none_of(FindConnected(elbow), &Elbow::Company)) gas = &elbow;
    }
    const Elbow* nearest = nullptr;
    for (const Elbow& inlet : data.Elbows) {
        // The test of `gas` has to come first, because `away` dereferences it. Without a gas joint
        // every inlet is skipped and the result is null.
        if (!gas || !inlet.Company() || IsBoardedUp(data, *inlet.Company())) continue;
        const auto away = [gas](const Elbow& one) { return one.Position.DistanceTo(gas->Position); };
        if (!nearest || away(inlet) < away(*nearest)) nearest = &inlet;
    }
    return nearest;
}

bool AreAllWagonsSent(const Level& level) {
    // none_of is true for an empty list, so a player without wagons must be excluded separately.
    return !level.Data().Wagons.Empty() && std::ranges::none_of(level.Data().Wagons, IsFree);
}

// A price equal to the equilibrium already counts as high. Only the buyer who pays best is
// compared, and without a buyer the result is false.
bool IsOilDear(const Level& level) {
    const Company* buyer = FindBestOilBuyer(level);
    return buyer && buyer->OilPrice() >= buyer->OilEquilibrium;
}

bool HasForgottenSilo(const Level& level) {
    const LevelData& data = level.Data();
    // At least one usable silo is required, because the last condition would also hold without
    // any. A single silo with 1 unit or more suppresses the hint.
    return std::ranges::any_of(data.Silos, IsStore) && AreAllWagonsSent(level) &&
           std::ranges::none_of(data.Silos, [](const Silo& silo) { return IsStore(silo) && silo.Supply.Oil >= 1; });
}

bool HasForgottenRefinery(const Level& level) {
    const LevelData& data = level.Data();
    return !data.Refineries.Empty() && AreAllWagonsSent(level) &&
           std::ranges::all_of(data.Refineries, [](const Refinery& one) { return one.OilSupply < 1; });
}

// Gives up as soon as any refinery has petrol to fetch. Otherwise it matches each wagon's
// operation with that of every company to find the buyer it serves.
bool AreWagonsWaitingForPetrol(const Level& level) {
    const LevelData& data = level.Data();
    if (std::ranges::any_of(data.Refineries, [](const Refinery& one) { return one.PetrolSupply >= 1; })) return false;
    return std::ranges::any_of(data.Wagons, [&](const Wagon& wagon) {
        for (const Company& buyer : data.Companies) {
            const bool isSentThere = wagon.Operation() == GetCompanyOperation(CompanyIndex(data, buyer));
            // A wagon with 1 unit or more of either product still has something to deliver and
            // isn't waiting.
            if (isSentThere && buyer.BuysPetrol()) return wagon.Supply.Oil < 1 && wagon.Supply.Petrol < 1;
        }
        return false;
    });
}

const Refinery* FindDryRefinery(const Level& level) {
    const auto& refineries = level.Data().Refineries;
    if (refineries.Empty()) return nullptr;
    // Only the last entry is examined, so an older refinery without water goes unreported. The
    // test for an empty list keeps the index from becoming -1.
    const Refinery& newest = refineries[refineries.Count() - 1];
    return newest.HasRequiredWaterSupply() ? nullptr : &newest;
}

// Applies the same two tests as FindIdleWell to one well, but regardless of which hints were
// already shown.
bool IsIdle(Level& level, int well) {
    const auto& joints = level.Data().Elbows;
    const auto waits = [&](const Elbow& joint) { return joint.WellIndex == well && IsWaiting(joint); };
    return FindMissedWell(level, well) || std::any_of(joints.begin(), joints.end(), waits);
}

// Joints that wait take precedence over wells that were missed, and both are searched in list
// order. FindMissedWell gives one finding per well, so if that one was already told, the search
// goes on with the next well.
std::optional<IdleWell> FindIdleWell(Level& level, const std::vector<ToldOfWell>& told) {
    const auto isNew = [&](const IdleWell& idle) {
        // Hints are told apart by well and text key together, so a well that was explained as
        // passed can be reported again as waiting. The string_view compares the characters of the
        // key and not its address.
        return std::ranges::find(told, ToldOfWell(idle.Well, idle.Words)) == told.end();
    };
    for (const Elbow& elbow : level.Data().Elbows) {
        const Well* well = elbow.Well();
        if (!well || !IsWaiting(elbow)) continue;
        // IsPersistent stays false, because the joint can begin to flow once the other well
        // delivers less.
        const IdleWell idle{elbow.WellIndex, well->Position, well->Radius, "hint_well_waits"};
        if (isNew(idle)) return idle;
    }
    for (int number = 0; number < level.Data().Wells.Count(); ++number) {
        const auto missed = FindMissedWell(level, number);
        if (missed && isNew(*missed)) return missed;
    }
    return {};
}

static double CountSecondsLeft(const Level& level) { return (level.LeaseEndTime() - level.CurrentTime()).Double(); }

static double CountReachableOil(const Pipe& pipe) {
    std::vector<const Well*> wells;
    double oil = 0;
    for (const Elbow* joint : FindConnected(pipe.StartElbow())) {
        const Well* well = joint->Well();
        // A well with several joints must be added only once: two joints in a well with 300 units
        // make 300 and not 600.
        if (!well || std::ranges::find(wells, well) != wells.end()) continue;
        wells.push_back(well);
        oil += well->Supply.Oil.Double();
    }
    return oil;
}

double CountSecondsToWiden(const Level& level, const Pipe& pipe) {
    // Widening proceeds along the pipe at drilling speed. With a length of 40, a speed of 2 and a
    // progress of 0.25, it takes 0.75 * 40 / 2 = 15 more seconds.
    const double left = pipe.Upgrading ? 1 - pipe.UpgradeProgress.Double() : 1;
    return left * pipe.Length.Double() / GetPipeDrillSpeed(level.Config(), pipe).Double();
}

// Returns the first pipe in list order that passes all tests. The walk through the network in
// CountReachableOil comes last, so it only runs for pipes that pass the others.
const Pipe* FindFullPipe(const Level& level) {
    const LevelData& data = level.Data();
    constexpr int Part = 5;  // the upgrade may cost at most a fifth of the player's money
    // If rigs are filling up, the player needs more wagons and not wider pipes.
    const auto fillsUp = [](const Rig& rig) {
        return rig.OverflowTimer > Fix32::Zero() || rig.OilFillFactor() > Fix32::Half();
    };
    if (level.IsDeepMode() || std::ranges::any_of(data.Rigs, fillsUp)) return nullptr;
    const double secondsLeft = CountSecondsLeft(level);
    // The flow is counted per tick, so the remaining time is converted: 100 seconds with a delay
    // of 0.05 are 2000 ticks.
    const double ticksLeft = secondsLeft / level.Config().TickDelay.Double();
    for (const Pipe& pipe : data.Pipes) {
        if (!pipe.Done || pipe.Destroyed || pipe.Upgrading || PipeIsMaxTier(level.Config(), pipe)) continue;
        if (2 * CountSecondsToWiden(level, pipe) > secondsLeft) continue;  // widening would take too long to pay off
        const double most = GetPipeOilTransferSpeed(level.Config(), pipe).Double();
        const double price = PipeUpgradePrice(level.Config(), pipe).Double();
        // The sign only tells the direction of the flow, which doesn't matter for how full the
        // pipe is.
        const double flow = std::abs(pipe.Flow.Oil.Double());
        // At a flow of 2 with 2000 ticks left, more than 4000 units must be within reach. A price
        // of 100 requires more than 500 in money.
        if (flow > 0.95 * most && price * Part < data.Money.Double() && CountReachableOil(pipe) > flow * ticksLeft)
            return &pipe;
    }
    return nullptr;
}

// Leaves out companies that are boarded up or about to change their product. If two pay the same,
// the earlier one in the list wins.
const Company* FindBestOilBuyer(const Level& level) {
    const LevelData& data = level.Data();
    const Company* best = nullptr;
    for (const Company& buyer : data.Companies) {
        const bool buys =
            buyer.BuysOil() && !IsBoardedUp(data, buyer) && !IsCompanySwitchingProduct(data, level.Config(), buyer);
        if (buys && (!best || buyer.OilPrice() > best->OilPrice())) best = &buyer;
    }
    return best;
}

bool AreSilosFull(const Level& level) {
    const LevelData& data = level.Data();
    // Only applies while plain silos are the only kind of store. Full refineries are left to
    // FindCrowdedRefinery.
    return HasUnsoldWagons(data) && !data.Silos.Empty() && data.SuperSilos.Empty() && data.Refineries.Empty() &&
           !HasRoomForOil(level);
}

int CountStuckWagons(const Level& level) {
    // Returns whether the wagon has oil but found no place to deliver it. Free space in a silo doesn't count, because
    // other wagons will fill it.
    const auto isStuck = [](const Wagon& wagon) { return wagon.Supply.Oil > 1 && !wagon.hasGoal && wagon.IdleSpot; };
    return static_cast<int>(std::ranges::count_if(level.Data().Wagons, isStuck));
}

Relief FindRelief(const Level& level) {
    const LevelData& data = level.Data();
    const LevelConfig& rules = level.Config();
    // The fallback for both branches below when the player can't pay for the better remedy.
    const Relief rest = CanAffordElbowToggle(data, rules) ? Relief::Shut : Relief::None;
    // If there is no room for oil, wagons without a buyer count as stuck, because they will soon be full.
    const bool isUnsold = std::ranges::any_of(data.Wagons, IsFree) && !HasRoomForOil(level);
    if (isUnsold || CountStuckWagons(level) > 0) {
        // Selling comes before storing, so a silo is only suggested while nobody buys oil.
        if (FindBestOilBuyer(level)) return Relief::Sell;
        return CanAffordSilo(data, rules) ? Relief::Store : rest;
    }
    if (AreWagonsWaitingForPetrol(level)) return Relief::Fetch;
    return CanAffordWagon(data, rules) && !WagonLimitReached(data, rules) ? Relief::Wagon : rest;
}

// Estimates the oil that will still be pumped before the lease ends.
static double EstimateRemainingOil(const Level& level) {
    // Assumes that each joint keeps its last rate until the end, limited by what its well holds:
    // 0.5 per tick over 2000 ticks would be 1000, but a well with 600 yields 600.
    const double ticks = CountSecondsLeft(level) / level.Config().TickDelay.Double();
    double oil = 0;
    for (const Elbow& joint : level.Data().Elbows) {
        if (IsOpen(joint) && HoldsOil(joint))
            oil += std::min(joint.LastWellTransfer.Oil.Double() * ticks, joint.Well()->Supply.Oil.Double());
    }
    return oil;
}

// Returns how many seconds the wagons need to sell all oil, including the trips to the buyer and back. The result
// contains an extra half trip, because the wagons don't all finish at the same time.
static double EstimateSecondsToSell(const Level& level, double oilToCome) {
    const LevelData& data = level.Data();
    const LevelConfig& rules = level.Config();
    const Company* buyer = FindBestOilBuyer(level);
    // With a result of 0, IsTimeToSell only becomes true when the lease itself ends within
    // `secondsAhead`.
    if (!buyer || data.Wagons.Empty()) return 0;
    const double load = WagonOilStorage(data, rules).Double();
    const double speed = rules.WagonMaxSpeed.AtOrLast(data.WagonTier).Double();
    const double handled = rules.WagonTransfer.AtOrLast(data.WagonTier).Double();
    const double pull = rules.WagonAcceleration.AtOrLast(data.WagonTier).Double();
    const auto ride = [&](double way) {  // returns the travel time in seconds, including starting and braking
        // The wagon reaches full speed only if the way is longer than it needs to start and brake.
        // With a speed of 10 and an acceleration of 5, a way of 100 takes 100 / 10 + 10 / 5 = 12
        // seconds, while a way of 5 takes 2 * sqrt(1) = 2 seconds.
        return way * pull > speed * speed ? way / speed + speed / pull : 2 * std::sqrt(way / pull);
    };
    double trips = 0, seconds = 0;
    const auto add = [&](Fix32 place, double oil) {
        const double way = std::abs((place - buyer->Position).Double());
        // Loads may be fractions: 150 units at 100 per wagon are 1.5 trips.
        const double loads = oil / load;
        trips += loads;
        // The factor 2 covers the way there and back as well as loading and unloading.
        seconds += loads * 2 * (ride(way) + load / handled);
    };
    // Oil still in the ground is spread evenly over the rigs. The division is only reached if
    // there is a rig, so the count can't be zero.
    for (const Rig& rig : data.Rigs) add(rig.Position, rig.Supply.Oil.Double() + oilToCome / data.Rigs.Count());
    for (const Silo& silo : data.Silos) {
        if (IsStore(silo)) add(silo.Position, silo.Supply.Oil.Double());
    }
    for (const SuperSilo& silo : data.SuperSilos) add(silo.Position, silo.Supply.Oil.Double());
    // Divides the work among the wagons and adds half an average trip. For 420 seconds, 15 trips
    // and 3 wagons that is 140 + 28 / 2 = 154. The test of `trips` prevents a division by zero if
    // there is no oil.
    return trips > 0 ? seconds / data.Wagons.Count() + seconds / trips / 2 : 0;
}

double EstimateSecondsToSell(const Level& level) { return EstimateSecondsToSell(level, 0); }

bool IsTimeToSell(const Level& level, double secondsAhead) {
    constexpr double Reserve = 1.1;
    // An estimate of 100 seconds is raised to 110. With 130 seconds left the answer is no, but
    // with a `secondsAhead` of 25 it is yes, because only 105 remain.
    return EstimateSecondsToSell(level, EstimateRemainingOil(level)) * Reserve >=
           CountSecondsLeft(level) - secondsAhead;
}

const Refinery* FindCrowdedRefinery(const Level& level) {
    const LevelData& data = level.Data();
    const bool isWaiting =
        std::ranges::any_of(data.Wagons, [](const Wagon& wagon) { return IsFree(wagon) && wagon.Supply.Oil > 1; });
    // As no store has room, every refinery is full at this point, and the first one can stand for
    // all.
    return isWaiting && !data.Refineries.Empty() && !HasRoomForOil(level) ? &data.Refineries[0] : nullptr;
}

std::optional<Ring> FindIdleRing(const Level& level) {
    const LevelData& data = level.Data();
    if (!ThermalEnabled(level.Config())) return {};
    for (const Well* one : FindEncircledGas(data, level.Config(), false)) {
        const Well& well = *one;
        // A well that has grown but can't grow any further isn't growing, so it stays a candidate
        // for the explanation that it is full.
        const bool isGrowing = well.ThermalGrowth > 0 && well.ThermalGrowthPossible();
        // Wells under fog are skipped, so a hint never points at one the player can't see.
        if (isGrowing || well.Supply.Oil > 0 || data.Ground.FogAt(well.Position)) continue;
        // Returns whether a pipe crosses the well. Pipes that belong to the ring around the well don't count.
        const auto reaches = [&](const Pipe& pipe) {
            return !pipe.Destroyed && !pipe.Loops && PipeCrosses(pipe, well);
        };
        const bool isReached = std::any_of(data.Pipes.begin(), data.Pipes.end(), reaches);
        const auto shut = FindEncircledGas(data, level.Config(), true);
        const bool isShut = std::ranges::find(shut, one) != shut.end();
        // The first reason that applies wins, so a pipe across the well is named even if the well
        // is also full or shared.
        return Ring{&well, isReached                       ? "hint_ring_pipe"
                           : !well.ThermalGrowthPossible() ? "hint_ring_full"
                           : isShut                        ? "hint_ring_shared"
                                                           : "hint_ring_open"};
    }
    return {};
}

bool HasIdleWagons(const Level& level) {
    const LevelData& data = level.Data();
    if (!data.Silos.Empty() || !data.SuperSilos.Empty() || !data.Refineries.Empty()) return false;
    return HasUnsoldWagons(data) || std::ranges::any_of(data.Wagons, [&](const Wagon& wagon) {
               return IsFree(wagon) && WagonIsFull(data, level.Config(), wagon);
           });
}

bool HasRunDry(const Level& level) {
    constexpr int MonthsToDrill = 2;
    const LevelData& data = level.Data();
    // Without this, a new level in which no well was reached yet would count as dry.
    const bool hasDrilled = std::any_of(data.Elbows.begin(), data.Elbows.end(),
                                        [](const Elbow& joint) { return !joint.Destroyed && joint.Well(); });
    // The last possible month still counts: if LastMonth is 12, month 10 passes and month 11
    // doesn't.
    return !level.IsDeepMode() && !data.Done && hasDrilled && !IsBusy(data) && !HasOilToCome(data) &&
           level.CurrentDate().Month + MonthsToDrill <= data.LastMonth;
}

bool IsOutOfMoney(const Level& level) {
    const LevelData& data = level.Data();
    if (level.IsDeepMode() || data.Done || IsBusy(data)) return false;
    // Without a wagon no oil can be brought to a buyer, so stored oil doesn't help and only the
    // price of a wagon matters.
    if (data.Wagons.Empty()) return !CanAffordWagon(level.Data(), level.Config());
    const int shortPipe = 30;
    // The least that lets the player go on is one joint and a short pipe of the first tier. At 50
    // per joint and 2 per unit that is 50 + 2 * 30 = 110, and exactly 110 is still enough.
    const Fix32 price = level.Config().ElbowPrice + level.Config().PipeUnitPrice[0] * shortPipe;
    return !HasOilToCome(data) && data.Money < Fix64(price);
}

}  // namespace Gushmere::Client
