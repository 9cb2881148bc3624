/*
 * Drives the wagons: picks a goal for a wagon that has none, moves it there, and transfers oil or
 * petrol until there is nothing left to do. DoWagonTick controls this and calls PlanWagon, which
 * updates the predictions and then lets GoalSearch score the possible targets. GoalSearch also
 * leaves flags on the wagon, such as ShouldTargetOil and _isEmptyingSilo, from which WharfWagon
 * and UnloadWagon later choose the direction of the transfer. The goals of wagons under way enter
 * the scores through predicted fill levels, so they influence where the next wagon goes.
 */
#include "core/level/Level.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {

// Chooses a wagon's next target. Each possible target gets a score, and the first one with the highest score above zero
// wins.
class GoalSearch {
public:
    GoalSearch(Level& level, Wagon& wagon) : level(level), data(level.Data()), config(level.Config()), wagon(wagon) {}

    // Sets the wagon's flags and returns the type and index of its goal, or None and -1. A search
    // object is meant for one run, because `best` keeps the highest score so far. Only a higher
    // score replaces it, so the order of the calls below settles ties.
    std::pair<WagonGoalType, int> Run() {
        wagon._isEmptyingSilo = false;
        const WagonOperation operation = wagon.Operation();
        const bool serves = operation == WagonOperation::Left || operation == WagonOperation::Right;
        const Company* company = serves ? &data.Companies[operation == WagonOperation::Left ? 0 : 1] : nullptr;
        const bool switching = company && IsCompanySwitchingProduct(level.Data(), level.Config(), *company);
        // If the buyer is about to switch products, wagons already bring the next product.
        wagon.ShouldTargetOil = company ? switching != company->BuysOil() : true;
        // For a buyer of oil alone that is about to switch, `true != true` gives false for oil and
        // `true != false` gives true for petrol. Wagons without a buyer handle oil only.
        wagon.ShouldTargetPetrol = company ? switching != company->BuysPetrol() : false;

        const bool fetches = operation == WagonOperation::Rig;
        const bool unwantedOil = !wagon.ShouldTargetOil && oil > 0;
        const bool unwantedPetrol = !wagon.ShouldTargetPetrol && petrol > 0;
        const bool takesOil = petrol == 0 && wagon.ShouldTargetOil;
        if (operation != WagonOperation::None && takesOil) ConsiderRigs();
        if (fetches || (serves && unwantedOil)) ConsiderUnloadingIntoSilos();
        if (fetches || unwantedOil || unwantedPetrol) ConsiderUnloadingIntoRefineries();
        if (serves && takesOil) ConsiderLoadingFromSilos();
        // Must stay the last step for wagons that fetch, since it sets _isEmptyingSilo if it finds
        // the best goal. A later goal of another type would leave the flag wrong.
        if (fetches && petrol == 0) ConsiderFetchingForRefinery();
        if (serves) ConsiderLoadingFromRefineries(takesOil);
        if (serves && !switching) ConsiderCompany(operation == WagonOperation::Left ? 0 : 1);

        if (type == WagonGoalType::SiloToRefinery || type == WagonGoalType::SuperSiloToRefinery) {
            // Asks for a refinery as if one unit of oil were aboard, because the wagon has yet to
            // load it. The index lets UpdateWagonPriorities count the oil in advance; after
            // loading, the wagon plans again.
            const Refinery* refinery = BestRefinery(Fix64::Zero(), Fix64::One(), Fix64::Zero()).first;
            if (!refinery) return {WagonGoalType::None, -1};
            wagon.targetRefineryToFillIndex = refinery->Index;
        }
        return {type, index};
    }

private:
    bool Consider(Fix64 score, WagonGoalType newType, int newIndex) {
        if (score <= best) return false;
        best = score;
        type = newType;
        index = newIndex;
        return true;
    }

    // Returns priority + factor * part without rounding.
    static Fix64 Weigh(Fix32 priority, Fix32 factor, Fix32 part) {
        return Fix64(priority) + Fix32::Mul64(factor, part);
    }
    // The basic score of a target that is of no use now, such as a full silo for unloading.
    // Distance and other terms are still added to it, so it takes part in the comparison like
    // other scores.
    Fix64 Ignore() const { return Fix64(config.WagonAIIgnorePrio); }
    Fix64 SiloDistance(Fix32 position) const {
        return Fix64(config.WagonAISiloDistancePrioFactor * Fix32::Abs(wagon.Position - position));
    }
    Fix64 RefineryDistance(Fix32 position) const {
        return Fix64(config.WagonAIRefineryDistancePrioFactor * Fix32::Abs(wagon.Position - position));
    }
    bool IsUsable(const Refinery& refinery) const {
        return !refinery.HasExploded || config.RefineryExplodedWagonTargetable;
    }

