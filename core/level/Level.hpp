#pragma once
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Event.hpp"
#include "core/level/EventArgs.hpp"
#include "core/level/LevelCommand.hpp"
#include "core/level/LevelConfig.hpp"
#include "core/level/LevelData.hpp"
#include "core/level/LevelStats.hpp"
#include "core/level/NetworkScratch.hpp"

namespace Gushmere {

// One running level. It advances by DoTick; the player's commands come between ticks. All its decisions follow from
// the generation input, the rules and the commands, so a recording replays to the same result on every machine.
//
// A command that can't be afforded or doesn't fit answers null or false and changes nothing; while a recording is
// played it throws instead. Prices of what grows with length are Fix64, rounded to 16 fraction bits at each step.
class Level {
public:
    static constexpr int LATEST_REPLAY_VERSION = 15;

    enum class WagonCompanyAction { None = 0, Less = 1, More = 2 };
    struct WagonAssignment {
        CommandIDs CommandID;
        int Count;
    };

    // --- Creation (Level.cpp)
    static std::unique_ptr<Level> Create(const LevelConfig& config, const LevelGenConfig& genConfig,
                                         const LevelGenInput& input, std::optional<TenantLevelInput> tenantLevelInput,
                                         bool recordReplay, bool trackStats, bool skipFog, int replayVersion);
    static std::unique_ptr<Level> Create(const LevelConfig& config, const DeepModeLevelGenConfig& genConfig,
                                         const DeepModeLevelGenInput& input,
                                         std::optional<TenantLevelInput> tenantLevelInput, bool recordReplay,
                                         bool trackStats, bool skipFog, int replayVersion);
    static std::unique_ptr<Level> CreateEmpty(const LevelConfig& config, const LCPrng& random,
                                              std::optional<TenantLevelInput> tenantLevelInput, bool recordReplay,
                                              bool recordStats);
    Level(std::unique_ptr<LevelData> data, const LevelConfig& config, bool recordReplay, bool trackStats, bool skipFog);
    Level(const Level&) = delete;
    Level& operator=(const Level&) = delete;
    ~Level();

    // --- State
    LevelData& Data() { return *data; }
    const LevelData& Data() const { return *data; }
    const LevelConfig& Config() const { return config; }
    // The level never changes its rules. A tutorial may, at its start: prices, speeds and counts, not what the ground,
    // the calendar and the tiers were made from. A recording keeps its own copy of the rules: change that, too.
    LevelConfig& Config() { return config; }
    std::unique_ptr<LevelStats> Stats;                  // null in deep mode or where nobody keeps them
    std::unique_ptr<DeepModeLevelStats> DeepModeStats;  // null outside deep mode
    std::shared_ptr<ReplayData> Replay;                 // the recording, if any
    bool ReplayRecordingEnabled = false;
    bool IsReplay = false;  // driven by a recording: refuse the player's input
    bool DebugLoggingEnabled = false;
    bool SkipFog = false;
    int ReplayVersion = LATEST_REPLAY_VERSION;  // the rules followed
    bool DeepModeUsingWater = true;
    std::vector<WagonAssignment> WagonAssignments;  // presses not yet written to the recording

    void DoTick();
    bool TrackStats() const { return Stats != nullptr; }
    bool IsDeepMode() const { return config.IsDeepMode; }
    Fix32 CurrentTime() const { return config.TickDelay * data->CurrentTick; }
    Fix32 LevelDuration() const { return config.LevelDuration; }
    int TotalTicks() const { return Fix32::CeilToInt(config.LevelDuration / config.TickDelay); }
    int TotalMonths() const { return config.Calendar.Count(); }
    int TotalDays() const { return totalDays; }
    Fix32 DayDuration() const { return dayDuration; }
    Date CurrentDate() const { return currentDate; }
    int CurrentDay() const { return currentDay; }  // from 0
    bool InBounds(GamePosition position) const;
    bool InBounds(Fix32 i) const { return -config.LevelHalfWidth <= i && i <= config.LevelHalfWidth; }
    void ResetTime() { data->CurrentTick = 0; }
    void SetUsingDeepModeWater(bool newValue);

