/*
 * Runs moles from their purchase to their last stop. BuyMole checks and charges, and CreateMole_
 * adds a mole with a first goal. From then on DoMoleTick moves it, digs at the goal, lets it pick
 * up finds and asks FindMoleTarget for the next goal, until its goals are used up or it finds
 * something. The searches draw from data->Random and note their results in lists that the level's
 * moles share, so changing the order of searches or draws changes what later moles do.
 */
#include <algorithm>
#include <optional>

#include "core/level/Level.hpp"
#include "core/maths/Collections.hpp"
#include "core/maths/Collision.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere {

namespace {

// A triangle of a lava pool or of hard rock that a mole can choose as its target.
struct SlitherTarget {
    // Index into LavaWells or HardRockWells, depending on the search that filled the list.
    int WellIndex = -1;
    int TriangleIndex = -1;
};

// A coarse test against the bounding box. It spares the search from measuring the triangles of a
// formation that the circle can't reach.
template <class Field>
bool MeetsCircle(const Field& field, GamePosition center, Fix64 radiusSquared) {
    return Collision::CircleSquaredAABBIntersection(center.I, center.J, radiusSquared, field.Left, field.Right,
                                                    field.Top, field.Bottom);
}

// Measures to the corners alone: a circle that merely cuts an edge between two corners doesn't
// count, and neither does a distance equal to the radius.
bool HasCornerWithin(const Well& well, GamePosition center, Fix32 radiusSquared) {
    return std::any_of(well.Corners.begin(), well.Corners.end(),
                       [&](GamePosition corner) { return corner.DistanceToSquared(center) < radiusSquared; });
}

// Chooses a nearby well that no mole has found before, or returns null.
template <class IsNear>
const Well* ChooseNewWell(LevelData& data, std::vector<Well*>& found, IsNear isNear) {
    std::vector<Well*> wells;
    for (Well& well : data.Wells) {
        if (isNear(well) && !Contains(found, &well)) wells.push_back(&well);
    }
    // Leaves before the draw, so a search without candidates doesn't use up a random number.
    if (wells.empty()) return nullptr;
    // The well is noted as soon as it is chosen, before the mole gets there, so another mole can't
    // choose it in the meantime.
    found.push_back(data.Random.ChooseFromList(wells));
    return found.back();
}

std::optional<GamePosition> FindLava(LevelData& data, const LevelConfig& config, GamePosition from, Fix32 range) {
    if (config.MoleLavaRadiusSquared <= 0) return {};
    // The range is already a squared multiplier, to match the squared radius. With a radius of 2
    // and a multiplier of 3, this is 4 * 9 = 36, the square of 6.
    const Fix32 radiusSquared = config.MoleLavaRadiusSquared * range;
    const Fix64 boxRadiusSquared = Fix64(config.MoleLavaRadiusSquared) * Fix64(range);
    std::vector<SlitherTarget> targets;
    for (int w = 0; w < static_cast<int>(data.LavaWells.size()); ++w) {
        const LavaWell& lava = data.LavaWells[static_cast<size_t>(w)];
        // Lava is noted by pool: once one triangle has been chosen, the whole pool is left out.
        // Hard rock is noted by triangle instead.
        if (Contains(data.LavaWellsFound, w) || !MeetsCircle(lava, from, boxRadiusSquared)) continue;
        for (int t = 0; t < static_cast<int>(lava.Lavas.size()); ++t) {
            if (lava.Lavas[static_cast<size_t>(t)].GetMeanPosition().DistanceToSquared(from) < radiusSquared)
                targets.push_back({w, t});
        }
    }
    if (targets.empty()) return {};
    // A pool has one entry for each triangle in range, so a pool with many near triangles has more
    // entries in the draw.
    const SlitherTarget target = data.Random.ChooseFromList(targets);
    data.LavaWellsFound.push_back(target.WellIndex);
    const LavaWell& lava = data.LavaWells[static_cast<size_t>(target.WellIndex)];
    return lava.Lavas[static_cast<size_t>(target.TriangleIndex)].GetMeanPosition();
}

const Well* FindGas(LevelData& data, const LevelConfig& config, GamePosition from, Fix32 range, int replayVersion) {
    if (config.MoleGasRadiusSquared <= 0) return nullptr;
    return ChooseNewWell(data, data.GasWellsFound, [&](const Well& well) {
        if (well.Supply.Gas <= 0) return false;
        // Replay versions without this rule measure to the well's centre and ignore the range. The
        // branch has to stay, because other candidates would lead to other draws and the replay
        // would drift from its recording.
        if (!Includes(replayVersion, RuleChange::MolesSmellGasEdge))
            return well.Position.DistanceToSquared(from) < config.MoleGasRadiusSquared;
        return HasCornerWithin(well, from, config.MoleGasRadiusSquared * range);
    });
}

const Well* FindWater(LevelData& data, const LevelConfig& config, GamePosition from, Fix32 range) {
    if (config.MoleWaterRadiusSquared <= 0) return nullptr;
    // Water has its own list of found wells, so a well that holds both gas and water can be chosen
    // once for each.
    return ChooseNewWell(data, data.WaterWellsFound, [&](const Well& well) {
        return well.Supply.Water > 0 && HasCornerWithin(well, from, config.MoleWaterRadiusSquared * range);
    });
}

std::optional<GamePosition> FindHardRock(LevelData& data, const LevelConfig& config, GamePosition from, Fix32 range) {
    // Without the table of found rocks there is no search. The table has a row for each hard rock
    // well and a flag for each of its triangles, in the same order.
    if (config.MoleHardRockRadiusSquared <= 0 || !data.HardRockWellsFound) return {};
    const Fix32 radiusSquared = config.MoleHardRockRadiusSquared * range;
    const Fix64 boxRadiusSquared = Fix64(config.MoleHardRockRadiusSquared) * Fix64(range);
    std::vector<SlitherTarget> targets;
    for (int w = 0; w < static_cast<int>(data.HardRockWells.size()); ++w) {
        const RockWell& rock = *data.HardRockWells[static_cast<size_t>(w)];
        if (!MeetsCircle(rock, from, boxRadiusSquared)) continue;
        for (int t = 0; t < static_cast<int>(rock.Rocks.size()); ++t) {
            if ((*data.HardRockWellsFound)[static_cast<size_t>(w)][static_cast<size_t>(t)]) continue;
            const GamePosition middle = rock.Rocks[static_cast<size_t>(t)].GetMeanPosition();
            // The middle of a rock can lie outside the level, where a mole must not be sent.
            if (InBounds(config, middle) && middle.DistanceToSquared(from) < radiusSquared) targets.push_back({w, t});
        }
    }
    if (targets.empty()) return {};
    const SlitherTarget target = data.Random.ChooseFromList(targets);
    const RockWell& rock = *data.HardRockWells[static_cast<size_t>(target.WellIndex)];
    std::vector<bool>& found = (*data.HardRockWellsFound)[static_cast<size_t>(target.WellIndex)];
    found[static_cast<size_t>(target.TriangleIndex)] = true;
    for (size_t t = 0; t < rock.Rocks.size(); ++t) {  // also marks the rock near the mole as found
        const Fix64 distance = rock.Rocks[t].GetMeanPosition().DistanceToSquared(from);
        // The distance is measured from the mole, not from the target, and isn't scaled by the
        // range. Other wells' rocks keep their flags, even if they are just as near.
        if (!found[t] && distance < config.MoleHardRockMinDistanceSquared) found[t] = true;
    }
    return rock.Rocks[static_cast<size_t>(target.TriangleIndex)].GetMeanPosition();
}

}  // namespace