    // Returns how urgently a rig needs to be emptied, based on its expected content.
    Fix64 RigPriority(const Rig& rig) const {
        // Extends the recent change into the future and adds what the wagons heading there
        // contribute. With 50 oil, a change of +2, a factor of 10 and a wagonPriority of -30, the
        // expected content is 50 + 20 - 30 = 40, which is a fill of 0.4 for a capacity of 100.
        const Fix64 change = rig.Supply.Oil - rig.PreviousSupply2.Oil;
        const Fix64 factor(change > 0 ? config.RigFillPredictionPositiveFactor
                                      : config.RigFillPredictionNegativeFactor);
        const Fix32 fill = Fix32(rig.Supply.Oil + factor * change + rig.wagonPriority) / config.RigOilCapacity;
        Fix64 priority;
        if (fill <= 0) {
            priority = Ignore() * (level.AppliesRule(RuleChange::WagonsShunEmptyRigs) ? 5 : 1);
        } else {
            priority = Fix64(config.WagonAIRigRoomPrioFactor) *
                       (Fix64::Pow(Fix64(fill), Fix64(config.WagonAIRigFillPrioExponent)) *
                        Fix64(config.WagonAIRigFillPrioFactor));
        }
        if (rig.OverflowTimer > 0)
            priority += Weigh(config.WagonAIRigOverflowPrio, config.WagonAIRigOverflowPrioFactor, rig.OverflowTimer);
        for (const int pipeIndex : rig.connectedPipes) {
            const Pipe& pipe = data.Pipes[pipeIndex];
            if (!pipe.Destroyed && (pipe.StartElbowIndex == rig.ElbowIndex || pipe.EndElbowIndex == rig.ElbowIndex))
                priority += Fix64(config.WagonAIRigPipeFlowPrioFactor) * Fix64::Abs(pipe.Flow.Oil);
        }
        return priority;
    }

    void ConsiderRigs() {
        if (oilFree == 0) return;  // a full wagon would give every rig a score of 0
        // Weighs the rig by the wagon's free space. The distance to the rig plays no part, unlike
        // for silos and refineries.
        for (const Rig& rig : data.Rigs) Consider(RigPriority(rig) * Fix64(oilFree), WagonGoalType::Rig, rig.index);
    }

    // Compares all silos as the wagon's next destination, and returns whether one of them is better than the best
    // destination so far. `worth` computes a silo's score from the free fraction that it is expected to have. `fill` is
    // the wagon's filled fraction when unloading, and its free fraction when loading.
    template <class Worth>
    bool ConsiderStores(WagonGoalType siloType, WagonGoalType superSiloType, Fix32 fill, Worth worth) {
        const Fix64 own = Fix32::Mul64(fill, config.WagonAISiloPrioWagonFactor);
        bool chosen = false;
        for (const Silo& silo : data.Silos) {
            if (silo.Merged || silo.Converted) continue;
            // `|=` evaluates Consider for every silo in use; `||` would skip the remaining ones
            // after the first success.
            chosen |=
                Consider(worth(silo.predictedFreeFraction) + SiloDistance(silo.Position) + own, siloType, silo.index);
        }
        for (const SuperSilo& silo : data.SuperSilos)
            chosen |= Consider(worth(silo.predictedFreeFraction) + SiloDistance(silo.Position) + own, superSiloType,
                               silo.index);
        return chosen;
    }

    void ConsiderUnloadingIntoSilos() {
        const Fix64 wanted = Weigh(config.WagonAIUnloadSiloFillPrio, config.WagonAIUnloadSiloFillPrioFactor, oilFree);
        ConsiderStores(WagonGoalType::Silo, WagonGoalType::SuperSilo, oilFilled,
                       [&](Fix32 free) { return free > 0 && oil > 0 ? wanted : Ignore(); });
    }