    // --- Calendar, lease, end (LevelCalendar.cpp)
    Fix32 MonthEndTime(int month) const;
    bool MonthEnded(int month) const { return CurrentTime() > MonthEndTime(month); }
    bool PastEndTime() const;
    bool InExtraTime() const;
    Fix64 MonthlyLandLeaseValue() const;
    Fix64 LandLeaseValueRemaining() const;
    void RevokeLease();
    void EndNow();
    bool EndsByItself() const { return !IsDeepMode() || endEarly; }  // a deep level lasts until the player ends it
    bool UseDiamond();

    // --- Buyers and loans (LevelBuyers.cpp)
    bool CompanyAt(Fix32 i) const;
    Fix32 CompanyCurrentDeal() const { return companyCurrentDeal; }
    void CompanyTakeDeal(Company& company);
    bool IsCompanySwitchingProduct(const Company& company) const { return company.ProductChangeTime > CurrentTime(); }
    void SwitchCompanyProduct(Company& company);
    int CompanyIndex(const Company& company) const;
    bool CanLoan() const;
    bool CanLoan(int amountOfLoans) const;
    void TakeLoan();
    Fix64 TotalDebt() const { return data->Debt + data->Interest; }
    Fix32 CurrentLoanInterestRate() const;

    // --- Finds and cheats (LevelGround.cpp)
    Diamond* ContainsDiamond(GamePosition position);
    LevelArtifact* ContainsArtifact(GamePosition position);
    DeepModeGem* ContainsGem(GamePosition position);
    void CheatMoney(Fix32 amount);
    void CheatOilToCompany(int companyIndex, Fix32 amount);
    void CheatGasToCompany(int companyIndex, Fix32 amount);
    void CheatShowGround();

    // --- Elbows and the network (LevelNetwork.cpp, LevelWater.cpp)
    Elbow* ElbowAt(GamePosition position);
    Elbow* ElbowNearest(GamePosition position, Fix32 range);
    bool ElbowAllowedAt(GamePosition position);
    Elbow& CreateElbow(GamePosition position);
    Well* WellAt(GamePosition position);
    bool LavaAt(GamePosition position) const;
    const RockWell* RockAt(GamePosition position) const;             // a hard rock before an ordinary one
    std::vector<Pipe*> GetConnectedPipes(const Elbow& elbow) const;  // live ones
    bool CanBranchElbow(const Elbow& elbow) const;
    bool ElbowsConnected(const Elbow& e1, const Elbow& e2) const;
    int GetElbowValency(const Elbow& elbow) const;
    std::vector<Elbow*> GetOpenNetwork(Elbow& elbow);
    void GetAllConnectedWellsRecursive(Elbow& elbow, bool includeClosedElbows, std::vector<Well*>& wells,
                                       std::vector<Elbow*>& elbows);
    std::vector<Well*> GetConnectedWaterWells(Elbow& elbow, bool includeClosedElbows, std::vector<Elbow*>& elbows);
    Fix64 GetWaterSupply(Elbow& elbow, Fix64& capacity);
    Fix64 GetTotalWaterInNetwork() const;
    void RemoveWaterFromNetwork(Fix64 amount, Pipe& consumer);
    void PropagateElbowUpgrades(Elbow& elbow);
    bool ElbowToggleAvailable() const { return config.ElbowWrapPrice >= Fix32::Zero() && !IsDeepMode(); }
    bool CanAffordElbowToggle() const { return data->Money >= config.ElbowWrapPrice; }
    bool ToggleElbow(Elbow& elbow);