// Everything that can refuse the purchase comes before the payment, so a refused mole costs
// nothing.
Mole* Level::BuyMole(GamePosition position) {
    if (!AcceptsCommand(CommandIDs::BUYMOLE) || !CanAffordMole(*data, config)) return nullptr;
    // J grows with depth. A position below the current ground is lifted to its lower edge rather
    // than refused, and the lifted position is the one that the replay records.
    position.J = TMath::Min(position.J, data->CurrentGroundHeight);
    if (!InBounds(config, position)) return nullptr;
    const Fix64 price = Pay(Fix64(config.MolePrice), &LevelStats::SpentOnMole);
    AddDeepExpense(&CheckpointStats::SpentOnMoles, position.J, price);
    // CreateMole_ returns null just for a position out of bounds, which has been ruled out above,
    // so the result can be dereferenced.
    Mole& mole = *CreateMole_(position, false);
    if (MoleBought) MoleBought.Raise(*this, {mole, price});
    ReportPurchase(mole.Position, price);
    return &mole;
}

// A nested call belongs to another command and stores no command of its own; otherwise a replay
// would create the mole twice.
Mole* Level::CreateMole_(GamePosition position, bool nested) {
    if (!InBounds(config, position)) return nullptr;
    if (!nested) StoreReplay(CommandIDs::BUYMOLE, -1, {position.I, position.J});
    Mole& mole = data->Moles.Add(CurrentTime() + config.MoleStartDelay);
    mole.Position = GetMoleStartingPosition(config, position);
    mole.Goal = position;
    if (MoleCreated) MoleCreated.Raise(*this, {mole});
    return &mole;
}

