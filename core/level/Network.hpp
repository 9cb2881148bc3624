#pragma once
#include <memory>
#include <vector>

#include "base/Event.hpp"
#include "core/level/Container.hpp"
#include "core/level/EventArgs.hpp"
#include "core/maths/Shapes.hpp"

namespace Gushmere {

struct LevelConfig;

// A joint: the end of a pipe, or where several pipes meet. Indices refer to the level's lists; -1 means none.
struct alignas(64) Elbow {
    // The fields that every tick reads are kept in one cache line.
    GamePosition Position;
    bool Done = false;    // whether a drill has reached the joint
    bool Closed = false;  // closed by the player
    bool Destroyed = false;
    bool OnLava = false;
    int WellIndex = -1;
    Container Supply;
    Fix32 Heat;
    Fix32 ConverterToggleDelay;
    int index = -1;

    Container LastWellTransfer;
    Fix32 ConvertDelay;
    int SpeedTier = 0;
    bool HasDrill = false;
    int CompanyIndex = -1;
    int RigIndex = -1;
    int DrillerRigIndex = -1;  // the rig whose drill is used at this joint
    int RefineryIndex = -1;
    std::vector<Gushmere::Pipe*> ConnectedPipes;  // every pipe that was ever connected, including removed ones

    Base::Event<Elbow, EventArgs::ElbowEventArgs> ElbowFinished;
    Base::Event<Level, EventArgs::ElbowEventArgs> ElbowCloseRefunded;
    Base::Event<Level, EventArgs::ElbowEventArgs> ElbowToggled;
    Base::Event<Level, EventArgs::ElbowEventArgs> ElbowSpeedUpgraded;
    Base::Event<Level, EventArgs::ElbowEventArgs> ElbowDrillUpgraded;
    Base::Event<Level, EventArgs::ElbowEventArgs> ElbowSpeedUpgradePropagated;
    Base::Event<Level, EventArgs::ElbowEventArgs> ElbowDrillUpgradePropagated;
    Base::Event<Elbow, EventArgs::ElbowEventArgs> ElbowDestroyed;
    Base::Event<Elbow, EventArgs::ElbowConverterToggledEventArgs> ElbowConverterChanged;

    Elbow(Gushmere::Level& level, GamePosition position, int index, bool done);

    bool Converter() const { return converter; }
    void SetConverter(bool value);
    void Finish();   // marks the joint as finished; raises the matching events only once
    void Destroy();  // further calls have no effect
    bool ContainsSufficientWaterForDrill(Fix64 requiredWater) const;
    Gushmere::Well* Well() const;
    Gushmere::Company* Company() const;
    Gushmere::Rig* Rig() const;
    Gushmere::Rig* Driller() const;
    Gushmere::Refinery* Refinery() const;
    std::string ToString() const;

    GUSHMERE_SHOW(Position, Done, Closed, LastWellTransfer, ConverterToggleDelay, ConvertDelay, Heat, SpeedTier,
                  HasDrill, Destroyed, OnLava, Supply)
    GUSHMERE_SHOW_ANSWERS(Converter)
    GUSHMERE_SHOW_HIDDEN(WellIndex, CompanyIndex, RigIndex, DrillerRigIndex, RefineryIndex)

private:
    Gushmere::Level* level;
    bool converter = false;
};

struct alignas(64) Pipe {
private:
    // The fields that every tick reads are kept in one cache line.
    Elbow* startElbow;
    Elbow* endElbow;

public:
    Container Flow;  // the amount moved in the last tick, positive from start to end
    int Tier;
    Fix32 Length;
    bool Done;
    bool Upgrading = false;
    bool Destroyed = false;
    bool ConsumingWater = false;
    bool Loops = false;  // whether the pipe is part of a thermal loop

    int StartElbowIndex;
    int EndElbowIndex;
    int index;
    GamePosition perpendicualarDirection;  // (J, -I) of `direction`; the misspelling is required
    GamePosition direction;                // a unit vector from start to end
    Fix32 ProgressStart;                   // the fraction drilled from the start, 0 to 1
    Fix32 ProgressEnd = Fix32::One();      // where the undrilled section ends; below 1 if drilled from the pipe's end
    Fix32 UpgradeProgress;
    Fix64 SavedByWater;  // money saved during drilling; not part of the pipe's refund