    void ConsiderLoadingFromSilos() {
        ConsiderStores(WagonGoalType::Silo, WagonGoalType::SuperSilo, oilFree, [&](Fix32 free) {
            // The predicted fill, which already leaves out what other wagons are on their way to
            // load. With the rule, a silo that is 0.8 full is weighed by 0.8. Without it, the
            // wagon's own fill is used, which is the same for every silo.
            const Fix32 full = 1 - free;
            return full <= 0 ? Ignore()
                             : Weigh(config.WagonAILoadSiloFillPrio, config.WagonAILoadSiloFillPrioFactor,
                                     level.AppliesRule(RuleChange::WagonsSeekFullSilos) ? full : oilFilled);
        });
    }

    void ConsiderFetchingForRefinery() {
        // Just decides whether fetching is worthwhile at all. The refinery that is to receive the
        // oil is chosen by score at the end of Run.
        const Refinery* emptiest = nullptr;
        for (const Refinery& refinery : data.Refineries)
            if (IsUsable(refinery) &&
                (!emptiest || refinery.predictedFreeOilFraction > emptiest->predictedFreeOilFraction))
                emptiest = &refinery;
        if (!emptiest || emptiest->predictedFreeOilFraction <= 0) return;
        const Fix64 wanted = Weigh(config.WagonAILoadSiloFillPrio, config.WagonAILoadSiloFillPrioFactor, oilFree);
        // Remembers that the wagon is to load at the silo. Without this flag, WharfWagon would let
        // a wagon of this operation unload there.
        wagon._isEmptyingSilo = ConsiderStores(WagonGoalType::SiloToRefinery, WagonGoalType::SuperSiloToRefinery,
                                               oilFree, [&](Fix32 free) { return 1 - free <= 0 ? Ignore() : wanted; });
    }

    // Returns the best refinery for unloading these amounts, or null if none has a score above `least`.
    std::pair<const Refinery*, Fix64> BestRefinery(Fix64 least, Fix64 oilSupply, Fix64 petrolSupply) const {
        // Petrol in a wagon that should carry oil is what gets unloaded, so the refinery's petrol
        // storage counts instead of its oil storage.
        const bool unloadsPetrol = wagon.ShouldTargetOil && petrolSupply > 0;
        const Fix64 own = Fix32::Mul64(unloadsPetrol ? petrolFilled : oilFilled, config.WagonAIRefineryPrioWagonFactor);
        const Refinery* chosen = nullptr;
        for (const Refinery& refinery : data.Refineries) {
            if (!IsUsable(refinery)) continue;
            const Fix32 free = unloadsPetrol ? refinery.predictedFreePetrolFraction : refinery.predictedFreeOilFraction;
            Fix64 score = Ignore();
            if (free > 0 && (unloadsPetrol || oilSupply > 0)) {
                score = Weigh(config.WagonAIUnloadRefineryFillPrio, config.WagonAIUnloadRefineryFillPrioFactor, free);
                // A refinery without the required water or without room for petrol loses its whole
                // score for free space, and just the distance and the wagon's own term remain.
                // Otherwise, its water level adds to the score.
                if (!unloadsPetrol)
                    score = refinery.HasRequiredWaterSupply() && refinery.HasFreePetrolStorage()
                                ? score + Weigh(config.WagonAIUnloadRefineryWaterFillPrio,
                                                config.WagonAIUnloadRefineryWaterFillPrioFactor,
                                                1 - refinery.predictedFreeWaterFraction)
                                : Fix64::Zero();
            }
            score += RefineryDistance(refinery.Position) + own;
            if (score > least) {
                least = score;
                chosen = &refinery;
            }
        }
        return {chosen, least};
    }

    void ConsiderUnloadingIntoRefineries() {
        const auto [refinery, score] = BestRefinery(best, oil, petrol);
        if (refinery) Consider(score, WagonGoalType::Refinery, refinery->Index);
    }

