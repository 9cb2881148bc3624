#pragma once
#include <optional>

#include "core/level/Container.hpp"
#include "core/level/EventArgs.hpp"

namespace Gushmere {

// A wagon's task: collecting from rigs, serving the left or the right buyer, or none.
enum class WagonOperation { Rig = 0, Left = 1, Right = 2, None = 3 };

enum class WagonGoalType {
    None = 0,
    Silo = 1,
    SuperSilo = 2,
    Rig = 3,
    Company = 4,
    Refinery = 5,
    SiloToRefinery = 6,  // carries oil from a silo to a refinery
    SuperSiloToRefinery = 7
};

struct Wagon {
    Fix32 Position;
    Fix32 Speed;  // distance per tick
    Container Supply;
    int targetRefineryToFillIndex = -1;
    bool isTargetingRefineryPetrol = false;
    bool _isEmptyingSilo = false;
    bool ShouldTargetOil = true;
    bool ShouldTargetPetrol = true;
    WagonGoalType goalType = WagonGoalType::None;
    Fix32 Offset;  // a random offset from the target, so that wagons spread out
    std::optional<Fix32> IdleSpot;
    Fix32 LastGoalChange;
    bool Wharfing = false;
    bool hasGoal = false;
    Fix32 goalPosition;

    Wagon(Gushmere::Level& level, Fix32 i) : Position(i), level(&level) {}

    WagonOperation Operation() const { return operation; }
    void SetOperation(WagonOperation value);  // also clears the target

    // A wagon has at most one target. The functions for all other kinds of target return -1. Setting a target also sets
    // the position to drive to.
    int TargetSiloIndex() const { return targetSiloIndex; }
    int TargetSuperSiloIndex() const { return targetSuperSiloIndex; }
    int TargetRigIndex() const { return targetRigIndex; }
    int TargetCompanyIndex() const { return targetCompanyIndex; }
    int TargetRefineryIndex() const { return targetRefineryIndex; }
    void SetTargetSiloIndex(int value);
    void SetTargetSuperSiloIndex(int value);
    void SetTargetRigIndex(int value);
    void SetTargetCompanyIndex(int value);
    void SetTargetRefineryIndex(int value);
    void ClearTarget();
    Silo* TargetSilo() const;
    SuperSilo* TargetSuperSilo() const;
    Rig* TargetRig() const;
    Company* TargetCompany() const;
    Refinery* TargetRefinery() const;

    bool AtGoal() const;
    Fix32 SpeedPerSecond() const;

    GUSHMERE_SHOW(Position, Speed, Supply, _isEmptyingSilo, ShouldTargetOil, ShouldTargetPetrol, Wharfing)
    GUSHMERE_SHOW_ANSWERS(Operation, AtGoal, SpeedPerSecond)
    GUSHMERE_SHOW_HIDDEN(targetRefineryToFillIndex, isTargetingRefineryPetrol, goalType, Offset, IdleSpot,
                         LastGoalChange, hasGoal, goalPosition, targetSiloIndex, targetSuperSiloIndex, targetRigIndex,
                         targetCompanyIndex, targetRefineryIndex)

private:
    void ClearTargetIndices();
    void SetTarget(int& target, int index, Fix32 position);

    Gushmere::Level* level;
    WagonOperation operation = WagonOperation::Rig;
    int targetSiloIndex = -1;
    int targetSuperSiloIndex = -1;
    int targetRigIndex = -1;
    int targetCompanyIndex = -1;
    int targetRefineryIndex = -1;
};

}  // namespace Gushmere
