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
#include "core/level/LevelQuestions.hpp"
#include "core/level/LevelStats.hpp"
#include "core/level/NetworkScratch.hpp"
#include "core/level/RuleVersions.hpp"

namespace Gushmere {

// A running level. DoTick advances it, and the player's commands come between ticks. Everything that happens follows
// from the generation input, the rules and the commands, so a recording replays with the same result on every machine.
//
// Functions that only read its state and rules are in LevelQuestions.hpp. Functions that the game doesn't call are
// there for layouts, tools and other editions.
//
// A command that can't be afforded or doesn't fit returns null or false and changes nothing; during a replay it throws
// instead. Prices that grow with length are Fix64, rounded to 16 fraction bits at each step.
//
// For many objects there are three functions: BuyRig is the player's command. BuyRig_ does the same, but isn't recorded
// if `nested` is true, which means that another command or the level itself has caused the purchase. CreateRig_ only
// adds the rig, without a price.
class Level {
public:
    static constexpr int LATEST_REPLAY_VERSION = static_cast<int>(RuleChange::Latest);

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
    Level(std::unique_ptr<LevelData> data, const LevelConfig& config, bool recordReplay, bool trackStats, bool skipFog,
          int replayVersion = LATEST_REPLAY_VERSION);
    Level(const Level&) = delete;
    Level& operator=(const Level&) = delete;
    ~Level();

    // --- State
    LevelData& Data() { return *data; }
    const LevelData& Data() const { return *data; }
    const LevelConfig& Config() const { return config; }
    // Returns the level's rules. The level itself never changes them. A tutorial may change prices, speeds and counts
    // when it begins, but not the values from which the ground, the calendar and the tiers were created. It must then
    // also change the copy of the rules in the level's recording.
    LevelConfig& Config() { return config; }
    std::unique_ptr<LevelStats> Stats;                  // null in deep mode, or if no statistics are kept
    std::unique_ptr<DeepModeLevelStats> DeepModeStats;  // null except in deep mode
    std::shared_ptr<ReplayData> Replay;                 // null if the level isn't recorded
    bool ReplayRecordingEnabled = false;
    bool IsReplay = false;  // whether a recording controls the level instead of the player
    bool DebugLoggingEnabled = false;
    // Skips the fog, for tools. Must not be set if the result counts, because clearing the fog draws random numbers.
    bool SkipFog = false;
    const int ReplayVersion;  // the version of the rules, as recordings store it
    bool AppliesRule(RuleChange change) const { return Includes(ReplayVersion, change); }
    std::vector<WagonAssignment> WagonAssignments;  // commands that haven't been added to the recording yet

    void DoTick();
    // Returns whether the level accepts the given command: the level must be running, and the rules must offer the
    // command.
    bool AcceptsCommand(CommandIDs command) const;
    bool TrackStats() const { return Stats != nullptr; }
    bool IsDeepMode() const { return config.IsDeepMode; }
    Fix32 CurrentTime() const { return config.TickDelay * data->TimedTicks(); }
    Fix32 LevelDuration() const { return config.LevelDuration; }
    int TotalTicks() const { return Fix32::CeilToInt(config.LevelDuration / config.TickDelay); }
    int TotalMonths() const { return config.Calendar.Count(); }
    int TotalDays() const { return totalDays; }
    Fix32 DayDuration() const { return dayDuration; }
    Date CurrentDate() const { return currentDate; }
    int CurrentDay() const { return currentDay; }  // the first day is 0
    bool DeepModeUsingWater() const { return data->DeepModeUsingWater; }
    void SetUsingDeepModeWater(bool newValue);