    // --- Pipes (LevelPipes.cpp)
    struct PipeEstimate {
        Fix64 Price;
        Fix64 RockCost;
        Fix64 WaterSavings;
        Fix32 HitHardRockProgress = Fix32::Neg1();  // -1 where no hard rock stands in the way
    };
    Pipe* BuyPipe(Elbow& startElbow, GamePosition target) { return BuyPipe_(startElbow, target, false); }
    Pipe* BuyPipe_(Elbow& startElbow, GamePosition target, bool nested);
    Pipe* CreatePipe_(Elbow& startElbow, GamePosition target);
    Fix64 PipeBuildPrice(const Elbow& startElbow, GamePosition target);
    PipeEstimate EstimatePipeBuildPrice(Elbow& startElbow, GamePosition target);
    PipeEstimate EstimatePipeUpgradePrice(Pipe& pipe);
    bool PipeIntersects(const Elbow& p1, GamePosition p2) const { return !GetIntersectingPipes(p1, p2).empty(); }
    bool PipeIntersects(const Elbow& e1, const Elbow& e2) const { return !GetIntersectingPipes(e1, e2).empty(); }
    std::vector<Pipe*> GetIntersectingPipes(const Elbow& e1, const Elbow& e2) const;
    std::vector<Pipe*> GetIntersectingPipes(const Elbow& p1, GamePosition p2) const;
    bool PipeIsMaxTier(const Pipe& pipe) const;
    Fix32 PipeUnitPrice(const Pipe& pipe) const;
    Fix64 PipeUpgradePrice(const Pipe& pipe) const;
    bool CanAffordPipeUpgrade(const Pipe& pipe) const;
    bool UpgradePipe(Pipe& pipe);
    Fix32 GetPipeOilTransferSpeed(const Pipe& pipe) const;  // a tick
    Fix32 GetPipeGasTransferSpeed(const Pipe& pipe) const;
    Fix32 GetPipeWaterTransferSpeed(const Pipe& pipe) const;
    Fix32 GetPipeOilTransferSpeedNoPenalty(const Pipe& pipe) const { return GetPipeOilTransferSpeed(pipe); }
    Fix32 GetPipeGasTransferSpeedNoPenalty(const Pipe& pipe) const { return GetPipeGasTransferSpeed(pipe); }
    Fix32 GetPipeWaterTransferSpeedNoPenalty(const Pipe& pipe) const { return GetPipeWaterTransferSpeed(pipe); }
    Fix32 GetElbowDrillSpeed(const Elbow& elbow) const;
    Fix32 GetPipeDrillSpeed(const Pipe& pipe) const;

    // --- Drilling (LevelDrilling.cpp)
    bool HasHeatResistance() const { return config.HeatResistance >= Fix32::One(); }
    Fix32 GetDepthReached() const { return data->DepthReached; }

    // --- Heat, thermal loops, growth and spillage (LevelHeat.cpp, LevelThermal.cpp, LevelGrowth.cpp)
    bool ThermalEnabled() const { return config.ThermalGasGrowth > Fix32::Zero(); }
    bool HeatGrowthEnabled() const { return config.HeatGasGrowth > Fix32::Zero(); }
    bool HeatConversionEnabled() const { return config.HeatConversionAmount > Fix32::Zero(); }
    void FindThermalGrowth();
    Well& CreateOilWellWithCorners(GamePosition position, Fix32 radius, Fix32 borderThickness);

    // --- Placement and rigs (LevelRigs.cpp)
    // `leaving` is a silo about to go: it doesn't stand in the way.
    bool BuildingFits(Fix32 i, Fix32 halfWidth, const Silo* leaving = nullptr) const;
    bool RigFits(Fix32 i) const { return BuildingFits(i, config.RigHalfWidth); }
    bool SiloFits(Fix32 i) const { return BuildingFits(i, config.SiloHalfWidth); }
    bool RefineryFits(Fix32 i) const { return BuildingFits(i, config.RefineryHalfWidth); }
    bool WagonFits(Fix32 i) const;
    bool DowserFits(Fix32 i) const { return InBounds(i) && !CompanyAt(i); }
    bool DynamiteFits(GamePosition position) const { return InBounds(position); }
    bool CanAffordRig() const { return data->Money >= config.RigPrice || data->OwnedRigs > 0; }
    bool RigIsEmpty(const Rig& rig) const { return rig.Supply.Oil <= 0; }
    bool RigIsMaxSpeedTier(const Rig& rig) const { return rig.Elbow().SpeedTier >= config.RigSpeedPrice.Count(); }
    Fix32 GetRigSpeedUpgradePrice(const Rig& rig) const;
    bool CanAffordRigSpeedUpgrade(const Rig& rig) const { return data->Money >= GetRigSpeedUpgradePrice(rig); }
    Fix32 RigDrillUpgradePrice() const { return config.RigDrillPrice; }
    bool CanAffordRigDrillUpgrade() const { return data->Money >= config.RigDrillPrice; }
    // -1 means not offered, also where an upgrade's factor has made something else of it.
    bool RigDrillUpgradeUnlocked() const { return config.RigDrillPrice >= Fix32::Zero(); }
    bool RigDrillUpgradeAvailable(const Rig& rig) const { return !rig.Elbow().HasDrill && RigDrillUpgradeUnlocked(); }
    Rig* BuyRig(Fix32 i) { return BuyRig_(i, false); }
    Rig* BuyRig_(Fix32 i, bool nested);
    Rig* CreateRig_(Fix32 i);
    bool UpgradeRigSpeed(Rig& rig);
    bool UpgradeRigDrill(Rig& rig, bool nested = false);