    // Considers each refinery as the wagon's next goal. Oil is scored by the wagon's free space, and petrol by the
    // refinery's stock.
    void ConsiderLoadingFromRefineries(bool takesOil) {
        const bool takesPetrol = oil == 0 && wagon.ShouldTargetPetrol;
        for (const Refinery& refinery : data.Refineries) {
            if (!IsUsable(refinery)) continue;
            const Fix64 distance = RefineryDistance(refinery.Position);
            if (takesOil) {
                const Fix64 worth = 1 - refinery.predictedFreeOilFraction <= 0
                                        ? Ignore()
                                        : Weigh(config.WagonAILoadRefineryOilFillPrio,
                                                config.WagonAILoadRefineryOilFillPrioFactor, oilFree);
                // The flag changes only with a new best score, so a refinery that loses the
                // comparison leaves it alone. UpdateWagonPriorities reads it to reserve either
                // petrol or oil.
                if (Consider(worth + distance, WagonGoalType::Refinery, refinery.Index))
                    wagon.isTargetingRefineryPetrol = false;
            }
            if (takesPetrol) {
                const Fix32 full = 1 - refinery.predictedFreePetrolFraction;
                const Fix64 worth = full <= 0 ? Ignore()
                                              : Weigh(config.WagonAILoadRefineryPetrolFillPrio,
                                                      config.WagonAILoadRefineryPetrolFillPrioFactor, full);
                const Fix64 own = Fix32::Mul64(petrolFree, config.WagonAIRefineryPrioWagonFactor);
                if (Consider(worth + distance + own, WagonGoalType::Refinery, refinery.Index))
                    wagon.isTargetingRefineryPetrol = true;
            }
        }
    }

    void ConsiderCompany(int companyIndex) {
        // An empty wagon scores 0, which is not above the starting score, so it isn't sent to a
        // buyer. Distance doesn't count here.
        if (wagon.ShouldTargetOil)
            Consider(Fix64(config.WagonAICompanyPrioFactor * oilFilled), WagonGoalType::Company, companyIndex);
        if (wagon.ShouldTargetPetrol)
            Consider(Fix64(config.WagonAICompanyPrioFactor * petrolFilled), WagonGoalType::Company, companyIndex);
    }

    const Level& level;
    const LevelData& data;
    const LevelConfig& config;
    Wagon& wagon;
    // Taken once, when the search is created. Members are initialised in the order of their
    // declaration, so these must stay below `level` and `wagon`, and the free fractions below the
    // filled ones.
    const Fix64 oil = wagon.Supply.Oil;
    const Fix64 petrol = wagon.Supply.Petrol;
    const Fix32 oilFilled = WagonOilFilledFactor(level.Data(), level.Config(), wagon);
    const Fix32 petrolFilled = WagonPetrolFilledFactor(level.Data(), level.Config(), wagon);
    const Fix32 oilFree = 1 - oilFilled;
    const Fix32 petrolFree = 1 - petrolFilled;
    Fix64 best;
    WagonGoalType type = WagonGoalType::None;
    int index = -1;
};

}  // namespace

std::pair<WagonGoalType, int> Level::FindWagonGoal(Wagon& wagon) { return GoalSearch(*this, wagon).Run(); }

