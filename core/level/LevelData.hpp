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

// Removes the fog before the end of a level: holes open one by one, then a band sweeps over the rest.
struct FogRemover {
    struct Hole {
        GUSHMERE_MEMBERS((GamePosition, Center), (Fix32, TimeFraction), (Fix32, Size))
    };
    GUSHMERE_MEMBERS((bool, Started), (Fix32, StartTime), (Fix32, Duration), (std::vector<Hole>, Holes))
};

// The complete state of a level: two levels with equal data and rules continue in the same way. Objects refer to each
// other by their index in these lists; -1 means none. Objects are never removed, except scanners that have finished, so
// an index stays valid.
struct LevelData {
    bool Done = false;
    int LastMonth = 0;
    bool Initialized = false;  // true when generation has finished
    std::optional<LevelGenConfig> SourceLevelGenConfig;
    std::optional<LevelGenInput> SourceLevelGenInput;
    std::optional<DeepModeLevelGenConfig> SourceDeepModeLevelGenConfig;
    std::optional<DeepModeLevelGenInput> SourceDeepModeLevelGenInput;
    std::optional<Gushmere::TenantLevelInput> TenantLevelInput;
    int CurrentTick = 0;
    int HeldTicks = 0;  // the number of ticks during which the calendar was stopped
    bool IsTimeHeld = false;
    bool EndsEarly = false;  // true when the player has ended the level
    Fix32 EarlyEndTime;
    Gushmere::FogRemover FogRemover;
    bool ShowsWholeGround = false;   // set by a cheat that reveals the ground
    bool DeepModeUsingWater = true;  // whether deep drills use water
    Fix32 CompanyCurrentDeal;        // a buyer's current offer for the exclusive right to buy
    int LastCompanyDealMonth = -1;   // the month in which the offer last changed
    bool CompanyDealExpired = false;
    int CompanyDealMonth = 0;  // the month in which a contract was signed, beginning with 1; 0 if there is none
    Fix32 ExtraTime;           // bought with diamonds
    Fix64 Money;               // includes LentMoney
    Fix64 LentMoney;           // lent by a lesson for the next purchases
    Fix64 Debt;
    Fix64 Interest;
    int EstatePrice = 0;
    int OwnedDiamonds = 0;
    bool UsedDiamond = false;
    int RemainingDynamite = 0;
    int MaxDepthCheckpoints = 0;
    int DepthCheckpointReached = 0;
    int PickedUpGems = 0;
    int OwnedRigs = 0;  // rigs that the player can place for free
    Gushmere::Ground Ground;
    Fix32 CurrentGroundHeight;  // the depth down to which the ground is visible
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
    std::vector<std::shared_ptr<RockWell>> HardRockWells;  // also contained in RockWells
    std::vector<LavaWell> LavaWells;
    ObjectList<LevelArtifact> Artifacts;
    ObjectList<Diamond> Diamonds;
    ObjectList<DeepModeGem> DeepModeGems;
    std::vector<int> LavaWellsFound;
    std::vector<Well*> GasWellsFound;
    std::vector<Well*> WaterWellsFound;
    // For each triangle of each hard rock, whether it was found.
    std::optional<std::vector<std::vector<bool>>> HardRockWellsFound;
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
                         CompanyDealMonth, LentMoney)
};

}  // namespace Gushmere