    // --- Silos, super silos (LevelSilos.cpp) and refineries (LevelRefineries.cpp)
    Fix32 SiloPrice() const { return config.SiloPrice[0]; }
    bool CanAffordSilo() const { return data->Money >= SiloPrice(); }
    int MaxSiloTier() const { return config.SiloPrice.Count() - 1; }
    bool SiloIsMaxTier(const Silo& silo) const { return silo.Tier >= MaxSiloTier(); }
    Fix32 GetSiloUpgradePrice(const Silo& silo) const;
    bool CanAffordSiloUpgrade(const Silo& silo) const { return data->Money >= GetSiloUpgradePrice(silo); }
    bool SiloIsEmpty(const Silo& silo) const { return silo.Supply.Oil <= 0; }
    bool SiloIsFull(const Silo& silo) const { return silo.Supply.Oil >= silo.OilStorage(); }
    Silo* BuySilo(Fix32 i) { return BuySilo_(i, false); }
    Silo* BuySilo_(Fix32 i, bool nested);
    Silo* CreateSilo(Fix32 i);
    bool UpgradeSilo(Silo& silo);
    bool SuperSiloAvailable() const { return config.SuperSiloPrice >= Fix32::Zero(); }
    bool CanAffordSuperSilo() const { return data->Money >= config.SuperSiloPrice; }
    bool CanCombineSilos(const Silo& s1, const Silo& s2) const;
    bool SuperSiloIsEmpty(const SuperSilo& silo) const { return silo.Supply.Oil <= 0; }
    bool SuperSiloIsFull(const SuperSilo& silo) const { return silo.Supply.Oil >= config.SuperSiloOilStorage; }
    SuperSilo* BuySuperSilo(Silo& s1, Silo& s2);
    bool IsRefineryUnlocked() const { return config.SiloConversionPrice > Fix32::Zero(); }
    Fix32 GetSiloToRefineryConversionPrice(const Silo&) const { return config.SiloConversionPrice; }
    bool CanAffordSiloToRefineryConversion(const Silo&) const { return data->Money >= config.SiloConversionPrice; }
    bool CanConvertSiloToRefinery(const Silo& silo) const;
    bool ConvertSiloToRefinery(Silo& silo);
    Fix32 RefineryPrice() const { return config.RefineryPrice; }
    bool CanAffordRefinery() const { return data->Money >= config.RefineryPrice; }
    bool RefineryIsFullOil(const Refinery& r) const { return r.OilSupply >= config.RefineryOilStorage; }
    bool RefineryIsFullPetrol(const Refinery& r) const { return r.PetrolSupply >= config.RefineryPetrolStorage; }
    bool RefineryOilEmpty(const Refinery& r) const { return r.OilSupply <= 0; }
    bool RefineryPetrolEmpty(const Refinery& r) const { return r.PetrolSupply <= 0; }
    Refinery* CreateRefinery(Fix32 i);
    void SetRefineryEnabledState(Refinery& refinery, bool state);  // unrecorded
    void ToggleRefineryEnabled(Refinery& refinery);
    bool RepairRefinery(Refinery& refinery);
    void SetRefineryBoosted(Refinery& refinery, bool value);