// Predicts which fraction of each silo and refinery will be free when all wagons heading there have arrived. For each
// rig, adds up the free space in the wagons heading there. Until the last loops, the predicted fractions hold amounts.
void Level::UpdateWagonPriorities() {
    for (Rig& rig : data->Rigs) rig.wagonPriority = Fix64::Zero();
    for (Silo& silo : data->Silos) silo.predictedFreeFraction = Fix32::Zero();
    for (SuperSilo& silo : data->SuperSilos) silo.predictedFreeFraction = Fix32::Zero();
    for (Refinery& refinery : data->Refineries)
        refinery.predictedFreeOilFraction = refinery.predictedFreePetrolFraction = refinery.predictedFreeWaterFraction =
            Fix32::Zero();

    const Fix32 capacity = WagonOilStorage(*data, config);
    for (const Wagon& wagon : data->Wagons) {
        // The wagon that is being planned has no goal yet, so it doesn't influence its own choice.
        if (!wagon.hasGoal) continue;
        const bool serves = wagon.Operation() == WagonOperation::Left || wagon.Operation() == WagonOperation::Right;
        const Fix32 oil(wagon.Supply.Oil);
        // Oil that will arrive counts as positive, and oil that will be taken as negative. For an
        // empty wagon with a capacity of 20 that loads at a silo, the sum falls by 20.
        const auto visitStore = [&](auto& store, WagonGoalType toRefinery) {
            if (wagon.goalType == toRefinery) {
                Refinery* refinery = data->Refineries.Find(wagon.targetRefineryToFillIndex);
                if (!refinery) return;
                refinery->predictedFreeOilFraction += TMath::Min(Fix32(store.Supply.Oil), capacity);
                store.predictedFreeFraction -= capacity - oil;
            } else if (serves) {
                store.predictedFreeFraction -= capacity - oil;
            } else if (wagon.Operation() == WagonOperation::Rig) {
                store.predictedFreeFraction += oil;
            }
        };
        if (wagon.TargetSiloIndex() >= 0) {
            visitStore(data->Silos[wagon.TargetSiloIndex()], WagonGoalType::SiloToRefinery);
        } else if (wagon.TargetSuperSiloIndex() >= 0) {
            visitStore(data->SuperSilos[wagon.TargetSuperSiloIndex()], WagonGoalType::SuperSiloToRefinery);
        } else if (wagon.TargetRigIndex() >= 0 && wagon.Operation() != WagonOperation::None) {
            data->Rigs[wagon.TargetRigIndex()].wagonPriority +=
                Fix32::Mul64(config.RigFillPredictionWagonFactor, capacity - oil);
        } else if (wagon.TargetRefineryIndex() >= 0) {
            Refinery& refinery = data->Refineries[wagon.TargetRefineryIndex()];
            if (serves && wagon.isTargetingRefineryPetrol)
                refinery.predictedFreePetrolFraction -= WagonPetrolFreeSpace(*data, config, wagon);
            else if (serves)
                refinery.predictedFreeOilFraction -= capacity - oil;
            else if (wagon.Operation() == WagonOperation::Rig)
                refinery.predictedFreeOilFraction += oil;
        }
    }

    // Turns the amount into a free fraction. A silo with 60 of 100 and a change of -20 gets 1 - 40
    // / 100 = 0.6. If more is expected than fits, the fraction is negative, which is why the
    // scores test for values up to zero and not for zero alone.
    const auto free = [](Fix32 change, Fix64 supply, Fix32 storage) { return 1 - (change + Fix32(supply)) / storage; };
    for (Silo& silo : data->Silos)
        silo.predictedFreeFraction = free(silo.predictedFreeFraction, silo.Supply.Oil, silo.OilStorage());
    for (SuperSilo& silo : data->SuperSilos)
        silo.predictedFreeFraction = free(silo.predictedFreeFraction, silo.Supply.Oil, config.SuperSiloOilStorage);
    for (Refinery& r : data->Refineries) {
        r.predictedFreePetrolFraction =
            free(r.predictedFreePetrolFraction, r.PetrolSupply, config.RefineryPetrolStorage);
        r.predictedFreeOilFraction = free(r.predictedFreeOilFraction, r.OilSupply, config.RefineryOilStorage);
        r.predictedFreeWaterFraction = free(Fix32::Zero(), r.WaterSupply, config.RefineryWaterStorage);
    }
}

// Finds a spot beside a building where few other wagons wait. Only the right buyer's wagons wait at refineries.
Fix32 Level::FindWagonIdleSpot(const Wagon& wagon) const {
    Fix32 best(-999);
    Fix32 result;
    const Fix32 penalty = config.IdleSpotExistingWagonPrio;
    // True if waiting wagons can only lower a score. That needs a penalty that isn't positive, and
    // a total that can't overflow Fix32. The product is taken in 64 bits and compared with half of
    // the negative range, which leaves room for the rest of the score. With a raw penalty of
    // -65536 and 100 wagons it is -6553600, far above the limit of -1073741824.
    const bool doOthersDeter = penalty <= 0 && int64_t{penalty.m_rawValue} * data->Wagons.Count() > INT32_MIN / 2;
    const auto consider = [&](Fix32 spot) {
        Fix32 score = Fix32::One();
        const Fix32 distance = Fix32::Abs(spot - wagon.Position);
        // Up to this distance, spots are equally good, so the number of waiting wagons and then
        // the order of the calls below decide.
        if (distance > config.IdleSpotMaxObjectDistance)
            score += config.IdleSpotObjectDistancePrioFactor * distance + config.IdleSpotObjectDistancePrio;
        if (doOthersDeter && score <= best) return;  // avoids an expensive count that couldn't change the result
        int waiting = 0;
        // Spots are compared exactly, which works because they are computed from the same building
        // in the same way. PlanWagon clears the wagon's own spot beforehand, so that it doesn't
        // count itself.
        for (const Wagon& other : data->Wagons) waiting += other.IdleSpot == spot;
        score += penalty * waiting;
        if (score <= best) return;
        best = score;
        result = spot;
    };
    if (wagon.Operation() == WagonOperation::Right && data->Companies[1].BuysPetrol()) {
        for (const Refinery& refinery : data->Refineries) consider(refinery.Position - config.RefineryHalfWidth);
        return result;
    }
    for (const Silo& silo : data->Silos) {
        if (silo.Merged || silo.Converted) continue;
        consider(silo.Position + config.SiloIdleSpotDistance);
        consider(silo.Position - config.SiloIdleSpotDistance);
    }
    for (const Rig& rig : data->Rigs) {
        consider(rig.Position - config.RigIdleSpotDistance);
        consider(rig.Position + config.RigIdleSpotDistance);
    }
    return result;
}

