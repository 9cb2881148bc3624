#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "core/level/Buildings.hpp"
#include "core/level/Company.hpp"
#include "core/level/Ground.hpp"
#include "core/level/LevelGenConfig.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/level/Network.hpp"
#include "core/level/ObjectList.hpp"
#include "core/level/Tools.hpp"
#include "core/level/Wagon.hpp"
#include "core/maths/LCPrng.hpp"

namespace Gushmere {

struct LevelConfig;

// Lifts the fog before a level's end: holes open one by one, then a band sweeps over the rest.
struct FogRemover {
    struct Hole {
        GamePosition Center;
        Fix32 TimeFraction;
        Fix32 Size;
        GUSHMERE_SHOW(Center, TimeFraction, Size)
    };
    bool Started = false;
    Fix32 StartTime;
    Fix32 Duration;
    std::vector<Hole> Holes;
    GUSHMERE_SHOW(Started, StartTime, Duration, Holes)
};

// The whole state of one level: two that are equal here go on alike, given the same rules. Objects refer to each other
// by index into these lists, -1 meaning none; they are added and never removed (scanners that ran out excepted), so an
// index holds for good.
struct LevelData {
    bool Done = false;
    int LastMonth = 0;
    bool Initialized = false;  // generation has finished
    std::optional<LevelGenConfig> SourceLevelGenConfig;
    std::optional<LevelGenInput> SourceLevelGenInput;
    std::optional<DeepModeLevelGenConfig> SourceDeepModeLevelGenConfig;
    std::optional<DeepModeLevelGenInput> SourceDeepModeLevelGenInput;
    std::optional<Gushmere::TenantLevelInput> TenantLevelInput;
    int CurrentTick = 0;
    int HeldTicks = 0;  // of these: no time passed in them
    bool IsTimeHeld = false;
    bool EndsEarly = false;  // the player has ended it
    Fix32 EarlyEndTime;
    Gushmere::FogRemover FogRemover;
    bool ShowsWholeGround = false;   // by a cheat
    bool DeepModeUsingWater = true;  // the switch of a deep drill's water
    Fix32 CompanyCurrentDeal;        // what a buyer gives for the right to all there is
    int LastCompanyDealMonth = -1;   // in which that changed
    bool CompanyDealExpired = false;
    int CompanyDealMonth = 0;  // in which one was made, from 1
    Fix32 ExtraTime;           // bought with a diamond
    Fix64 Money;
    Fix64 Debt;
    Fix64 Interest;
    int EstatePrice = 0;
    int OwnedDiamonds = 0;
    bool UsedDiamond = false;
    int RemainingDynamite = 0;
    int MaxDepthCheckpoints = 0;
    int DepthCheckpointReached = 0;
    int PickedUpGems = 0;
    int OwnedRigs = 0;  // may be placed without paying
    Gushmere::Ground Ground;
    Fix32 CurrentGroundHeight;  // how deep one can see
    std::unique_ptr<Gushmere::ScannerGhost> ScannerGhost;
    int WagonTier = 0;
    ObjectList<Company> Companies;
    ObjectList<Rig> Rigs;
    ObjectList<Gushmere::Dynamite> Dynamite;
    ObjectList<Refinery> Refineries;
    ObjectList<Silo> Silos;
    ObjectList<SuperSilo> SuperSilos;
    ObjectList<Elbow> Elbows;
    ObjectList<Pipe> Pipes;
    ObjectList<Wagon> Wagons;
    ObjectList<Dowser> Dowsers;
    ObjectList<Mole> Moles;
    ObjectList<Well> Wells;
    std::vector<std::shared_ptr<RockWell>> RockWells;
    std::vector<std::shared_ptr<RockWell>> HardRockWells;  // these stand in RockWells, too
    std::vector<LavaWell> LavaWells;
    ObjectList<LevelArtifact> Artifacts;
    ObjectList<Diamond> Diamonds;
    ObjectList<DeepModeGem> DeepModeGems;
    std::vector<int> LavaWellsFound;
    std::vector<Well*> GasWellsFound;
    std::vector<Well*> WaterWellsFound;
    std::optional<std::vector<std::vector<bool>>> HardRockWellsFound;  // a flag a triangle of each hard rock
    std::vector<std::unique_ptr<Scanner>> Scanners;
    LCPrng Random;
    Fix32 DepthReached;

    LevelData(const LevelConfig& config, const LCPrng& random, std::optional<Gushmere::TenantLevelInput> tenantInput);

    void CreateGround(const LevelConfig& config);
    int TimedTicks() const { return CurrentTick - HeldTicks; }

    GUSHMERE_SHOW(Done, LastMonth, Initialized, SourceLevelGenConfig, SourceLevelGenInput, SourceDeepModeLevelGenConfig,
                  SourceDeepModeLevelGenInput, TenantLevelInput, CurrentTick, ExtraTime, Money, Debt, Interest,
                  EstatePrice, OwnedDiamonds, UsedDiamond, RemainingDynamite, MaxDepthCheckpoints,
                  DepthCheckpointReached, PickedUpGems, OwnedRigs, Ground, CurrentGroundHeight, ScannerGhost, WagonTier,
                  Companies, Rigs, Dynamite, Refineries, Silos, SuperSilos, Elbows, Pipes, Wagons, Dowsers, Moles,
                  Wells, RockWells, HardRockWells, LavaWells, Artifacts, Diamonds, DeepModeGems, LavaWellsFound,
                  GasWellsFound, WaterWellsFound, HardRockWellsFound, Scanners, Random, DepthReached)
    GUSHMERE_SHOW_HIDDEN(HeldTicks, IsTimeHeld, EndsEarly, EarlyEndTime, FogRemover, ShowsWholeGround,
                         DeepModeUsingWater, CompanyCurrentDeal, LastCompanyDealMonth, CompanyDealExpired,
                         CompanyDealMonth)
};

}  // namespace Gushmere
