#pragma once
#include <vector>

#include "core/level/LevelConfig.hpp"
#include "core/level/LevelData.hpp"

// Functions that read a level's state and rules without changing them, grouped by topic. Each takes only the data that
// it needs: first the state, then the rules. Queries that need the running level, such as the current date, are methods
// of Level. Functions that the game doesn't call are there for layouts, tools and other editions.
namespace Gushmere {

enum class CommandIDs : int32_t;

// --- Available commands (CommandTable.cpp). The interface, the level, servers, rivals and scripted players all use
// this function.
bool IsOffered(const LevelConfig& config, CommandIDs command);

// --- The land (Level.cpp, LevelGround.cpp)
bool InBounds(const LevelConfig& config, GamePosition position);
inline bool InBounds(const LevelConfig& config, Fix32 i) {
    return -config.LevelHalfWidth <= i && i <= config.LevelHalfWidth;
}
inline constexpr int UnitsPerMetre = 10;
inline Fix32 GetDepthReached(const LevelData& data) { return data.DepthReached; }
inline bool IsDepthTargetReached(const LevelData& data, const LevelConfig& config) {
    return data.DepthReached >= config.DepthTarget * UnitsPerMetre;  // the target is in metres
}
Diamond* ContainsDiamond(LevelData& data, const LevelConfig& config, GamePosition position);
LevelArtifact* ContainsArtifact(LevelData& data, const LevelConfig& config, GamePosition position);
DeepModeGem* ContainsGem(LevelData& data, const LevelConfig& config, GamePosition position);

// --- Buyers and loans (LevelBuyers.cpp)
bool CompanyAt(const LevelData& data, const LevelConfig& config, Fix32 i);
// Returns all fluids that were extracted but not sold yet. Which buildings and joints are included depends on the
// version of the rules. Implemented in LevelStats.cpp.
Container UnsoldSupply(const LevelData& data, int replayVersion);
int CompanyIndex(const LevelData& data, const Company& company);
// Returns whether the buyer is closed because the player has a contract with the other buyer.
bool IsBoardedUp(const LevelData& data, const Company& company);
inline bool IsCompanySwitchingProduct(const LevelData& data, const LevelConfig& config, const Company& company) {
    return company.ProductChangeTime > config.TickDelay * data.TimedTicks();
}
bool CanLoan(const LevelData& data, const LevelConfig& config);
bool CanLoan(const LevelData& data, const LevelConfig& config, int amountOfLoans);
inline Fix64 TotalDebt(const LevelData& data) { return data.Debt + data.Interest; }
// Returns the monthly interest rate, which rises with each loan. `furtherLoans` are loans that aren't taken yet.
Fix32 CurrentLoanInterestRate(const LevelData& data, const LevelConfig& config, int furtherLoans = 0);

// --- Joints and what lies beneath them (LevelNetwork.cpp)
Elbow* ElbowAt(LevelData& data, const LevelConfig& config, GamePosition position);
Elbow* ElbowNearest(LevelData& data, GamePosition position, Fix32 range);
bool ElbowAllowedAt(LevelData& data, const LevelConfig& config, GamePosition position);
Well* WellAt(LevelData& data, GamePosition position);
bool PipeCrosses(const Pipe& pipe, const Well& well);  // also if it ends there; in LevelGrowth.cpp
bool LavaAt(const LevelData& data, GamePosition position);
// Returns the rock at this position, or null if there is none. If there are two kinds, returns the hard rock.
const RockWell* RockAt(const LevelData& data, GamePosition position);
std::vector<Pipe*> GetConnectedPipes(const Elbow& elbow);  // without removed pipes
int GetElbowValency(const Elbow& elbow);
bool ElbowsConnected(const Elbow& e1, const Elbow& e2);
bool CanBranchElbow(const LevelConfig& config, const Elbow& elbow);
std::vector<Elbow*> GetOpenNetwork(const LevelData& data, Elbow& elbow);
inline bool ElbowToggleAvailable(const LevelConfig& config) {
    return config.ElbowWrapPrice >= Fix32::Zero() && !config.IsDeepMode;
}
inline bool CanAffordElbowToggle(const LevelData& data, const LevelConfig& config) {
    return data.Money >= config.ElbowWrapPrice;
}

// --- Pipes and drills (LevelPipes.cpp)
Fix64 PipeBuildPrice(LevelData& data, const LevelConfig& config, const Elbow& startElbow, GamePosition target);
std::vector<const Pipe*> GetIntersectingPipes(const LevelData& data, const Elbow& e1, const Elbow& e2);
std::vector<const Pipe*> GetIntersectingPipes(const LevelData& data, const Elbow& p1, GamePosition p2);
inline bool PipeIntersects(const LevelData& data, const Elbow& p1, GamePosition p2) {
    return !GetIntersectingPipes(data, p1, p2).empty();
}
inline bool PipeIntersects(const LevelData& data, const Elbow& e1, const Elbow& e2) {
    return !GetIntersectingPipes(data, e1, e2).empty();
}
bool PipeIsMaxTier(const LevelConfig& config, const Pipe& pipe);
Fix32 PipeUnitPrice(const LevelConfig& config, const Pipe& pipe);
Fix64 PipeUpgradePrice(const LevelConfig& config, const Pipe& pipe);
bool CanAffordPipeUpgrade(const LevelData& data, const LevelConfig& config, const Pipe& pipe);
// Returns how much a pipe of this tier moves per tick. `transfer` is the table of the fluid, such as PipeOilTransfer.
Fix32 GetTransferPerTick(const LevelConfig& config, const Tiers<Fix32>& transfer, int tier);
Fix32 GetPipeOilTransferSpeed(const LevelConfig& config, const Pipe& pipe);  // amount per tick
Fix32 GetPipeGasTransferSpeed(const LevelConfig& config, const Pipe& pipe);
Fix32 GetPipeWaterTransferSpeed(const LevelConfig& config, const Pipe& pipe);
inline Fix32 GetPipeOilTransferSpeedNoPenalty(const LevelConfig& config, const Pipe& pipe) {
    return GetPipeOilTransferSpeed(config, pipe);
}
inline Fix32 GetPipeGasTransferSpeedNoPenalty(const LevelConfig& config, const Pipe& pipe) {
    return GetPipeGasTransferSpeed(config, pipe);
}
inline Fix32 GetPipeWaterTransferSpeedNoPenalty(const LevelConfig& config, const Pipe& pipe) {
    return GetPipeWaterTransferSpeed(config, pipe);
}
Fix32 GetElbowDrillSpeed(const LevelConfig& config, const Elbow& elbow);
Fix32 GetPipeDrillSpeed(const LevelConfig& config, const Pipe& pipe);

// --- Heat
inline bool HasHeatResistance(const LevelConfig& config) { return config.HeatResistance >= Fix32::One(); }
inline bool ThermalEnabled(const LevelConfig& config) { return config.ThermalGasGrowth > Fix32::Zero(); }
// Returns the gas wells that are enclosed by finished pipes. With `byClosedJoints`, only pipes between closed joints
// count. Implemented in LevelThermal.cpp.
std::vector<const Well*> FindEncircledGas(const LevelData& data, const LevelConfig& config, bool byClosedJoints);
inline bool HeatGrowthEnabled(const LevelConfig& config) { return config.HeatGasGrowth > Fix32::Zero(); }
inline bool HeatConversionEnabled(const LevelConfig& config) { return config.HeatConversionAmount > Fix32::Zero(); }

// --- Placement and rigs (LevelRigs.cpp)
// `leaving` is a building to ignore as an obstacle: a silo that is about to be removed, or a rig for which another
// position is considered.
bool BuildingFits(const LevelData& data, const LevelConfig& config, Fix32 i, Fix32 halfWidth,
                  const void* leaving = nullptr);
inline bool RigFits(const LevelData& data, const LevelConfig& config, Fix32 i) {
    return BuildingFits(data, config, i, config.RigHalfWidth);
}
inline bool SiloFits(const LevelData& data, const LevelConfig& config, Fix32 i) {
    return BuildingFits(data, config, i, config.SiloHalfWidth);
}
inline bool RefineryFits(const LevelData& data, const LevelConfig& config, Fix32 i) {
    return BuildingFits(data, config, i, config.RefineryHalfWidth);
}
bool WagonFits(const LevelData& data, const LevelConfig& config, Fix32 i);
inline bool DowserFits(const LevelData& data, const LevelConfig& config, Fix32 i) {
    return InBounds(config, i) && !CompanyAt(data, config, i);
}
inline bool DynamiteFits(const LevelConfig& config, GamePosition position) { return InBounds(config, position); }
inline bool CanAffordRig(const LevelData& data, const LevelConfig& config) {
    return data.Money >= config.RigPrice || data.OwnedRigs > 0;
}
inline bool RigIsEmpty(const Rig& rig) { return rig.Supply.Oil <= 0; }
inline bool RigIsMaxSpeedTier(const LevelConfig& config, const Rig& rig) {
    return rig.Elbow().SpeedTier >= config.RigSpeedPrice.Count();
}
Fix32 GetRigSpeedUpgradePrice(const LevelConfig& config, const Rig& rig);
inline bool CanAffordRigSpeedUpgrade(const LevelData& data, const LevelConfig& config, const Rig& rig) {
    return data.Money >= GetRigSpeedUpgradePrice(config, rig);
}
inline Fix32 RigDrillUpgradePrice(const LevelConfig& config) { return config.RigDrillPrice; }
inline bool CanAffordRigDrillUpgrade(const LevelData& data, const LevelConfig& config) {
    return data.Money >= config.RigDrillPrice;
}
// Returns whether the upgrade is on offer. If it isn't, its price is negative: -1, possibly multiplied by other
// upgrades.
inline bool RigDrillUpgradeUnlocked(const LevelConfig& config) { return config.RigDrillPrice >= Fix32::Zero(); }
inline bool RigDrillUpgradeAvailable(const LevelConfig& config, const Rig& rig) {
    return !rig.Elbow().HasDrill && RigDrillUpgradeUnlocked(config);
}

// --- Silos, super silos (LevelSilos.cpp) and refineries (LevelRefineries.cpp)
inline Fix32 SiloPrice(const LevelConfig& config) { return config.SiloPrice[0]; }
inline bool CanAffordSilo(const LevelData& data, const LevelConfig& config) { return data.Money >= SiloPrice(config); }
inline int MaxSiloTier(const LevelConfig& config) { return config.SiloPrice.Count() - 1; }
inline bool SiloIsMaxTier(const LevelConfig& config, const Silo& silo) { return silo.Tier >= MaxSiloTier(config); }
Fix32 GetSiloUpgradePrice(const LevelConfig& config, const Silo& silo);
inline bool CanAffordSiloUpgrade(const LevelData& data, const LevelConfig& config, const Silo& silo) {
    return data.Money >= GetSiloUpgradePrice(config, silo);
}
inline bool SiloIsEmpty(const Silo& silo) { return silo.Supply.Oil <= 0; }
inline bool SiloIsFull(const Silo& silo) { return silo.Supply.Oil >= silo.OilStorage(); }
inline bool SuperSiloAvailable(const LevelConfig& config) { return config.SuperSiloPrice >= Fix32::Zero(); }
inline bool CanAffordSuperSilo(const LevelData& data, const LevelConfig& config) {
    return data.Money >= config.SuperSiloPrice;
}
bool CanCombineSilos(const LevelConfig& config, const Silo& s1, const Silo& s2);
inline bool SuperSiloIsEmpty(const SuperSilo& silo) { return silo.Supply.Oil <= 0; }
inline bool SuperSiloIsFull(const LevelConfig& config, const SuperSilo& silo) {
    return silo.Supply.Oil >= config.SuperSiloOilStorage;
}
inline bool IsRefineryUnlocked(const LevelConfig& config) { return config.SiloConversionPrice > Fix32::Zero(); }
inline Fix32 GetSiloToRefineryConversionPrice(const LevelConfig& config) { return config.SiloConversionPrice; }
inline bool CanAffordSiloToRefineryConversion(const LevelData& data, const LevelConfig& config) {
    return data.Money >= config.SiloConversionPrice;
}
bool CanConvertSiloToRefinery(const LevelData& data, const LevelConfig& config, const Silo& silo);
inline Fix32 RefineryPrice(const LevelConfig& config) { return config.RefineryPrice; }
inline bool CanAffordRefinery(const LevelData& data, const LevelConfig& config) {
    return data.Money >= config.RefineryPrice;
}
inline bool RefineryIsFullOil(const LevelConfig& config, const Refinery& refinery) {
    return refinery.OilSupply >= config.RefineryOilStorage;
}
inline bool RefineryIsFullPetrol(const LevelConfig& config, const Refinery& refinery) {
    return refinery.PetrolSupply >= config.RefineryPetrolStorage;
}
inline bool RefineryOilEmpty(const Refinery& refinery) { return refinery.OilSupply <= 0; }
inline bool RefineryPetrolEmpty(const Refinery& refinery) { return refinery.PetrolSupply <= 0; }

// --- Wagons (LevelWagons.cpp, LevelWagonTransfers.cpp, LevelWagonAI.cpp)
inline int WagonCount(const LevelData& data) { return data.Wagons.Count(); }
inline Fix32 WagonPrice(const LevelConfig& config) { return config.WagonPrice; }
inline bool CanAffordWagon(const LevelData& data, const LevelConfig& config) { return data.Money >= config.WagonPrice; }
inline bool WagonLimitReached(const LevelData& data, const LevelConfig& config) {
    return WagonCount(data) >= Fix32::FloorToInt(config.WagonHerd);
}
inline bool CanBuyWagon(const LevelData& data, const LevelConfig& config) {
    return CanAffordWagon(data, config) && !WagonLimitReached(data, config);
}
inline bool HaveWagonCounter(const LevelConfig& config) { return Fix32::FloorToInt(config.WagonShowCounter) == 1; }
inline int MaxWagonTier(const LevelConfig& config) { return config.WagonUpgradePrice.Count(); }
inline bool HasMaxWagonTier(const LevelData& data, const LevelConfig& config) {
    return data.WagonTier >= MaxWagonTier(config);
}
Fix32 WagonUpgradePrice(const LevelData& data, const LevelConfig& config);
inline bool CanAffordWagonUpgrade(const LevelData& data, const LevelConfig& config) {
    return data.Money >= WagonUpgradePrice(data, config);
}
inline Fix32 WagonOilStorage(const LevelData& data, const LevelConfig& config) {
    return config.WagonOilStorage.AtOrLast(data.WagonTier);
}
inline Fix32 WagonTransfer(const LevelData& data, const LevelConfig& config) {
    return config.WagonTransfer.AtOrLast(data.WagonTier);
}
inline Fix32 WagonMaxSpeed(const LevelData& data, const LevelConfig& config) {
    return config.WagonMaxSpeed.AtOrLast(data.WagonTier);
}
inline Fix32 WagonAcceleration(const LevelData& data, const LevelConfig& config) {
    return config.WagonAcceleration.AtOrLast(data.WagonTier);
}
inline Fix32 WagonDeceleration(const LevelData& data, const LevelConfig& config) {
    return config.WagonDeceleration.AtOrLast(data.WagonTier);
}
Fix32 WagonOilFreeSpace(const LevelData& data, const LevelConfig& config, const Wagon& wagon);
Fix32 WagonPetrolFreeSpace(const LevelData& data, const LevelConfig& config, const Wagon& wagon);
Fix32 WagonOilFreeFactor(const LevelData& data, const LevelConfig& config, const Wagon& wagon);
Fix32 WagonPetrolFreeFactor(const LevelData& data, const LevelConfig& config, const Wagon& wagon);
Fix32 WagonOilFilledFactor(const LevelData& data, const LevelConfig& config, const Wagon& wagon);
Fix32 WagonPetrolFilledFactor(const LevelData& data, const LevelConfig& config, const Wagon& wagon);
bool WagonIsFull(const LevelData& data, const LevelConfig& config, const Wagon& wagon);
inline bool WagonIsEmpty(const Wagon& wagon) { return wagon.Supply.Oil <= 0 && wagon.Supply.Petrol <= 0; }
bool WagonAtGoal(const LevelConfig& config, const Wagon& wagon);
int WagonsOperating(const LevelData& data, const Company& company);
WagonOperation GetCompanyOperation(int companyIndex);
WagonOperation ReverseWagonOperation(WagonOperation operation);
Wagon* FullestWagonOperating(LevelData& data, WagonOperation operation, bool targetOil, bool targetPetrol);
Wagon* EmptiestWagonOperating(LevelData& data, WagonOperation operation, bool targetOil, bool targetPetrol);
Wagon* EmptiestPetrolWagonOperating(LevelData& data, WagonOperation operation);

// --- Dowsers, scanners, moles, dynamite (LevelTools.cpp, LevelMoles.cpp)
inline bool CanAffordDowser(const LevelData& data, const LevelConfig& config) {
    return data.Money >= config.DowserPrice;
}
inline bool CanBuyDowser(const LevelData& data, const LevelConfig& config, Fix32 i) {
    return DowserFits(data, config, i) && CanAffordDowser(data, config);
}
Well* DowserPickWell(LevelData& data, const LevelConfig& config, Fix32 i, bool visibleOnly);
Fix32 ScannerTimeRadius(const LevelConfig& config, Fix32 time);
Fix64 ScannerTimeCost(const LevelConfig& config, Fix32 time);
Fix32 ScannerGhostStillTime(const LevelData& data, const LevelConfig& config, Fix32 currentStillTime,
                            GamePosition previous, GamePosition current, Fix32 deltaTime);
inline bool CanAffordMole(const LevelData& data, const LevelConfig& config) { return data.Money >= config.MolePrice; }
GamePosition GetMoleStartingPosition(const LevelConfig& config, GamePosition position);
inline bool CanAffordDynamite(const LevelData& data) { return data.RemainingDynamite > 0; }

}  // namespace Gushmere