    // --- Wagons (LevelWagons.cpp, LevelWagonTransfers.cpp, LevelWagonAI.cpp)
    Fix32 WagonPrice() const { return config.WagonPrice; }
    bool CanAffordWagon() const { return data->Money >= config.WagonPrice; }
    bool WagonLimitReached() const { return data->Wagons.Count() >= Fix32::FloorToInt(config.WagonHerd); }
    bool CanBuyWagon() const { return CanAffordWagon() && !WagonLimitReached(); }
    int WagonCount() const { return data->Wagons.Count(); }
    bool HaveWagonCounter() const { return Fix32::FloorToInt(config.WagonShowCounter) == 1; }
    int MaxWagonTier() const { return config.WagonUpgradePrice.Count(); }
    bool HasMaxWagonTier() const { return data->WagonTier >= MaxWagonTier(); }
    Fix32 WagonUpgradePrice() const;
    bool CanAffordWagonUpgrade() const { return data->Money >= WagonUpgradePrice(); }
    Fix32 WagonOilStorage() const { return config.WagonOilStorage.UpTo(data->WagonTier); }
    Fix32 WagonTransfer() const { return config.WagonTransfer.UpTo(data->WagonTier); }
    Fix32 WagonMaxSpeed() const { return config.WagonMaxSpeed.UpTo(data->WagonTier); }
    Fix32 WagonAcceleration() const { return config.WagonAcceleration.UpTo(data->WagonTier); }
    Fix32 WagonDeceleration() const { return config.WagonDeceleration.UpTo(data->WagonTier); }
    Fix32 WagonOilFreeSpace(const Wagon& wagon) const;
    Fix32 WagonPetrolFreeSpace(const Wagon& wagon) const;
    Fix32 WagonOilFreeFactor(const Wagon& wagon) const;
    Fix32 WagonPetrolFreeFactor(const Wagon& wagon) const;
    Fix32 WagonOilFilledFactor(const Wagon& wagon) const;
    Fix32 WagonPetrolFilledFactor(const Wagon& wagon) const;
    bool WagonIsFull(const Wagon& wagon) const;
    bool WagonIsEmpty(const Wagon& wagon) const { return wagon.Supply.Oil <= 0 && wagon.Supply.Petrol <= 0; }
    bool WagonAtGoal(const Wagon& wagon) const;
    int WagonsOperating(const Company& company) const;
    static WagonOperation GetCompanyOperation(int companyIndex);
    static WagonOperation ReverseWagonOperation(WagonOperation operation);
    Wagon* FullestWagonOperating(WagonOperation operation, bool targetOil, bool targetPetrol);
    Wagon* EmptiestWagonOperating(WagonOperation operation, bool targetOil, bool targetPetrol);
    Wagon* EmptiestPetrolWagonOperating(WagonOperation operation);
    Wagon* BuyWagon(Fix32 i);
    Wagon* CreateWagon(Fix32 i);
    bool BuyWagonUpgrade();
    bool CanAssignWagon(const Company& company, WagonCompanyAction action) const;
    void SetWagonCompanyTask(Company& company, WagonCompanyAction action);
    void SetWagonCompanyTask_(Company& company, WagonCompanyAction action, bool nested);
    void SetWagonCompanyTaskBatch(Company& company, WagonCompanyAction action, int count);
    void UnassignWagonsFromCompany(Company& company);
    void LoadWagonFromRig(Wagon& wagon, Rig& rig);
    void EmptyWagonIntoSilo(Wagon& wagon, Silo& silo);
    void EmptyWagonIntoSuperSilo(Wagon& wagon, SuperSilo& silo);
    void EmptyWagonIntoRefineryPetrol(Wagon& wagon, Refinery& refinery);
    void EmptyWagonIntoRefineryOil(Wagon& wagon, Refinery& refinery);
    void FillWagonFromSilo(Wagon& wagon, Silo& silo);
    void FillWagonFromSuperSilo(Wagon& wagon, SuperSilo& silo);
    void EmptyWagonIntoCompany(Wagon& wagon, Company& company);
    void FillWagonFromRefineryPetrol(Wagon& wagon, Refinery& refinery);
    void FillWagonFromRefineryOil(Wagon& wagon, Refinery& refinery);