bool WagonAtGoal(const LevelConfig& config, const Wagon& wagon) {
    // Speed is a distance per tick, as DoWagonTick sets it, so WagonMaxSpeedWharfing is compared
    // on that scale.
    return wagon.hasGoal && Fix32::Abs(wagon.Position - wagon.goalPosition - wagon.Offset) < config.WagonRange &&
           wagon.Speed < config.WagonMaxSpeedWharfing;
}

// Transfers one tick's amount from the wagon to a silo, super silo or refinery. Returns true when there is nothing left
// to do.
bool Level::UnloadWagon(Wagon& wagon) {
    if (Silo* silo = wagon.TargetSilo()) {
        if ((silo->Converted || silo->Merged) && AppliesRule(RuleChange::WagonsLeaveGoneSilos)) return true;
        EmptyWagonIntoSilo(wagon, *silo);
        return WagonIsEmpty(wagon) || SiloIsFull(*silo);
    }
    if (SuperSilo* superSilo = wagon.TargetSuperSilo()) {
        EmptyWagonIntoSuperSilo(wagon, *superSilo);
        return WagonIsEmpty(wagon) || SuperSiloIsFull(config, *superSilo);
    }
    // There must be a refinery here: WharfWagon calls this only with one of the three targets set.
    Refinery& refinery = *wagon.TargetRefinery();
    if (!wagon.ShouldTargetPetrol && wagon.Supply.Petrol > 0) {
        EmptyWagonIntoRefineryPetrol(wagon, refinery);
        return WagonIsEmpty(wagon) || RefineryIsFullPetrol(config, refinery);
    }
    EmptyWagonIntoRefineryOil(wagon, refinery);
    return WagonIsEmpty(wagon) || RefineryIsFullOil(config, refinery);
}

// Transfers one tick's amount between the wagon and its target. Returns true when there is nothing left to do.
bool Level::WharfWagon(Wagon& wagon) {
    if (Rig* rig = wagon.TargetRig()) {
        LoadWagonFromRig(wagon, *rig);
        return WagonIsFull(*data, config, wagon) || rig->Supply.Oil <= 0;
    }
    const WagonOperation operation = wagon.Operation();
    Silo* silo = wagon.TargetSilo();
    SuperSilo* superSilo = wagon.TargetSuperSilo();
    Refinery* refinery = wagon.TargetRefinery();
    const bool unwantedPetrol = !wagon.ShouldTargetPetrol && wagon.Supply.Petrol > 0;
    const bool unwantedOil = !wagon.ShouldTargetOil && wagon.Supply.Oil > 0;
    // Unloading comes first for wagons that fetch from rigs and for unwanted cargo. A wagon with
    // _isEmptyingSilo set is at the silo to load, so it passes on to the code below.
    if (!wagon._isEmptyingSilo && (operation == WagonOperation::Rig || unwantedOil || unwantedPetrol) &&
        (silo || superSilo || refinery))
        return UnloadWagon(wagon);
    if (operation == WagonOperation::None || (operation == WagonOperation::Rig && !wagon._isEmptyingSilo)) return true;
    if (silo) {
        FillWagonFromSilo(wagon, *silo);
        return WagonIsFull(*data, config, wagon) || silo->Supply.Oil <= 0;
    }
    if (superSilo) {
        FillWagonFromSuperSilo(wagon, *superSilo);
        return WagonIsFull(*data, config, wagon) || superSilo->Supply.Oil <= 0;
    }
    if (Company* company = wagon.TargetCompany()) {
        // The buyer may have begun to switch since the goal was chosen. The wagon then leaves with
        // its cargo and plans again.
        if (IsCompanySwitchingProduct(*data, config, *company)) return true;
        EmptyWagonIntoCompany(wagon, *company);
        return WagonIsEmpty(wagon);
    }
    if (!refinery) return true;
    if (wagon.ShouldTargetPetrol) {
        // Unwanted oil was handled above, so oil that is still aboard is wanted as well. It goes
        // into the refinery before petrol is loaded, which keeps the two apart.
        if (wagon.Supply.Oil == 0)
            FillWagonFromRefineryPetrol(wagon, *refinery);
        else
            EmptyWagonIntoRefineryOil(wagon, *refinery);
        return refinery->PetrolSupply <= 0 || WagonIsFull(*data, config, wagon);
    }
    if (!wagon.ShouldTargetOil) return WagonIsFull(*data, config, wagon);
    if (wagon.Supply.Petrol == 0)
        FillWagonFromRefineryOil(wagon, *refinery);
    else
        EmptyWagonIntoRefineryPetrol(wagon, *refinery);
    return refinery->OilSupply <= 0 || WagonIsFull(*data, config, wagon);
}

