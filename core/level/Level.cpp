#include "core/level/Level.hpp"

#include "base/Log.hpp"
#include "core/level/LevelGen.hpp"

namespace Gushmere {
namespace {

// Version -1 stands for the latest rules.
int ResolveVersion(int replayVersion) { return replayVersion == -1 ? Level::LATEST_REPLAY_VERSION : replayVersion; }

int SumOfDays(const LevelConfig& config) {
    // The statistics have an entry for each day. The number of days comes from rule files and must be limited.
    constexpr int64_t mostDays = 100000;
    int64_t days = 0;
    for (const int32_t month : config.Calendar) {
        if (month < 0) throw std::invalid_argument("A month of the calendar has a negative number of days.");
        days += month;
    }
    if (days > mostDays) throw std::invalid_argument("The calendar has too many days.");
    return static_cast<int>(days);
}

// Returns the number of ticks in a month. It is rounded to 16 fraction bits like all quotients of the rules, but may
// exceed 32767.
Fix64 TicksPerMonth(const LevelConfig& config) {
    if (config.TickDelay == Fix32::Zero() || config.Calendar.Empty()) return Fix64::Zero();
    const int64_t ticks = int64_t{config.LevelDuration.m_rawValue} * Fix32::RawOne / config.TickDelay.m_rawValue;
    return Fix64::FromRaw(ticks / config.Calendar.Count() * Fix32::RawOne);
}

}  // namespace

std::unique_ptr<Level> Level::Create(const LevelConfig& config, const LevelGenConfig& genConfig,
                                     const LevelGenInput& input, std::optional<TenantLevelInput> tenantLevelInput,
                                     bool recordReplay, bool trackStats, bool skipFog, int replayVersion) {
    auto data = std::make_unique<LevelData>(config, LCPrng::GushmereClassic(input.Seed), tenantLevelInput);
    LevelGen::GenerateLevelData(*data, config, genConfig, input, ResolveVersion(replayVersion));
    return std::make_unique<Level>(std::move(data), config, recordReplay, trackStats, skipFog,
                                   ResolveVersion(replayVersion));
}

std::unique_ptr<Level> Level::Create(const LevelConfig& config, const DeepModeLevelGenConfig& genConfig,
                                     const DeepModeLevelGenInput& input,
                                     std::optional<TenantLevelInput> tenantLevelInput, bool recordReplay,
                                     bool trackStats, bool skipFog, int replayVersion) {
    auto data = std::make_unique<LevelData>(config, LCPrng::GushmereClassic(input.Seed), tenantLevelInput);
    LevelGen::GenerateDeepModeLevelData(*data, config, genConfig, input, ResolveVersion(replayVersion));
    return std::make_unique<Level>(std::move(data), config, recordReplay, trackStats, skipFog,
                                   ResolveVersion(replayVersion));
}

std::unique_ptr<Level> Level::CreateEmpty(const LevelConfig& config, const LCPrng& random,
                                          std::optional<TenantLevelInput> tenantLevelInput, bool recordReplay,
                                          bool recordStats) {
    auto data = std::make_unique<LevelData>(config, random, tenantLevelInput);
    data->Initialized = true;
    return std::make_unique<Level>(std::move(data), config, recordReplay, recordStats, false);
}

Level::Level(std::unique_ptr<LevelData> levelData, const LevelConfig& levelConfig, bool recordReplay, bool trackStats,
             bool skipFog, int replayVersion)
    : ReplayRecordingEnabled(recordReplay),
      SkipFog(skipFog),
      ReplayVersion(replayVersion),
      data(std::move(levelData)),
      config(levelConfig) {
    if (!data) throw std::invalid_argument("data");
    if (!data->Initialized) {
        throw std::invalid_argument("LevelData.Initialized flag has to be set, generate the level first");
    }
    data->Ground.SkipFog = skipFog;
    totalDays = SumOfDays(config);
    dayDuration = config.LevelDuration / totalDays;
    ticksPerMonth = TicksPerMonth(config);
    UpdateCurrentDate();
    if (recordReplay) StartRecording();
    if (trackStats) StartStats();
    if (IsDeepMode()) PrepareDeepMode();
    ConnectCompanies();
    UncoverStartingFinds();
    for (int i = 0; i < Fix32::FloorToInt(config.InstantStartingDowsers); ++i) CreateDowser_(Fix32::Zero(), true);
    if (config.FreeWaterMole > Fix32::Zero()) SendWaterMole();
    DoGroundTick();
    DoCompanyDealTick();
}

Level::~Level() = default;

void Level::PrepareDeepMode() {
    const Fix32 width = config.LevelHalfWidth;
    data->Ground.UncoverSquare({0, 50}, width, width * Fix32::Half(), Fix32(100));
    CreateRig_(Fix32::Zero());
}

void Level::ConnectCompanies() {
    for (int k = 0; k < data->Companies.Count() && k < config.CompanyElbowAvailable.Count(); ++k) {
        if (config.CompanyElbowAvailable[k] <= Fix32::Zero()) continue;
        Company& company = data->Companies[k];
        Elbow& elbow = CreateElbow({company.Position, config.CompanyElbowDistance});
        elbow.CompanyIndex = k;
        company.elbowIndex = elbow.index;
        elbow.Finish();
        data->Ground.UncoverRange(elbow.Position, config.CompanyElbowUncoverRange, config.CompanyElbowUncoverIntensity);
    }
}

void Level::UncoverStartingFinds() {
    const auto uncover = [this](const auto& finds, Fix32 radius, Fix32 intensity) {
        if (radius <= Fix32::Zero()) return;
        for (const auto& find : finds) data->Ground.UncoverRange(find.Position, radius, intensity);
    };
    uncover(data->Artifacts, config.UncoverArtifactRadius, config.UncoverArtifactIntensity);
    uncover(data->Diamonds, config.UncoverDiamondRadius, config.UncoverDiamondIntensity);
}

// Creates a mole that reveals the highest hidden water well and then stops digging.
void Level::SendWaterMole() {
    const Well* highest = nullptr;
    for (const Well& well : data->Wells) {
        if (well.Supply.Water <= 0 || !data->Ground.FogAt(well.Position)) continue;
        if (!highest || well.Position.J < highest->Position.J) highest = &well;
    }
    if (!highest) return;
    if (Mole* mole = CreateMole_(highest->Position, true)) mole->Goals = Fix32::FloorToInt(config.MoleCells);
}

void Level::DoTick() {
    if (data->Done) {
        Base::Log("Level").Warn("trying to perform a tick when done");
        return;
    }
    StoreWagonAssignmentCommands();
    const int previousMonth = currentDate.Month;
    ++data->CurrentTick;
    if (data->IsTimeHeld) ++data->HeldTicks;
    if (IsDeepMode()) PreventTimeOverflow();
    const bool isCalendarRunning = !data->IsTimeHeld || !AppliesRule(RuleChange::StoppedCalendarStopsAll);
    UpdateCurrentDate();
    for (Well& well : data->Wells) well.PreviousSupply = well.Supply;
    if (!SkipFog) DoFogClearTick();
    if (IsDeepMode()) {
        DoDepthCheckpointTick();
        for (Elbow* elbow : network.WellElbows) elbow->LastWellTransfer = Container::Empty();
    }
    DoGroundTick();
    if (isCalendarRunning) DoDebtTick();
    if (isCalendarRunning) DoCompanySwitchProductTick();
    DoCompanyPriceTick();
    DoCompanyDealTick();
    if (isCalendarRunning) DoSellCompanyGasTick();
    DoSellCompanyWaterTick();
    DoSellCompanyOilTick();
    DoSellCompanyPetrolTick();
    DoMoleTick();
    DoWagonTick();
    if (!SkipFog) {
        DoDowserTick();
        DoScannerGhostTick();
        DoScannerTick();
    }
    DoPipeTransferTick();
    DoPipeProgressTick();
    DoPipeUpgradeTick();
    DoElbowHeatTick();
    DoRigElbowTransferTick();
    DoCompanyGasTransferTick();
    for (Well& well : data->Wells) {
        if (well.Supply.Gas < well.Storage.Gas && well.Supply.Oil <= 0) well.SetHeatGrowthPossible(true);
    }
    DoElbowConverterChecks();
    DoOilConversionTick();
    if (!IsDeepMode()) DoWellTransferTick();
    if (isCalendarRunning) DoGasWellGrowthTick();
    DoSpillageTick();
    DoDynamiteTick();
    DoRefineryTick();
    DoEndGameTick(previousMonth);
    DoStatsTick();
    if (ReplayRecordingEnabled) Replay->LastTick = data->CurrentTick;
}

bool Level::AcceptsCommand(CommandIDs command) const {
    return !data->Done && (!AppliesRule(RuleChange::CommandsMustBeOffered) || IsOffered(config, command));
}

bool InBounds(const LevelConfig& config, GamePosition position) {
    return InBounds(config, position.I) && position.J >= Fix32::Zero() && position.J <= config.LevelHeight;
}

void Level::SetUsingDeepModeWater(bool newValue) {
    if (data->Money < config.ElbowWrapPrice || !AcceptsCommand(CommandIDs::TOGGLE_DEEP_MODE_USING_WATER)) return;
    StoreReplay(CommandIDs::TOGGLE_DEEP_MODE_USING_WATER, -1, {Fix32(newValue ? 1 : 0)});
    data->DeepModeUsingWater = newValue;
}

}  // namespace Gushmere