    // --- Calendar, lease, end (LevelCalendar.cpp)
    Fix32 MonthEndTime(int month) const;
    bool MonthEnded(int month) const { return CurrentTime() > MonthEndTime(month); }
    Fix32 LeaseEndTime() const;  // includes days bought with diamonds
    bool PastEndTime() const { return CurrentTime() > LeaseEndTime(); }
    bool InExtraTime() const;
    Fix64 MonthlyLandLeaseValue() const;
    // Returns the refund for giving back the lease now. It is 0 in the last month and once the lease was given back.
    // The interface must show this value.
    Fix64 LandLeaseValueRemaining() const;
    Fix64 EarlyWithdrawalBonus() const;  // for giving back the land early; only paid if anything was sold
    void RevokeLease();
    void EndNow();
    // Returns whether the level ends when its lease is over. A deep level only ends when the player ends it, and no
    // level ends while its calendar is stopped.
    bool EndsAutomatically() const { return (!IsDeepMode() || data->EndsEarly) && !data->IsTimeHeld; }
    bool UseDiamond();

    // --- Buyers and loans (LevelBuyers.cpp)
    Fix32 CompanyCurrentDeal() const { return data->CompanyCurrentDeal; }
    void CompanyTakeDeal(Company& company);
    // Returns how much the buyer reclaims for the contract's remaining months if the player leaves now.
    Fix64 CompanyDealRemaining() const;
    void SwitchCompanyProduct(Company& company);
    void TakeLoan();

    // --- For tutorials (LevelGround.cpp). Servers refuse recordings that contain these commands.
    void ResetTime() { data->CurrentTick = data->HeldTicks = 0; }  // sets nothing else back
    void SetCalendarStopped(bool isHeld);  // stops or restarts the calendar and its effects; drilling continues
    bool IsTimeHeld() const { return data->IsTimeHeld; }
    // Sets the left buyer's price curve: its mean, then an amplitude, a period and a phase for each wave.
    bool SetOilPrice(const std::vector<Fix32>& curve);
    // Lends the player money. The next purchases are paid with the borrowed money first. A negative amount takes back
    // money that wasn't spent.
    void LendMoney(Fix32 amount);

    // --- Cheats (LevelGround.cpp)
    void CheatMoney(Fix32 amount);
    void CheatOilToCompany(int companyIndex, Fix32 amount);
    void CheatGasToCompany(int companyIndex, Fix32 amount);
    void CheatShowGround();

    // --- Joints and the network (LevelNetwork.cpp, LevelWater.cpp)
    Elbow& CreateElbow(GamePosition position);
    void GetAllConnectedWellsRecursive(Elbow& elbow, bool includeClosedElbows, std::vector<Well*>& wells,
                                       std::vector<Elbow*>& elbows);
    std::vector<Well*> GetConnectedWaterWells(Elbow& elbow, bool includeClosedElbows, std::vector<Elbow*>& elbows);
    Fix64 GetWaterSupply(Elbow& elbow, Fix64& capacity);
    Fix64 GetTotalWaterInNetwork() const;
    void RemoveWaterFromNetwork(Fix64 amount, Pipe& consumer);
    void PropagateElbowUpgrades(Elbow& elbow);
    bool ToggleElbow(Elbow& elbow);

    // --- Pipes (LevelPipes.cpp)
    struct PipeEstimate {
        Fix64 Price;
        Fix64 RockCost;
        Fix64 WaterSavings;
        // The fraction of the pipe before the first hard rock; -1 if there is none.
        Fix32 HitHardRockProgress = Fix32::Neg1();
    };
    Pipe* BuyPipe(Elbow& startElbow, GamePosition target) { return BuyPipe_(startElbow, target, false); }
    Pipe* BuyPipe_(Elbow& startElbow, GamePosition target, bool nested);
    Pipe* CreatePipe_(Elbow& startElbow, GamePosition target);
    // Returns whether a pipe can be planned from `start` to `target`. Logs a warning for targets that the user
    // interface can't produce.
    bool CanBuildPipe(const Elbow& start, GamePosition target) const;
    PipeEstimate EstimatePipeBuildPrice(Elbow& startElbow, GamePosition target);
    PipeEstimate EstimatePipeUpgradePrice(Pipe& pipe);
    bool UpgradePipe(Pipe& pipe);

    // --- Heat, thermal loops, growth and spillage (LevelHeat.cpp, LevelThermal.cpp, LevelGrowth.cpp)
    void FindThermalGrowth();
    Well& CreateOilWellWithCorners(GamePosition position, Fix32 radius, Fix32 borderThickness);