// Returns where a mole begins: at the surface or, in deep mode, at the last checkpoint above.
GamePosition GetMoleStartingPosition(const LevelConfig& config, GamePosition position) {
    if (!config.IsDeepMode) return {position.I, Fix32::Zero()};
    // With checkpoints every 50 units, a goal at depth 120 gives Floor(2.4) * 50 = 100. The
    // distance between checkpoints must not be 0 in deep mode.
    return {position.I, Fix32::Floor(position.J / config.DeepModeCheckpointDist) * config.DeepModeCheckpointDist};
}

// A finished mole stays in data->Moles; the Done flag is what makes DoMoleTick pass over it.
void Level::FinishMole(Mole& mole) {
    mole.Done = true;
    if (mole.MoleDone) mole.MoleDone.Raise(*this, {mole});
}

// The three kinds are tested independently, so one stop can yield a diamond, an artifact and a
// gem. Each find ends the mole's journey.
void Level::PickUpFinds(Mole& mole) {
    if (config.MolePickupDiamond > 0)
        if (Diamond* diamond = ContainsDiamond(*data, config, mole.Position)) {
            diamond->PickedUp = true;
            // This event is raised before the diamond is counted, DiamondAcquired after it.
            // Handlers that read OwnedDiamonds see different numbers.
            if (diamond->DiamondPickedUp) diamond->DiamondPickedUp.Raise(*this, {*diamond});
            ++data->OwnedDiamonds;
            if (Stats) Stats->FoundDiamond = true;
            if (DiamondAcquired) DiamondAcquired.Raise(*this, {*diamond});
            FinishMole(mole);
        }
    if (config.MolePickupArtifact > 0)
        if (LevelArtifact* artifact = ContainsArtifact(*data, config, mole.Position)) {
            artifact->PickedUp = true;
            if (artifact->ArtifactPickedUp) artifact->ArtifactPickedUp.Raise(*this, {*artifact});
            if (Stats) Stats->FoundArtifact = artifact->Name;
            if (ArtifactAcquired) ArtifactAcquired.Raise(*this, {*artifact});
            FinishMole(mole);
        }
    if (config.MolePickupGem > 0)
        if (DeepModeGem* gem = ContainsGem(*data, config, mole.Position)) {
            gem->PickedUp = true;
            if (gem->GemPickedUp) gem->GemPickedUp.Raise(*this, {*gem});
            ++data->PickedUpGems;
            data->Money += config.DeepModeGemReward;
            if (GemAcquired) GemAcquired.Raise(*this, {*gem});
            FinishMole(mole);
        }
}

