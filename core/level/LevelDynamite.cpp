/*
 * Takes dynamite from purchase to explosion. A purchase uses up one piece of the stock and adds a
 * carrier to the level; from then on DoDynamiteTick moves the carriers and sets off the charges
 * that are due. Both are tracked separately, because the carrier walks on after the drop while the
 * charge waits at the target. Explosions draw from the level's own random generator, so the order
 * in which rocks are checked affects later draws.
 */
#include "core/level/Level.hpp"
#include "core/maths/Collision.hpp"

namespace Gushmere {

// Dynamite is bought in the town, so placing it costs nothing.
Dynamite* Level::BuyDynamite_(GamePosition position, bool nested) {
    if (!AcceptsCommand(CommandIDs::BUYDYNAMITE)) return nullptr;
    if (!CanAffordDynamite(*data))
        return Refuse(CouldNotAffordException("Could not afford to buy dynamite while we are playing a replay"));
    // CreateDynamite_ repeats this check, but it must also come before the next two steps.
    // Otherwise a target that doesn't fit would be recorded and use up a piece without placing it.
    if (!DynamiteFits(config, position)) return nullptr;
    if (!nested) StoreReplay(CommandIDs::BUYDYNAMITE, -1, {position.I, position.J});
    --data->RemainingDynamite;
    return CreateDynamite_(position);
}

Dynamite* Level::CreateDynamite_(GamePosition position) {
    if (!DynamiteFits(config, position)) return nullptr;
    Dynamite& dynamite =
        data->Dynamite.Add(GetMoleStartingPosition(config, position), CurrentTime() + config.MoleStartDelay, position);
    if (DynamiteCreated) DynamiteCreated.Raise(*this, {dynamite});
    return &dynamite;
}

void Level::DoDynamiteTick() {
    for (Dynamite& dynamite : data->Dynamite) {
        if (!dynamite.Done && CurrentTime() - dynamite.CreationTime >= config.MoleStartDelay) MoveDynamite(dynamite);
        // Doesn't depend on Done, since the carrier may finish its walk before the charge
        // explodes.
        if (dynamite.DidExplosion || !dynamite.DroppedOffDynamite || dynamite.ExplosionTime > CurrentTime()) continue;
        bool hitHardRock = false;
        const std::vector<int> affected = ExplodeDynamite(dynamite.ExplosionTarget, hitHardRock);
        if (dynamite.Exploded)
            dynamite.Exploded.Raise(*this, {dynamite, dynamite.ExplosionTarget, affected, hitHardRock});
        dynamite.DidExplosion = true;
    }
}

// Moves the carrier of the dynamite. It goes to the target, drops the dynamite and then walks to a nearby cell.
void Level::MoveDynamite(Dynamite& dynamite) {
    if (dynamite.GoalTime >= 0) {
        if (dynamite.GoalTime + config.MoleCellTime > CurrentTime()) return;
        dynamite.Goal = RandomCellNear(dynamite.Position);
        dynamite.GoalTime = Fix32::Neg1();
    } else if (dynamite.Position != dynamite.Goal) {
        dynamite.Position = MoveTowards(dynamite.Position, dynamite.Goal, config.MoleSpeed * config.TickDelay);
    } else if (dynamite.DroppedOffDynamite) {
        dynamite.Done = true;
    } else {
        dynamite.DroppedOffDynamite = true;
        dynamite.ExplosionTime = CurrentTime() + config.DynamiteExplosionDelay + config.MoleCellTime;
        // Dated back by one full wait, so that the next tick picks a new goal at once: after a
        // drop at 50 with a MoleCellTime of 2, this is 48, and 48 + 2 is no longer in the future.
        dynamite.GoalTime = CurrentTime() - config.MoleCellTime;
    }
}

// Destroys all rocks within the inner radius, and some of those further out. Returns the indices of the affected
// formations.
std::vector<int> Level::ExplodeDynamite(GamePosition position, bool& hitHardRock) {
    std::vector<int> affected;
    hitHardRock = false;
    const Fix32 inner = config.DynamiteInnerExplosionRadius;
    const Fix32 outer = config.DynamiteOuterExplosionRadius;
    for (int w = 0; w < static_cast<int>(data->RockWells.size()); ++w) {
        RockWell& well = *data->RockWells[static_cast<size_t>(w)];
        if (!Collision::CircleAABBIntersection(position.I, position.J, outer, well.Left, well.Right, well.Top,
                                               well.Bottom))
            continue;
        bool hit = false;
        for (size_t t = 0; t < well.Rocks.size(); ++t) {
            if (well.IsRockDestroyed[t]) continue;
            const Fix32 distance = Collision::TriangleCircleDist(well.Rocks[t], position);
            // Up to the inner radius, a rock is destroyed without a draw. Further out, its chance
            // to survive grows with the distance: with radii of 10 and 30, a rock at 15 survives a
            // draw of up to (15 - 10) / (30 - 10) = 0.25. Beyond the outer radius nothing is drawn
            // either, so equal radii never cause a division by zero.
            if (distance > inner &&
                (distance > outer || data->Random.GetFix32() <= (distance - inner) / (outer - inner)))
                continue;
            well.IsRockDestroyed[t] = true;
            hit = true;
        }
        if (!hit) continue;
        affected.push_back(w);
        hitHardRock |= well.IsHardRock;
    }
    if (config.DynamiteRevealsGround) data->Ground.UncoverRange(position, outer, Fix32(15));
    return affected;
}

}  // namespace Gushmere
