/*
 * Buys, creates and upgrades wagons and decides which of them serve the rig, the left company or
 * the right company. An assignment command picks one wagon by ranking those with a suitable
 * operation according to their load, then changes its operation and raises an event. Commands
 * given for a company are collected in WagonAssignments, where repeats in a row share one entry.
 * Purchases run their checks first, then store the replay command, pay, change the level and raise
 * events, in that order.
 */
#include <algorithm>
#include <stdexcept>

#include "core/level/Level.hpp"

namespace Gushmere {

namespace {

// Returns the wagon with the highest rank among those with the given operation. If several are equal, returns the
// first.
template <class Rank>
Wagon* Greatest(ObjectList<Wagon>& wagons, WagonOperation operation, Rank rank) {
    // Stays null if no wagon has this operation, so callers must check the result. The test for
    // null also keeps rank from being called without a best wagon.
    Wagon* best = nullptr;
    for (Wagon& wagon : wagons)
        if (wagon.Operation() == operation && (!best || rank(wagon) > rank(*best))) best = &wagon;
    return best;
}

int CountOperating(const ObjectList<Wagon>& wagons, WagonOperation operation) {
    int count = 0;
    for (const Wagon& wagon : wagons) count += wagon.Operation() == operation;
    return count;
}

CommandIDs AssignmentCommand(int companyIndex, Level::WagonCompanyAction action) {
    const bool more = action == Level::WagonCompanyAction::More;
    if (companyIndex == 0) return more ? CommandIDs::WAGONOPERATELEFTMORE : CommandIDs::WAGONOPERATELEFTLESS;
    return more ? CommandIDs::WAGONOPERATERIGHTMORE : CommandIDs::WAGONOPERATERIGHTLESS;
}

}  // namespace

Fix32 WagonUpgradePrice(const LevelData& data, const LevelConfig& config) {
    return config.WagonUpgradePrice.Empty() ? Fix32::Zero() : config.WagonUpgradePrice.AtOrLast(data.WagonTier);
}

// Throws for any index other than 0 and 1, which would otherwise map to None and count the wagons
// that have no duty.
int WagonsOperating(const LevelData& data, const Company& company) {
    const int index = CompanyIndex(data, company);
    if (index != 0 && index != 1)
        throw std::invalid_argument("Undefined behaviour when more than two companies exist.");
    return CountOperating(data.Wagons, GetCompanyOperation(index));
}

WagonOperation GetCompanyOperation(int companyIndex) {
    return companyIndex == 0 ? WagonOperation::Left : companyIndex == 1 ? WagonOperation::Right : WagonOperation::None;
}

WagonOperation ReverseWagonOperation(WagonOperation operation) {
    switch (operation) {
        case WagonOperation::Rig:
            return WagonOperation::Rig;
        case WagonOperation::Left:
            return WagonOperation::Right;
        case WagonOperation::Right:
            return WagonOperation::Left;
        default:
            return WagonOperation::None;
    }
}

// The pairs are compared by their first value, and the second one breaks ties. If only oil is
// wanted, a wagon with 50 oil and no petrol beats one with 50 oil and 10 petrol, because 0 is
// greater than -10.
Wagon* FullestWagonOperating(LevelData& data, WagonOperation operation, bool targetOil, bool targetPetrol) {
    return Greatest(data.Wagons, operation, [=](const Wagon& wagon) {
        const auto& [oil, gas, water, petrol] = wagon.Supply;
        return !targetOil ? std::pair(petrol, -oil) : std::pair(oil, targetPetrol ? petrol : -petrol);
    });
}

// Returns the wagon with the given duty that can deliver the least to the buyer: one with the wrong load if possible,
// otherwise the emptiest.
Wagon* EmptiestWagonOperating(LevelData& data, WagonOperation operation, bool targetOil, bool targetPetrol) {
    // For a buyer of petrol only, the most oil wins and then the least petrol. A wagon with 20 oil
    // and 5 petrol is therefore chosen before an empty one. If both products are wanted, the least
    // petrol decides, then the least oil.
    return Greatest(data.Wagons, operation, [=](const Wagon& wagon) {
        const auto& [oil, gas, water, petrol] = wagon.Supply;
        return !targetOil ? std::pair(oil, -petrol) : std::pair(targetPetrol ? -petrol : petrol, -oil);
    });
}

Wagon* EmptiestPetrolWagonOperating(LevelData& data, WagonOperation operation) {
    return Greatest(data.Wagons, operation, [](const Wagon& wagon) { return -wagon.Supply.Petrol; });
}

Wagon* Level::BuyWagon(Fix32 i) {
    if (!AcceptsCommand(CommandIDs::BUYWAGON)) return nullptr;
    if (!CanAffordWagon(*data, config))
        return Refuse(CouldNotAffordException("Could not afford to buy wagon while we are playing a replay"));
    // CreateWagon makes the same checks and returns null if they fail. They have to pass here,
    // before the command is stored and paid for, because its result is dereferenced below.
    if (!WagonFits(*data, config, i) || WagonLimitReached(*data, config)) return nullptr;
    StoreReplay(CommandIDs::BUYWAGON, -1, {i});
    const Fix64 price = Pay(Fix64(config.WagonPrice), &LevelStats::SpentOnWagon);
    Wagon& wagon = *CreateWagon(i);
    if (WagonBought) WagonBought.Raise(*this, {wagon, price});
    ReportPurchase({wagon.Position, Fix32::Zero()}, price);
    return &wagon;
}

Wagon* Level::CreateWagon(Fix32 i) {
    if (!WagonFits(*data, config, i) || WagonLimitReached(*data, config)) return nullptr;
    Wagon& wagon = data->Wagons.Add(*this, i);
    // Drawn after the checks, so a refused wagon doesn't use the level's random generator.
    wagon.Offset = data->Random.Range(-config.WagonMaxOffset, config.WagonMaxOffset);
    wagon.LastGoalChange = config.WagonAIInterval * 2;  // lets the wagon choose a target in its first tick
    if (WagonCreated) WagonCreated.Raise(*this, {wagon});
    return &wagon;
}

bool Level::BuyWagonUpgrade() {
    if (HasMaxWagonTier(*data, config) || !AcceptsCommand(CommandIDs::UPGRADEWAGONS)) return false;
    if (!CanAffordWagonUpgrade(*data, config))
        return Refuse(CouldNotAffordException("Could not afford to upgrade wagon while we are playing a replay"));
    StoreReplay(CommandIDs::UPGRADEWAGONS, -1);
    // Must come before the tier is raised, because both the price and the tier passed to Pay are
    // those of the current tier.
    const Fix64 price = Pay(Fix64(WagonUpgradePrice(*data, config)), &LevelStats::SpentOnWagonUpgrade, data->WagonTier);
    ++data->WagonTier;
    if (WagonsUpgraded) WagonsUpgraded.Raise(*this, {price});
    return true;
}

// Returns whether the player can give this wagon command now. At most two different wagon commands are possible in one
// tick, but each can be repeated. Replays have no such limit, because recordings can contain more.
bool Level::CanAssignWagon(const Company& company, WagonCompanyAction action) const {
    if (!company.BuysOil() && !company.BuysPetrol()) return false;
    // Compares with the last entry only. After More and then Less for the same company, Less can
    // be repeated, but another More is refused.
    return IsReplay || WagonAssignments.size() < 2 ||
           WagonAssignments.back().CommandID == AssignmentCommand(CompanyIndex(*data, company), action);
}

void Level::SetWagonCompanyTask(Company& company, WagonCompanyAction action) {
    if (!CanAssignWagon(company, action)) throw std::runtime_error("Trying to add wagon assignment past limit");
    SetWagonCompanyTask_(company, action, false);
}

// Returns silently where SetWagonCompanyTask would throw for a company that buys nothing. A nested
// call changes the wagon without recording a command, for use inside a larger operation.
void Level::SetWagonCompanyTask_(Company& company, WagonCompanyAction action, bool nested) {
    if (!company.BuysOil() && !company.BuysPetrol()) return;
    if (IsBoardedUp(*data, company) || !AcceptsCommand(CommandIDs::BATCHASSIGNWAGONS)) return;
    const int index = CompanyIndex(*data, company);
    const WagonOperation own = GetCompanyOperation(index);
    Wagon* wagon = nullptr;
    if (action == WagonCompanyAction::Less) {
        wagon = EmptiestWagonOperating(*data, own, company.BuysOil(), company.BuysPetrol());
    } else if (action == WagonCompanyAction::More) {
        wagon = FullestWagonOperating(*data, WagonOperation::Rig, company.BuysOil(), company.BuysPetrol());
        // Takes a wagon from the other company only when none is on rig duty, so that its
        // deliveries aren't disturbed without need.
        if (!wagon)
            wagon = FullestWagonOperating(*data, ReverseWagonOperation(own), company.BuysOil(), company.BuysPetrol());
    }
    if (!wagon) return;
    // Recorded only once a wagon has been found, so a command without effect doesn't use up one of
    // the two entries. It comes before the change because it can throw, and the wagon then keeps
    // its operation.
    if (!nested) AddWagonAssignment(AssignmentCommand(index, action));
    wagon->SetOperation(action == WagonCompanyAction::More ? own : WagonOperation::Rig);
    if (WagonOperationChanged) WagonOperationChanged.Raise(*this, {*wagon});
}

void Level::AddWagonAssignment(CommandIDs commandID) {
    // More, More, Less for one company becomes two entries with the counts 2 and 1. Merging comes
    // before the limit check, so a repeat of the last command is accepted even when both entries
    // are taken.
    if (!WagonAssignments.empty() && WagonAssignments.back().CommandID == commandID) {
        ++WagonAssignments.back().Count;
        return;
    }
    if (WagonAssignments.size() >= 2 && !IsReplay)
        throw std::runtime_error("Trying to add wagon assignment past limit");
    WagonAssignments.push_back({commandID, 1});
}

// A count of zero or less does nothing.
void Level::SetWagonCompanyTaskBatch(Company& company, WagonCompanyAction action, int count) {
    // Each command moves one wagon. Stops after as many commands as there are wagons, because further ones would have
    // no effect.
    for (int i = std::min(count, WagonCount(*data)); i > 0; --i) SetWagonCompanyTask_(company, action, false);
}

void Level::UnassignWagonsFromCompany(Company& company) {
    // The count is read once, before the loop. Each successful step turns one wagon over to rig
    // duty, so reading it again each time would end the loop too early.
    for (int i = CountOperating(data->Wagons, GetCompanyOperation(CompanyIndex(*data, company))); i > 0; --i)
        SetWagonCompanyTask_(company, WagonCompanyAction::Less, true);
}

}  // namespace Gushmere
