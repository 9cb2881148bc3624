/*
 * Keeps a wagon's target and the position it drives to in step. Each target setter looks up the
 * object's position and hands it to SetTarget, which replaces any earlier target, while
 * SetOperation drops the target before it changes the task.
 */
#include "core/level/Wagon.hpp"

#include "core/level/Level.hpp"

namespace Gushmere {

void Wagon::ClearTargetIndices() {
    targetSiloIndex = targetSuperSiloIndex = targetRigIndex = targetCompanyIndex = targetRefineryIndex = -1;
}

void Wagon::ClearTarget() {
    ClearTargetIndices();
    // goalPosition keeps its old value, so it means nothing while hasGoal is false.
    hasGoal = false;
}

void Wagon::SetOperation(WagonOperation value) {
    ClearTarget();
    operation = value;
}

void Wagon::SetTargetSiloIndex(int value) { SetTarget(targetSiloIndex, value, level->Data().Silos[value].Position); }
void Wagon::SetTargetSuperSiloIndex(int value) {
    SetTarget(targetSuperSiloIndex, value, level->Data().SuperSilos[value].Position);
}
void Wagon::SetTargetRigIndex(int value) { SetTarget(targetRigIndex, value, level->Data().Rigs[value].Position); }
void Wagon::SetTargetCompanyIndex(int value) {
    SetTarget(targetCompanyIndex, value, level->Data().Companies[value].Position);
}
void Wagon::SetTargetRefineryIndex(int value) {
    // The goal lies half a refinery's width before its Position, on the side of the smaller
    // coordinate.
    SetTarget(targetRefineryIndex, value, level->Data().Refineries[value].Position - level->Config().RefineryHalfWidth);
}

void Wagon::SetTarget(int& target, int index, Fix32 position) {
    // Must come before the assignment: `target` refers to one of the indices that this resets to
    // -1.
    ClearTargetIndices();
    target = index;
    hasGoal = true;
    goalPosition = position;
}

Silo* Wagon::TargetSilo() const { return level->Data().Silos.Find(targetSiloIndex); }
SuperSilo* Wagon::TargetSuperSilo() const { return level->Data().SuperSilos.Find(targetSuperSiloIndex); }
Rig* Wagon::TargetRig() const { return level->Data().Rigs.Find(targetRigIndex); }
Company* Wagon::TargetCompany() const { return level->Data().Companies.Find(targetCompanyIndex); }
Refinery* Wagon::TargetRefinery() const { return level->Data().Refineries.Find(targetRefineryIndex); }

// A distance of exactly WagonRange doesn't count as arrived.
bool Wagon::AtGoal() const { return hasGoal && Fix32::Abs(goalPosition - Position) < level->Config().WagonRange; }
Fix32 Wagon::SpeedPerSecond() const { return Speed / level->Config().TickDelay; }

}  // namespace Gushmere