    // --- Dowsers, scanners, moles (LevelTools.cpp, LevelMoles.cpp)
    bool CanAffordDowser() const { return data->Money >= config.DowserPrice; }
    bool CanBuyDowser(Fix32 i) const { return DowserFits(i) && CanAffordDowser(); }
    Dowser* BuyDowser(Fix32 i);
    Dowser* CreateDowser_(Fix32 i, bool instant);
    Well* DowserPickWell(Fix32 i, bool visibleOnly);
    ScannerGhost& CreateScannerGhost(GamePosition position);
    Fix32 ScannerTimeRadius(Fix32 time) const;
    Fix64 ScannerTimeCost(Fix32 time) const;
    Fix32 ScannerGhostStillTime(Fix32 currentStillTime, GamePosition previous, GamePosition current,
                                Fix32 deltaTime) const;
    void BuyScanner();
    bool BuyScanner(GamePosition target, Fix32 stillTime);
    Scanner& CreateScanner_(GamePosition position, Fix32 stillTime);
    bool CanAffordMole() const { return data->Money >= config.MolePrice; }
    Mole* BuyMole(GamePosition position);
    Mole* CreateMole_(GamePosition position, bool nested);
    GamePosition GetMoleStartingPosition(GamePosition position) const;
    GamePosition FindMoleTarget(Mole& mole);

    // --- Dynamite (LevelDynamite.cpp)
    bool CanAffordDynamite() const { return data->RemainingDynamite > 0; }
    Gushmere::Dynamite* BuyDynamite(GamePosition position) { return BuyDynamite_(position, false); }
    Gushmere::Dynamite* BuyDynamite_(GamePosition position, bool nested);
    Gushmere::Dynamite* CreateDynamite_(GamePosition position);
    std::vector<int> ExplodeDynamite(GamePosition position, bool& hitHardRock);

    // --- Recording (LevelRecording.cpp)
    void StoreReplay(CommandIDs commandID, int objectIndex, std::vector<Fix32> arguments = {});
    // Writes waiting wagon duties. Ask for this before a recording is saved or sent.
    void StoreWagonAssignmentCommands();