    // --- Rigs (LevelRigs.cpp)
    Rig* BuyRig(Fix32 i) { return BuyRig_(i, false); }
    Rig* BuyRig_(Fix32 i, bool nested);
    Rig* CreateRig_(Fix32 i);
    bool UpgradeRigSpeed(Rig& rig);
    bool UpgradeRigDrill(Rig& rig, bool nested = false);

    // --- Silos, super silos (LevelSilos.cpp) and refineries (LevelRefineries.cpp)
    Silo* BuySilo(Fix32 i) { return BuySilo_(i, false); }
    Silo* BuySilo_(Fix32 i, bool nested);
    Silo* CreateSilo(Fix32 i);
    bool UpgradeSilo(Silo& silo);
    SuperSilo* BuySuperSilo(Silo& s1, Silo& s2);
    bool ConvertSiloToRefinery(Silo& silo);
    Refinery* CreateRefinery(Fix32 i);
    void SetRefineryEnabledState(Refinery& refinery, bool state);  // not recorded as a command
    void ToggleRefineryEnabled(Refinery& refinery);
    bool RepairRefinery(Refinery& refinery);
    void SetRefineryBoosted(Refinery& refinery, bool value);

    // --- Wagons (LevelWagons.cpp, LevelWagonTransfers.cpp, LevelWagonAI.cpp)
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
    Dowser* BuyDowser(Fix32 i);
    Dowser* CreateDowser_(Fix32 i, bool instant);
    ScannerGhost* CreateScannerGhost(GamePosition position);
    void BuyScanner();
    bool BuyScanner(GamePosition target, Fix32 stillTime);
    Scanner& CreateScanner_(GamePosition position, Fix32 stillTime);
    Mole* BuyMole(GamePosition position);
    Mole* CreateMole_(GamePosition position, bool nested);
    GamePosition FindMoleTarget(Mole& mole);

    // --- Dynamite (LevelDynamite.cpp)
    Gushmere::Dynamite* BuyDynamite(GamePosition position) { return BuyDynamite_(position, false); }
    Gushmere::Dynamite* BuyDynamite_(GamePosition position, bool nested);
    Gushmere::Dynamite* CreateDynamite_(GamePosition position);
    std::vector<int> ExplodeDynamite(GamePosition position, bool& hitHardRock);

    // --- Recording (LevelRecording.cpp)
    void StoreReplay(CommandIDs commandID, int objectIndex, std::vector<Fix32> arguments = {});
    // Records pending wagon commands. Must be called before a recording is saved or sent.
    void StoreWagonAssignmentCommands();

    // --- Events, raised inside the tick or command that causes them
    template <class Args>
    using LevelEvent = Base::Event<Level, Args>;
    LevelEvent<EventArgs::ElbowEventArgs> ElbowCreated;
    LevelEvent<EventArgs::DynamiteEventArgs> DynamiteCreated;
    LevelEvent<EventArgs::RefineryEventArgs> RefineryCreated;
    // Never raised, because refineries are converted from silos, not bought.
    LevelEvent<EventArgs::RefineryPurchaseEventArgs> RefineryBought;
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

    // These functions are the steps of creating a level.
    void StartRecording();
    void StartStats();
    void PrepareDeepMode();
    void ConnectCompanies();
    void UncoverStartingFinds();
    void SendWaterMole();

    // The following functions are the steps of a tick.
    void PreventTimeOverflow();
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
    Fix32 CompanyDealIn(int month) const;
    void RefundCompany();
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
    bool UnloadWagon(Wagon& wagon);
    bool WharfWagon(Wagon& wagon);