void Level::DoMoleTick() {
    // The distance for one tick: a speed of 2, a multiplier of 1.5 and a tick of 0.1 give 0.3.
    const Fix32 step = config.MoleSpeed * config.MoleSpeedMultiplier * config.TickDelay;
    const Fix32 itemTime = config.MoleCellTimeItemFactor * config.MoleCellTime;
    for (Mole& mole : data->Moles) {
        if (mole.Done || CurrentTime() - mole.CreationTime < config.MoleStartDelay) continue;
        // The exact comparison works because MoveTowards returns the goal itself for the last
        // step. Resetting GoalTime on the way lets the arrival be recognised below.
        if (mole.Position != mole.Goal) {
            mole.GoalTime = Fix32::Zero();
            mole.Position = MoveTowards(mole.Position, mole.Goal, step);
            continue;
        }
        // A time of 0 marks the first tick at the goal, so the stop is counted and the ground dug
        // open once.
        if (mole.GoalTime == 0) {
            ++mole.Goals;
            data->Ground.DigOpen(mole.Position);
        }
        mole.GoalTime += config.TickDelay;
        // True in the one tick that crosses itemTime. With an itemTime of 1 and ticks of 0.4, the
        // times are 0.4, 0.8 and 1.2, and the mole picks up at 1.2.
        if (mole.GoalTime >= itemTime && mole.GoalTime - config.TickDelay < itemTime) PickUpFinds(mole);
        if (mole.GoalTime < config.MoleCellTime) continue;
        // Goals includes the first goal, which the player chose. If MoleCells is 3.7, the mole
        // finishes at its third stop.
        if (mole.Goals < Fix32::FloorToInt(config.MoleCells)) {
            mole.Goal = FindMoleTarget(mole);
            if (mole.MoleTargetChanged) mole.MoleTargetChanged.Raise(*this, {mole});
        } else {
            FinishMole(mole);
        }
    }
}

GamePosition Level::MoveTowards(GamePosition position, GamePosition goal, Fix32 step) {
    // Jumping to the goal within the last step prevents the mole from overshooting and swinging
    // around it.
    return position.DistanceToSquared(goal) < step * step ? goal : position + (goal - position).Normalized() * step;
}

// Looks for lava first, then gas, water and hard rock, and finds each object only once. If nothing is left, chooses a
// random cell nearby.
GamePosition Level::FindMoleTarget(Mole& mole) {
    const GamePosition from = mole.Position;
    const Fix32 range = config.MoleSearchRangeMultiplier * config.MoleSearchRangeMultiplier;
    if (const auto lava = FindLava(*data, config, from, range)) return *lava;
    // The mole heads for the centre of the well, although the search may have measured to a
    // corner.
    if (const Well* gas = FindGas(*data, config, from, range, ReplayVersion)) return gas->Position;
    if (const Well* water = FindWater(*data, config, from, range)) return water->Position;
    if (const auto rock = FindHardRock(*data, config, from, range)) return *rock;
    return RandomCellNear(from);
}

GamePosition Level::RandomCellNear(GamePosition position) {
    GamePosition cell;
    for (int tries = 0; tries < 1000; ++tries) {  // the rules ensure that a few are enough
        cell.I = TMath::Clamp(
            data->Random.Range(position.I - config.MoleHorizontalDistance, position.I + config.MoleHorizontalDistance),
            -config.LevelHalfWidth, config.LevelHalfWidth);
        cell.J = TMath::Clamp(
            data->Random.Range(position.J - config.MoleVerticalDistance, position.J + config.MoleVerticalDistance),
            config.MoleMargin, data->CurrentGroundHeight - config.MoleMargin);
        // Tested after clamping, since a cell pulled back to the edge of the level can end up too
        // close. If each try fails, the last cell is used all the same.
        if (cell.DistanceTo(position) >= config.MoleMinDistance) break;
    }
    return cell;
}

}  // namespace Gushmere