    // --- Events, raised inside the tick or command that causes them
    template <class Args>
    using LevelEvent = Base::Event<Level, Args>;
    LevelEvent<EventArgs::ElbowEventArgs> ElbowCreated;
    LevelEvent<EventArgs::DynamiteEventArgs> DynamiteCreated;
    LevelEvent<EventArgs::RefineryEventArgs> RefineryCreated;
    LevelEvent<EventArgs::RefineryPurchaseEventArgs> RefineryBought;  // never raised
    LevelEvent<EventArgs::PositionedObjectBoughtEventArgs> PositionedObjectBought;
    LevelEvent<EventArgs::WagonEventArgs> WagonBought;
    LevelEvent<EventArgs::WagonEventArgs> WagonCreated;
    LevelEvent<EventArgs::WagonEventArgs> WagonOperationChanged;
    LevelEvent<EventArgs::WagonsUpgradedEventArgs> WagonsUpgraded;
    LevelEvent<EventArgs::RigPurchaseEventArgs> RigBought;
    LevelEvent<EventArgs::RigEventArgs> RigCreated;
    LevelEvent<EventArgs::SiloEventArgs> SiloBought;
    LevelEvent<EventArgs::SiloEventArgs> SiloCreated;
    LevelEvent<EventArgs::SuperSiloEventArgs> SuperSiloBought;
    LevelEvent<EventArgs::PipePurchaseEventArgs> PipeBought;
    LevelEvent<EventArgs::PipeEventArgs> PipeCreated;
    LevelEvent<EventArgs::ScannerGhostEventArgs> ScannerGhostDestroyed;
    LevelEvent<EventArgs::ScannerGhostEventArgs> ScannerGhostCreated;
    LevelEvent<EventArgs::ScannerEventArgs> ScannerCreated;
    LevelEvent<EventArgs::ScannerEventArgs> ScannerDestroyed;
    LevelEvent<EventArgs::ScannerEventArgs> ScannerBought;
    LevelEvent<EventArgs::DowserEventArgs> DowserCreated;
    LevelEvent<EventArgs::DowserEventArgs> DowserBought;
    LevelEvent<EventArgs::MoleEventArgs> MoleBought;
    LevelEvent<EventArgs::MoleEventArgs> MoleCreated;
    LevelEvent<EventArgs::ThermalEventArgs> ThermalGrowthFound;
    LevelEvent<EventArgs::ThermalEventArgs> ThermalGrowthExistingFound;
    LevelEvent<EventArgs::ThermalEndedEventArgs> ThermalGrowthEnded;
    LevelEvent<EventArgs::CheckpointEventArgs> CheckpointReached;
    LevelEvent<EventArgs::CalendarEventArgs> LastMonthStarted;
    LevelEvent<EventArgs::CalendarEventArgs> LandLeaseWithdrawn;
    LevelEvent<EventArgs::CalendarEventArgs> LastMonthEnded;
    LevelEvent<EventArgs::FogRemoverEventArgs> FogRemoverStarted;
    LevelEvent<EventArgs::LoanEventArgs> LoanTaken;
    LevelEvent<EventArgs::UsedDiamondEventArgs> UsedDiamond;
    LevelEvent<EventArgs::DiamondAcquiredEventArgs> DiamondAcquired;
    LevelEvent<EventArgs::ArtifactAcquiredEventArgs> ArtifactAcquired;
    LevelEvent<EventArgs::GemAcquiredEventArgs> GemAcquired;
    LevelEvent<EventArgs::CompanyEventArgs> CompanyDealTaken;
    LevelEvent<EventArgs::CompanyDealEventArgs> CompanyDealChanged;
    LevelEvent<EventArgs::CompanyDealEventArgs> CompanyDealExpired;
    LevelEvent<EventArgs::SiloEventArgs> SiloConversionFailed;
    auto& TilesUncovered() { return data->Ground.TilesUncovered; }

private:
    enum class PipeEnd { Start = 0, End = 1 };

    // The steps of creation.
    void StartRecording();
    void StartStats();
    void PrepareDeepMode();
    void ConnectCompanies();
    void UncoverStartingFinds();
    void SendWaterMole();

    // The steps of a tick, in their rooms.
    void UpdateCurrentDate();
    void DoFogClearTick();
    void DoDepthCheckpointTick();
    void DoGroundTick();
    void DoDebtTick();
    void DoCompanySwitchProductTick();
    void DoCompanyPriceTick();
    void DoCompanyDealTick();
    void DoSellCompanyGasTick();
    void DoSellCompanyWaterTick();
    void DoSellCompanyOilTick();
    void DoSellCompanyPetrolTick();
    void DoMoleTick();
    void DoWagonTick();
    void DoDowserTick();
    void DoScannerGhostTick();
    void DoScannerTick();
    void DoPipeTransferTick();
    void DoPipeProgressTick();
    void DoPipeUpgradeTick();
    void DoElbowHeatTick();
    void DoRigElbowTransferTick();
    void DoCompanyGasTransferTick();
    void DoElbowConverterChecks();
    void DoElbowConverterCheck(Elbow& elbow);
    void DoOilConversionTick();
    void DoWellTransferTick();
    void DoGasWellGrowthTick();
    void DoSpillageTick();
    void DoDynamiteTick();
    void DoRefineryTick();
    void DoEndGameTick(int previousMonth);
    void DoStatsTick();

    void InitFogRemover();
    void OpenFogHoles(Fix32 f, Fix32 intensity);
    void WipeFog(Fix32 f, Fix32 intensity);
    void SellToCompanies(Fix64 Container::*resource, Fix32 (Company::*price)() const,
                         LevelStats::Series LevelStats::*soldTo, LevelStats::Series LevelStats::*earnedFrom);
    void RigSpillOil(Rig& rig, Fix64 spillage);
    void RunRefinery(Refinery& refinery);
    void HeatRefinery(Refinery& refinery);
    void LeakFromRefinery(Refinery& refinery);
    void AddWagonAssignment(CommandIDs commandID);
    void PlanWagon(Wagon& wagon);
    void UpdateWagonPriorities();
    std::pair<WagonGoalType, int> FindWagonGoal(Wagon& wagon);
    Fix32 FindWagonIdleSpot(const Wagon& wagon) const;
    bool WharfWagon(Wagon& wagon);