void Level::PlanWagon(Wagon& wagon) {
    // Restarts the interval even if no goal is found, so that an idle wagon searches again after
    // WagonAIInterval and not in every tick.
    wagon.LastGoalChange = Fix32::Zero();
    // Needed for each wagon, because wagons planned earlier in the same tick have new goals that
    // change the predictions.
    UpdateWagonPriorities();
    const auto [type, index] = FindWagonGoal(wagon);
    switch (type) {
        case WagonGoalType::Silo:
        case WagonGoalType::SiloToRefinery:
            wagon.SetTargetSiloIndex(index);
            break;
        case WagonGoalType::SuperSilo:
        case WagonGoalType::SuperSiloToRefinery:
            wagon.SetTargetSuperSiloIndex(index);
            break;
        case WagonGoalType::Rig:
            wagon.SetTargetRigIndex(index);
            break;
        case WagonGoalType::Company:
            wagon.SetTargetCompanyIndex(index);
            break;
        case WagonGoalType::Refinery:
            wagon.SetTargetRefineryIndex(index);
            break;
        case WagonGoalType::None:
            wagon.ClearTarget();
            break;
    }
    // SiloToRefinery shares its setter with Silo, so the type is what tells UpdateWagonPriorities
    // that the oil goes on to a refinery.
    wagon.goalType = type;
    wagon.IdleSpot.reset();
    if (!wagon.hasGoal) wagon.IdleSpot = FindWagonIdleSpot(wagon);
}

void Level::DoWagonTick() {
    if (data->Wagons.Empty()) return;
    const Fix32 delay = config.TickDelay;
    // Speed is kept as distance per tick, so accelerations are multiplied by the delay twice and
    // the top speed once. With a delay of 0.5, an acceleration of 4 becomes 1 and a top speed of
    // 10 becomes 5.
    const Fix32 acceleration = WagonAcceleration(*data, config) * delay * delay;
    const Fix32 deceleration = WagonDeceleration(*data, config) * delay * delay;
    const Fix32 maxSpeed = WagonMaxSpeed(*data, config) * delay;
    for (Wagon& wagon : data->Wagons) {
        wagon.LastGoalChange += delay;
        if (!wagon.Wharfing) {
            if (!wagon.hasGoal && wagon.LastGoalChange >= config.WagonAIInterval) PlanWagon(wagon);
            const Fix32 target = wagon.hasGoal ? wagon.goalPosition : wagon.IdleSpot.value_or(Fix32::Zero());
            const Fix32 aim = target + wagon.Offset;
            // Lowers the allowed speed as the wagon approaches. With a deceleration of 1 and a
            // factor of 0.5, it is 6 at a distance of 10 and still 1 at the aim, so the wagon
            // doesn't get stuck just before it.
            const Fix32 braking =
                deceleration * (1 + config.WagonBrakingDistanceFactor * Fix32::Abs(aim - wagon.Position));
            wagon.Speed = TMath::Min(TMath::Min(wagon.Speed + acceleration, braking), maxSpeed);
            wagon.Position = TMath::Clamp(aim, wagon.Position - wagon.Speed, wagon.Position + wagon.Speed);
        }
        // Checked again in every tick, even during a transfer, so a wagon that loses its goal
        // starts to move again. A wagon that has just arrived begins its transfer in the same
        // tick.
        wagon.Wharfing = WagonAtGoal(config, wagon);
        if (wagon.Wharfing && WharfWagon(wagon)) {
            wagon.ClearTarget();
            wagon.Wharfing = false;
        }
    }
}

}  // namespace Gushmere