    // The reasons why a drill can't continue. The functions below are implemented in LevelWater, LevelPipes, LevelFlow,
    // LevelDrilling and LevelGrowth.
    struct DrillObstacles {
        bool Artifact = false;
        bool Diamond = false;
        bool Gem = false;
        bool Rock = false;
        bool Lava = false;
        bool Price = false;  // whether the player can't afford the next step
        bool Any() const { return Artifact || Diamond || Gem || Rock || Lava || Price; }
    };
    void MarkWaterPaths(int unreached, Pipe& consumer);
    Pipe& AddPipe(Elbow& start, Elbow& end);
    void AddPipeExpense(Fix64 price, Fix32 depth);
    Fix64 WaterSaving(Fix32 unitPrice, Fix32 step, Fix32 length, Fix32 share) const;
    void RemoveWrecks();
    bool UpdateFlows();
    void MoveFluids();
    Container ElbowCapacity() const;
    void ReadTransferLimits();
    void CountFlow(const Pipe& pipe, Fluid fluid, int sign);
    void ScaleFlows(const Elbow& elbow, Fluid fluid, bool entering, Fix64 scale);
    void LimitEnteringFlows();
    void LimitLeavingFlows();
    void ConductHeat();
    void HandleDrillProgress(Pipe& pipe, bool isStart, Fix64& networkWater);
    void FinishPipe(Pipe& pipe, Elbow& from, Elbow& to);
    void StopDrilling(Pipe& pipe, bool isStart, GamePosition position, const DrillObstacles& obstacles);
    static Fix64 DivideWaterSaving(const Pipe& pipe, Pipe* startPart, Pipe* endPart);
    std::pair<Pipe*, Fix64> CreatePartAsPipe(Pipe& pipe, PipeEnd end, Fix32 t);
    Fix64 ElbowFloodFillCleanup(Elbow& elbow);
    Elbow* FindHeatGrowthConverter(const Well& well);
    void GrowWell(Well& well, Fix32 growth, bool byHeat);
    bool CoversJoint(const Well& well, const std::vector<GamePosition>& corners, Fix32 radius,
                     bool ignoresOwnPipes) const;
    bool MeetsOtherWell(const Well& well, const std::vector<GamePosition>& corners, Fix32 radius) const;
    bool ReachesLava(const Well& well, Fix32 radius) const;
    mutable NetworkScratch network;

    void FinishMole(Mole& mole);
    void PickUpFinds(Mole& mole);
    void MoveDynamite(Gushmere::Dynamite& dynamite);
    GamePosition RandomCellNear(GamePosition position);  // the next digging target of a mole or a dynamite carrier
    static GamePosition MoveTowards(GamePosition position, GamePosition goal, Fix32 step);

    // The result of a refused command. It converts to false and to a null pointer.
    struct Refusal {
        operator bool() const { return false; }
        template <class T>
        operator T*() const {
            return nullptr;
        }
    };
    // Refuses a command. During normal play, only returns Refusal. During a replay it throws, because a valid recording
    // contains only commands that were possible.
    template <class Exception>
    Refusal Refuse(const Exception& why) const {
        if (IsReplay) throw why;
        return {};
    }
    // Deducts the price and records the expense: Pay(price, &LevelStats::SpentOnSilo). If the expense is recorded
    // separately for each tier, pass the tier as well.
    template <class... Entry>
    Fix64 Pay(Fix64 price, Entry... entry) {
        data->Money -= price;
        if constexpr (sizeof...(entry) > 0) AddExpense(entry..., price);
        return price;
    }
    Refusal RefuseDowserAt(Fix32 i) const;
    void ReportPurchase(GamePosition position, Fix64 moneySpent);
    // Adds an expense to the given entry and to the day's spendings, if the day is part of the statistics.
    void AddExpense(Fix64 LevelStats::*entry, Fix64 price);
    void AddExpense(LevelStats::Series LevelStats::*entries, int tier, Fix64 price);
    Fix64 TakeOwnPart(Fix64 price);
    // Adds an expense to the statistics of a deep level's layer.
    void AddDeepExpense(Fix64 CheckpointStats::*entry, Fix32 depth, Fix64 price);
    size_t GetStatisticsDay() const;  // the current day's index in the statistics

    // Everything that affects the course of a level is in `data`. All other members can be derived from it and the
    // rules.
    std::unique_ptr<LevelData> data;
    LevelConfig config;
    int totalDays = 0;
    Fix32 dayDuration;
    Fix64 ticksPerMonth;
    Date currentDate;
    int currentDay = 0;
};

}  // namespace Gushmere