    // The network's own steps, in LevelWater, LevelPipes, LevelFlow, LevelDrilling and LevelGrowth.
    struct DrillObstacles {
        bool Artifact = false;
        bool Diamond = false;
        bool Gem = false;
        bool Rock = false;
        bool Lava = false;
        bool Price = false;  // no money for the next step
        bool Any() const { return Artifact || Diamond || Gem || Rock || Lava || Price; }
    };
    void MarkWaterPaths(int unreached, Pipe& consumer);
    Pipe& AddPipe(Elbow& start, Elbow& end);
    void BookPipes(Fix64 price);
    Fix64 WaterSaving(Fix32 unitPrice, Fix32 step, Fix32 length, Fix32 share) const;
    void ForgetWrecks();
    bool SeekFlows();
    void MoveFluids();
    Container ElbowCapacity() const;
    void ReadTransferLimits();
    void CountFlow(const Pipe& pipe, Fluid fluid, int sign);
    void ScaleFlows(const Elbow& elbow, Fluid fluid, bool entering, Fix64 scale);
    void LimitEnteringFlows();
    void LimitLeavingFlows();
    void ConductHeat();
    void HandleDrillProgress(Pipe& pipe, bool isStart, Fix64& networkWater);
    void StopDrilling(Pipe& pipe, bool isStart, GamePosition position, const DrillObstacles& obstacles);
    std::pair<Pipe*, Fix64> CreatePartAsPipe(Pipe& pipe, PipeEnd end, Fix32 t);
    Fix64 ElbowFloodFillCleanup(Elbow& elbow);
    Elbow* HeatGrowthConverter(const Well& well);
    bool PipeCrosses(const Well& well) const;
    void GrowWell(Well& well, Fix32 growth, bool byHeat);
    bool SwallowsElbow(const Well& well, const std::vector<GamePosition>& corners, Fix32 radius,
                       bool exceptItsOwn) const;
    bool MeetsOtherWell(const Well& well, const std::vector<GamePosition>& corners, Fix32 radius) const;
    bool ReachesLava(const Well& well, Fix32 radius) const;
    mutable NetworkScratch network;

    bool RefusesDowserAt(Fix32 i) const;  // and throws in a replay
    void FinishMole(Mole& mole);
    void PickUpFinds(Mole& mole);
    void CarryDynamite(Gushmere::Dynamite& dynamite);
    GamePosition RandomCellNear(GamePosition position);  // where a mole or a dynamite carrier digs next
    static GamePosition DigTowards(GamePosition position, GamePosition goal, Fix32 step);
    // Books money spent into the named entry and the day's spendings, while the days are counted.
    void BookSpending(Fix64 LevelStats::*entry, Fix64 price);
    void BookSpending(LevelStats::Series LevelStats::*entries, int tier, Fix64 price);
    void BookDaySpending(Fix64 price);
    bool DayCounts() const { return currentDay < totalDays || !IsDeepMode(); }
    size_t BookedDay() const;  // of the statistics

    std::unique_ptr<LevelData> data;
    LevelConfig config;
    int totalDays = 0;
    Fix32 dayDuration;
    Fix64 ticksPerMonth;
    Date currentDate;
    int currentDay = 0;
    bool cheatShowGround = false;
    bool endEarly = false;
    Fix32 earlyEndTime;
    Fix32 companyCurrentDeal;
    int lastCompanyDealMonth = -1;
    bool companyDealExpired = false;

    struct FogRemoverHole {
        GamePosition Center;
        Fix32 TimeFraction;
        Fix32 Size;
    };
    bool fogRemoverStarted = false;
    Fix32 fogRemoverStartTime;
    Fix32 fogRemoverDuration;
    std::vector<FogRemoverHole> fogRemoverHoles;
};

}  // namespace Gushmere