    Base::Event<Gushmere::Level, EventArgs::PipeProgressedEventArgs> PipeProgressed;
    Base::Event<Gushmere::Level, EventArgs::PipeEventArgs> PipeFinished;
    Base::Event<Gushmere::Level, EventArgs::PipePurchaseEventArgs> PipeUpgradeStarted;
    Base::Event<Gushmere::Level, EventArgs::PipeEventArgs> PipeUpgradeFinished;
    Base::Event<Gushmere::Level, EventArgs::PipeEventArgs> PipeUpgradeProgressed;
    Base::Event<Pipe, EventArgs::PipeEventArgs> PipeDestroyed;
    Base::Event<Gushmere::Level, EventArgs::PipeCollisionEventArgs> HitDiamond;
    Base::Event<Gushmere::Level, EventArgs::PipeCollisionEventArgs> HitGem;
    Base::Event<Gushmere::Level, EventArgs::PipeCollisionEventArgs> HitArtifact;
    Base::Event<Gushmere::Level, EventArgs::PipeCollisionEventArgs> HitRock;
    Base::Event<Gushmere::Level, EventArgs::PipeCollisionEventArgs> HitLava;
    Base::Event<Gushmere::Level, EventArgs::PipeCollisionEventArgs> CantAffordDrillRock;

    // Creates the pipe and adds it to the lists of both joints.
    Pipe(Gushmere::Level& level, int startElbowIndex, int endElbowIndex, int pipeIndex, bool done, int tier);

    Gushmere::Level& Level() const { return *level; }
    Elbow& StartElbow() const { return *startElbow; }
    Elbow& EndElbow() const { return *endElbow; }
    void CalculateLength();
    void FinishUpgrade();  // finishes the upgrade without raising an event
    void Destroy();        // further calls have no effect
    GamePosition DrillPosition() const;
    Fix32 OilTransferSpeed() const;
    Fix32 GasTransferSpeed() const;
    Fix32 WaterTransferSpeed() const;

    GUSHMERE_SHOW(EndElbowIndex, StartElbowIndex, Flow, Tier, Done, ProgressStart, ProgressEnd, Upgrading,
                  ConsumingWater, UpgradeProgress, Loops, Length, Destroyed)
    GUSHMERE_SHOW_ANSWERS(DrillPosition, OilTransferSpeed, GasTransferSpeed, WaterTransferSpeed)
    GUSHMERE_SHOW_HIDDEN(SavedByWater)

private:
    Gushmere::Level* level;
};

// A reservoir of oil, gas or water.
struct Well {
    GUSHMERE_MEMBERS((std::vector<GamePosition>, Corners), (GamePosition, Position), (Fix32, Radius),
                     (Fix32, BorderThickness), (Fix32, ThermalGrowth), (Container, Supply), (Container, PreviousSupply),
                     (Container, Storage), (Fix32, RadiusSquared))
    int converterElbowIndex = -1;

    Base::Event<Level, EventArgs::WellEventArgs> WellOilConverted;
    Base::Event<Level, EventArgs::WellEventArgs> WellShapeUpdated;
    Base::Event<Elbow, EventArgs::WellEventArgs> WellDrilled;
    Base::Event<Well, EventArgs::GrowthPossibleEventArgs> ThermalGrowthPossibleChanged;
    Base::Event<Well, EventArgs::GrowthPossibleEventArgs> HeatGrowthPossibleChanged;

    Well(const LevelConfig& config, GamePosition position, Fix32 radius);

    bool ThermalGrowthPossible() const { return thermalGrowthPossible; }
    void SetThermalGrowthPossible(bool value);
    bool HeatGrowthPossible() const { return heatGrowthPossible; }
    void SetHeatGrowthPossible(bool value);
    Fix64 OilSpace() const { return Storage.Oil - Supply.Oil; }
    Fix64 GasSpace() const { return Storage.Gas - Supply.Gas; }
    Fix64 WaterSpace() const { return Storage.Water - Supply.Water; }

    GUSHMERE_SHOW_ANSWERS(ThermalGrowthPossible, HeatGrowthPossible, OilSpace, GasSpace, WaterSpace)
    GUSHMERE_SHOW_HIDDEN(converterElbowIndex)

private:
    bool thermalGrowthPossible = true;
    bool heatGrowthPossible = true;
};

// A formation of rock. Hard rocks are listed in both RockWells and HardRockWells, as the same object.
struct RockWell {
    GUSHMERE_MEMBERS((std::vector<Triangle>, Rocks), (std::vector<bool>, IsRockDestroyed),  // one flag per triangle
                     (Fix32, Left), (Fix32, Top), (Fix32, Right), (Fix32, Bottom), (bool, IsHardRock))

    RockWell(std::vector<Triangle> rocks, bool isHardRock);
};

struct LavaWell {
    GUSHMERE_MEMBERS((std::vector<Triangle>, Lavas), (std::vector<LineSegment>, OutlineSegments), (Fix32, Left),
                     (Fix32, Top), (Fix32, Right), (Fix32, Bottom))

    LavaWell(std::vector<Triangle> lavas, std::vector<LineSegment> outlineSegments);
};

}  // namespace Gushmere
