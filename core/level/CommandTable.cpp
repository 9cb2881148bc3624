/*
 * Carries out recorded commands by looking them up in a constant table. Each row names the list
 * that the object index refers to, the number of arguments, a refusal message and a function
 * pointer that makes the call on Level. IssueCommand checks the index and the argument count
 * against the row before it calls the pointer, because the row functions read them directly.
 * IsOffered and HasButton answer from the same rows. The rows must stay sorted by id, since
 * FindCommand uses a binary search.
 */
#include "core/level/CommandTable.hpp"

#include <algorithm>
#include <array>

#include "core/level/Level.hpp"

namespace Gushmere {
namespace {

using Action = Level::WagonCompanyAction;
using Object = CommandObject;

GamePosition PositionOf(const LevelCommand& command) { return {command.Arguments[0], command.Arguments[1]}; }
// Arguments are fixed-point numbers even where a whole number is meant. Rounding goes down, not
// towards zero: 2.75 becomes 2 and -0.5 becomes -1.
int GetIntArgument(const LevelCommand& command, size_t index) { return Fix32::FloorToInt(command.Arguments[index]); }
bool GetFlag(const LevelCommand& command) { return command.Arguments[0] != Fix32::Zero(); }

// Company is an index into the level's Companies: 0 for the left one and 1 for the right one, as
// in the deal, product and cheat rows.
struct WagonDuty {
    int Company;
    Action Kind;
};
WagonDuty GetWagonDuty(CommandIDs id) {
    switch (id) {
        case CommandIDs::WAGONOPERATELEFTMORE:
            return {0, Action::More};
        case CommandIDs::WAGONOPERATELEFTLESS:
            return {0, Action::Less};
        case CommandIDs::WAGONOPERATERIGHTMORE:
            return {1, Action::More};
        case CommandIDs::WAGONOPERATERIGHTLESS:
            return {1, Action::Less};
        // Action::None marks an id that isn't a wagon order. The 0 beside it has no meaning, so
        // test Kind before using Company.
        default:
            return {0, Action::None};
    }
}

[[noreturn]] void ThrowNotImplemented(CommandIDs id) {
    throw NotImplementedException("Replay command with id " + CommandName(id) + " not implemented.");
}

bool ExecuteWagonDuty(Level& level, const LevelCommand& command) {
    const WagonDuty duty = GetWagonDuty(command.CommandID);
    level.SetWagonCompanyTask(level.Data().Companies[duty.Company], duty.Kind);
    return true;
}

// The first argument is itself the number of one of the four wagon commands and selects company
// and action; the number of WAGONOPERATERIGHTLESS, for example, gives company 1 and Action::Less.
// The second argument goes to the level as a whole number.
bool AssignWagons(Level& level, const LevelCommand& command) {
    const WagonDuty duty = GetWagonDuty(static_cast<CommandIDs>(GetIntArgument(command, 0)));
    // Without this test, an unrelated id would reach the level as a task for company 0.
    if (duty.Kind == Action::None) ThrowNotImplemented(command.CommandID);
    level.SetWagonCompanyTaskBatch(level.Data().Companies[duty.Company], duty.Kind, GetIntArgument(command, 1));
    return true;
}

// Adapts a call whose answer doesn't count to the signature of CommandRow::Issue. Do is a template
// parameter because the table stores plain function pointers, which can't carry captured state.
template <auto Do>
bool Done(Level& level, const LevelCommand& command) {
    Do(level, command);
    return true;
}
// Turns the level's answer into success or refusal: a null pointer or false becomes false. A row
// that uses it needs a refusal message, from which IssueCommand builds its exception.
template <auto Do>
bool Asked(Level& level, const LevelCommand& command) {
    return static_cast<bool>(Do(level, command));
}

template <int Company>
constexpr auto TakeDeal = [](Level& l, const LevelCommand&) { l.CompanyTakeDeal(l.Data().Companies[Company]); };
template <int Company>
constexpr auto SwitchProduct =
    [](Level& l, const LevelCommand&) { l.SwitchCompanyProduct(l.Data().Companies[Company]); };
template <int Company>
constexpr auto CheatOil = [](Level& l, const LevelCommand& c) { l.CheatOilToCompany(Company, c.Arguments[0]); };
template <int Company>
constexpr auto CheatGas = [](Level& l, const LevelCommand& c) { l.CheatGasToCompany(Company, c.Arguments[0]); };

// Returns the object that a command refers to. The caller has checked the index.
Rig& RigOf(Level& l, const LevelCommand& c) { return l.Data().Rigs[c.ObjectIndex]; }
// Each accessor must match the CommandObject in its row, because IssueCommand checks the index
// against the list named there. A row with Object::Rig that called SiloOf could read past the end
// of the silos.
Silo& SiloOf(Level& l, const LevelCommand& c) { return l.Data().Silos[c.ObjectIndex]; }
Elbow& ElbowOf(Level& l, const LevelCommand& c) { return l.Data().Elbows[c.ObjectIndex]; }
Pipe& PipeOf(Level& l, const LevelCommand& c) { return l.Data().Pipes[c.ObjectIndex]; }
Refinery& RefineryOf(Level& l, const LevelCommand& c) { return l.Data().Refineries[c.ObjectIndex]; }

// --- Conditions under which the rules offer a command
bool IsOnLand(const LevelConfig& rules) { return !rules.IsDeepMode; }
// A price of zero switches moles off instead of making them free.
bool HasMoles(const LevelConfig& rules) { return rules.MolePrice > Fix32::Zero(); }
bool HasScanners(const LevelConfig& rules) { return rules.ScannerBasePrice > Fix32::Zero(); }
bool HasFasterRigs(const LevelConfig& rules) { return !rules.RigSpeedPrice.Empty(); }
bool HasBetterWagons(const LevelConfig& rules) { return !rules.WagonUpgradePrice.Empty(); }
// A single unit price leaves nothing to upgrade to, so the offer starts at two prices.
bool HasWiderPipes(const LevelConfig& rules) { return !rules.IsDeepMode && rules.PipeUnitPrice.Count() > 1; }
bool HasBuyersDeals(const LevelConfig& rules) { return rules.CompanyDealStart > Fix32::Zero(); }

// The macro's text becomes the body of a lambda, so rows must call the level l and the command c.
// Commas are fine inside parentheses, but one outside them, as between template arguments, would
// split the macro's argument.
#define DO(call) Done<[](Level& l, [[maybe_unused]] const LevelCommand& c) { call; }>
#define ASK(call) Asked<[](Level& l, [[maybe_unused]] const LevelCommand& c) { return call; }>
// Fills a row's first two fields from one word, so that they can't disagree: ID(BUYRIG) gives
// CommandIDs::BUYRIG and "BUYRIG".
#define ID(name) CommandIDs::name, #name

// clang-format off
constexpr std::array Table{
    CommandRow{ID(REVOKELEASE), Object::None, 0, nullptr, DO(l.RevokeLease())},
    CommandRow{ID(ENDLEVEL), Object::None, 0, nullptr, DO(l.EndNow())},
    CommandRow{ID(TAKELOAN), Object::None, 0, nullptr, DO(l.TakeLoan()), nullptr, CommandButton::OnLand},
    CommandRow{ID(BUYDOWSER), Object::None, 1, "BuyDowser returned null in a replay", ASK(l.BuyDowser(c.Arguments[0])), IsOnLand},
    CommandRow{ID(BUYRIG), Object::None, 1, "BuyRig returned null in a replay", ASK(l.BuyRig(c.Arguments[0]))},
    CommandRow{ID(UPGRADERIGDRILL), Object::Rig, 0, "UpgradeRigDrill returned false in a replay", ASK(l.UpgradeRigDrill(RigOf(l, c))), RigDrillUpgradeUnlocked},
    CommandRow{ID(UPGRADERIGSPEED), Object::Rig, 0, "UpgradeRigSpeed returned false in a replay", ASK(l.UpgradeRigSpeed(RigOf(l, c))), HasFasterRigs},
    CommandRow{ID(BUYWAGON), Object::None, 1, "BuyWagon returned null in a replay", ASK(l.BuyWagon(c.Arguments[0])), IsOnLand},
    CommandRow{ID(WAGONOPERATELEFTMORE), Object::None, 0, nullptr, ExecuteWagonDuty},
    CommandRow{ID(WAGONOPERATELEFTLESS), Object::None, 0, nullptr, ExecuteWagonDuty},
    CommandRow{ID(WAGONOPERATERIGHTMORE), Object::None, 0, nullptr, ExecuteWagonDuty},
    CommandRow{ID(WAGONOPERATERIGHTLESS), Object::None, 0, nullptr, ExecuteWagonDuty},
    CommandRow{ID(UPGRADEWAGONS), Object::None, 0, "BuyWagonUpgrade returned false in a replay", ASK(l.BuyWagonUpgrade()), HasBetterWagons},
    CommandRow{ID(BATCHASSIGNWAGONS), Object::None, 2, nullptr, AssignWagons},
    CommandRow{ID(BUYSILO), Object::None, 1, "BuySilo returned null in a replay", ASK(l.BuySilo(c.Arguments[0])), IsOnLand},
    CommandRow{ID(UPGRADESILO), Object::Silo, 0, "UpgradeSilo returned false in a replay", ASK(l.UpgradeSilo(SiloOf(l, c)))},
    CommandRow{ID(BUYSUPERSILO), Object::Silo, 1, "BuySuperSilo returned null in a replay", ASK(l.BuySuperSilo(SiloOf(l, c), l.Data().Silos[GetIntArgument(c, 0)])), SuperSiloAvailable},
    CommandRow{ID(BUYPIPE), Object::Elbow, 2, "BuyPipe returned null in a replay", ASK(l.BuyPipe(ElbowOf(l, c), PositionOf(c)))},
    CommandRow{ID(UPGRADEPIPE), Object::Pipe, 0, "UpgradePipe returned false in a replay", ASK(l.UpgradePipe(PipeOf(l, c))), HasWiderPipes},
    CommandRow{ID(TOGGLEELBOW), Object::Elbow, 0, "ToggleElbow returned false in a replay", ASK(l.ToggleElbow(ElbowOf(l, c))), ElbowToggleAvailable},
    CommandRow{ID(CREATESCANNERGHOST), Object::None, 2, "CreateScannerGhost returned null in a replay", ASK(l.CreateScannerGhost(PositionOf(c))), HasScanners},
    CommandRow{ID(BUYSCANNER), Object::None, 3, "BuyScanner returned false in a replay", ASK(l.BuyScanner(PositionOf(c), c.Arguments[2])), HasScanners},
    CommandRow{ID(BUYMOLE), Object::None, 2, "BuyMole returned null in a replay", ASK(l.BuyMole(PositionOf(c))), HasMoles},
    CommandRow{ID(USEDIAMOND), Object::None, 0, "UseDiamond returned false in a replay", ASK(l.UseDiamond())},
    CommandRow{ID(COMPANYDEALLEFT), Object::None, 0, nullptr, Done<TakeDeal<0>>, HasBuyersDeals},
    CommandRow{ID(COMPANYDEALRIGHT), Object::None, 0, nullptr, Done<TakeDeal<1>>, HasBuyersDeals},
    CommandRow{ID(BUYDYNAMITE), Object::None, 2, "BuyDynamite returned null in a replay", ASK(l.BuyDynamite(PositionOf(c)))},
    CommandRow{ID(SILOTOREFINERY), Object::Silo, 0, "ConvertSiloToRefinery returned false in a replay", ASK(l.ConvertSiloToRefinery(SiloOf(l, c))), IsRefineryUnlocked},
    CommandRow{ID(REFINERYACTIVETOGGLE), Object::Refinery, 0, nullptr, DO(l.ToggleRefineryEnabled(RefineryOf(l, c)))},
    CommandRow{ID(REFINERYREPAIR), Object::Refinery, 0, "RepairRefinery returned false in a replay", ASK(l.RepairRefinery(RefineryOf(l, c)))},
    CommandRow{ID(REFINERYSETBOOSTED), Object::Refinery, 1, nullptr, DO(l.SetRefineryBoosted(RefineryOf(l, c), GetFlag(c)))},
    CommandRow{ID(SWITCHCOMPANYLEFT), Object::None, 0, nullptr, Done<SwitchProduct<0>>},
    CommandRow{ID(SWITCHCOMPANYRIGHT), Object::None, 0, nullptr, Done<SwitchProduct<1>>},
    CommandRow{ID(TOGGLE_DEEP_MODE_USING_WATER), Object::None, 1, nullptr, DO(l.SetUsingDeepModeWater(GetFlag(c)))},
    CommandRow{ID(CHEATMONEY), Object::None, 1, nullptr, DO(l.CheatMoney(c.Arguments[0])), nullptr, CommandButton::Nowhere},
    CommandRow{ID(CHEATLEFTOIL), Object::None, 1, nullptr, Done<CheatOil<0>>, nullptr, CommandButton::Nowhere},
    CommandRow{ID(CHEATRIGHTOIL), Object::None, 1, nullptr, Done<CheatOil<1>>, nullptr, CommandButton::Nowhere},
    CommandRow{ID(CHEATLEFTGAS), Object::None, 1, nullptr, Done<CheatGas<0>>, nullptr, CommandButton::Nowhere},
    CommandRow{ID(CHEATRIGHTGAS), Object::None, 1, nullptr, Done<CheatGas<1>>, nullptr, CommandButton::Nowhere},
    CommandRow{ID(CHEATGROUNDLEVEL), Object::None, 0, nullptr, DO(l.CheatShowGround()), nullptr, CommandButton::Nowhere},
    CommandRow{ID(HOLDTIME), Object::None, 1, nullptr, DO(l.SetCalendarStopped(GetFlag(c))), nullptr, CommandButton::Nowhere},
    CommandRow{ID(SETOILPRICE), Object::None, 1, "SetOilPrice returned false in a replay", ASK(l.SetOilPrice(c.Arguments)), nullptr, CommandButton::Nowhere},
    CommandRow{ID(LENDMONEY), Object::None, 1, nullptr, DO(l.LendMoney(c.Arguments[0])), nullptr, CommandButton::Nowhere},
};
// clang-format on

#undef DO
#undef ASK
#undef ID

// The switch has no default, so that compilers can warn when a new CommandObject lacks a case.
// Until it gets one, the count of 0 makes IssueCommand reject every index for it.
int ObjectCount(const LevelData& data, CommandObject object) {
    switch (object) {
        case Object::Rig:
            return data.Rigs.Count();
        case Object::Silo:
            return data.Silos.Count();
        case Object::Elbow:
            return data.Elbows.Count();
        case Object::Pipe:
            return data.Pipes.Count();
        case Object::Refinery:
            return data.Refineries.Count();
        case Object::None:
            break;
    }
    return 0;
}

}  // namespace

std::span<const CommandRow> CommandTable() { return Table; }

// Returns a pointer into the constant table, which stays valid for the whole run. A row inserted
// out of id order can hide itself or others from this search.
const CommandRow* FindCommand(CommandIDs id) {
    const auto row = std::ranges::lower_bound(Table, id, {}, &CommandRow::ID);
    // For an unknown id, lower_bound yields the next greater row or the end, hence the comparison.
    // The end test must come first, as the end can't be dereferenced.
    return row != Table.end() && row->ID == id ? &*row : nullptr;
}

bool IsOffered(const LevelConfig& config, CommandIDs command) {
    const CommandRow* row = FindCommand(command);
    return row && (!row->IsOfferedBy || row->IsOfferedBy(config));
}

bool HasButton(const LevelConfig& config, CommandIDs command) {
    if (!IsOffered(config, command)) return false;
    // FindCommand can't return null here, because IsOffered is true only for a known id.
    const CommandButton button = FindCommand(command)->Button;
    // TAKELOAN shows the difference from IsOffered: it has no condition and so is offered in deep
    // mode too, but OnLand denies it a button there. BUYDOWSER has the condition IsOnLand and
    // isn't even offered.
    return button == CommandButton::Everywhere || (button == CommandButton::OnLand && !config.IsDeepMode);
}

void IssueCommand(Level& level, const LevelCommand& command) {
    const CommandRow* row = FindCommand(command.CommandID);
    if (!row) ThrowNotImplemented(command.CommandID);
    // Rows without an object ignore the index. With three rigs, index 2 passes, while 3 and -1
    // throw before the level is changed.
    if (row->Object != CommandObject::None &&
        (command.ObjectIndex < 0 || command.ObjectIndex >= ObjectCount(level.Data(), row->Object))) {
        throw std::out_of_range("No object for " + command.ToString());
    }
    // BUYSCANNER needs 3 arguments, two for the position and one more, so a command with 2 throws
    // and one with 4 passes.
    if (static_cast<int>(command.Arguments.size()) < row->Arguments) {
        throw std::out_of_range("Too few arguments in " + command.ToString());
    }
    // Refusal is null only in rows whose function always returns true, so there is a message
    // whenever this throws.
    if (!row->Issue(level, command)) throw InvalidReplayActionException(row->Refusal);
}

}  // namespace Gushmere
