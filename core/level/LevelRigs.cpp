/*
 * Decides where buildings and wagons fit, and sells rigs and their upgrades. Each command first
 * checks that it is accepted, affordable and possible, and is then recorded for the replay before
 * money is taken and the level changes. Speed tier and drill are stored in the rig's elbow, so the
 * upgrades change the elbow and then propagate the change. BuyRig_ builds the rig through
 * CreateRig_, which installs a free drill through UpgradeRigDrill if drills cost nothing.
 */
#include <algorithm>

#include "base/Log.hpp"
#include "core/level/Level.hpp"

namespace Gushmere {

// Returns whether a building fits at this position. Only its centre must lie within the level, so it may extend beyond
// the edge.
bool BuildingFits(const LevelData& data, const LevelConfig& config, Fix32 i, Fix32 halfWidth, const void* leaving) {
    // Returns whether the new building overlaps none of these buildings. They may touch.
    const auto isFree = [&](const auto& buildings, Fix32 half) {
        return std::ranges::none_of(buildings, [&](const auto& one) {
            // Buildings are compared by address, so `leaving` must point to the element in the
            // level's own list, not to a copy. Null matches no building.
            if (&one == leaving) return false;
            // Only types that have a `Converted` field are tested for it. A converted building no
            // longer takes up space.
            if constexpr (requires { one.Converted; }) {
                if (one.Converted) return false;
            }
            // With half widths of 5 and 3, a distance of 8 is free and 7.9 is not.
            return Fix32::Abs(one.Position - i) < halfWidth + half;
        });
    };
    return InBounds(config, i) && isFree(data.Silos, config.SiloHalfWidth) && isFree(data.Rigs, config.RigHalfWidth) &&
           isFree(data.SuperSilos, config.SuperSiloHalfWidth) && isFree(data.Companies, config.CompanyHalfWidth) &&
           isFree(data.Refineries, config.RefineryHalfWidth);
}

// Only companies block a wagon, and only near their centre: with a CompanyHalfWidth of 20, a wagon
// fits at a distance of 10 but not at 9.
bool WagonFits(const LevelData& data, const LevelConfig& config, Fix32 i) {
    return InBounds(config, i) &&
           std::none_of(data.Companies.begin(), data.Companies.end(), [&](const Company& company) {
               return Fix32::Abs(company.Position - i) < config.CompanyHalfWidth / 2;
           });
}

Fix32 GetRigSpeedUpgradePrice(const LevelConfig& config, const Rig& rig) {
    return config.RigSpeedPrice.Empty() ? Fix32::Zero() : config.RigSpeedPrice.AtOrLast(rig.Elbow().SpeedTier);
}

Rig* Level::BuyRig_(Fix32 i, bool nested) {
    if (!AcceptsCommand(CommandIDs::BUYRIG)) return nullptr;
    if (!CanAffordRig(*data, config))
        return Refuse(CouldNotAffordException("Could not afford to buy rig while we are playing a replay"));
    // This must be tested before anything is recorded or paid, because CreateRig_ returns null if
    // the rig doesn't fit, and its result is dereferenced below.
    if (!RigFits(*data, config, i)) return nullptr;
    if (!nested) StoreReplay(CommandIDs::BUYRIG, -1, {i});
    const Fix64 price(config.RigPrice);
    // The statistics contain the full price, even if the player already owned the rig and pays nothing now.
    AddExpense(&LevelStats::SpentOnRig, price);
    const bool isOwned = data->OwnedRigs > 0;
    if (isOwned) --data->OwnedRigs;
    // With a price of 500 and 2 owned rigs, the count falls to 1 and 0 is reported as spent, while
    // RigBought still receives 500.
    const Fix64 moneySpent = isOwned ? Fix64() : Pay(price);
    Rig& rig = *CreateRig_(i);
    if (RigBought) RigBought.Raise(*this, {rig, price});
    ReportPurchase({rig.Position, Fix32::Zero()}, moneySpent);
    return &rig;
}

Rig* Level::CreateRig_(Fix32 i) {
    if (!RigFits(*data, config, i)) return nullptr;
    // The count before adding is the new rig's position in the list. The elbow and the rig refer
    // to each other by such indices.
    const int index = data->Rigs.Count();
    Rig& rig = data->Rigs.Add(*this, i, index);
    Elbow& elbow = CreateElbow({i, Fix32::Zero()});
    elbow.RigIndex = index;
    elbow.DrillerRigIndex = index;
    elbow.Finish();
    if (IsDeepMode()) elbow.Closed = true;
    rig.ElbowIndex = elbow.index;
    if (RigCreated) RigCreated.Raise(*this, {rig});
    // This must follow the linking above, because the upgrade reaches the elbow through the rig.
    // It is nested, so the free drill isn't recorded as a command of its own.
    if (config.RigDrillPrice == 0) UpgradeRigDrill(rig, true);
    return &rig;
}

bool Level::UpgradeRigSpeed(Rig& rig) {
    if (RigIsMaxSpeedTier(config, rig) || !AcceptsCommand(CommandIDs::UPGRADERIGSPEED)) return false;
    if (!CanAffordRigSpeedUpgrade(*data, config, rig))
        return Refuse(InvalidReplayActionException("Could not afford to buy rig speed upgrade."));
    Elbow& elbow = rig.Elbow();
    StoreReplay(CommandIDs::UPGRADERIGSPEED, rig.index);
    // The price and the statistics entry both use the old tier, so the tier may only rise
    // afterwards.
    const Fix64 price =
        Pay(Fix64(GetRigSpeedUpgradePrice(config, rig)), &LevelStats::SpentOnSpeedUpgrade, elbow.SpeedTier);
    ++elbow.SpeedTier;
    if (elbow.ElbowSpeedUpgraded) elbow.ElbowSpeedUpgraded.Raise(*this, {elbow});
    PropagateElbowUpgrades(elbow);
    if (rig.RigBoughtSpeedUpgrade) rig.RigBoughtSpeedUpgrade.Raise(*this, {rig, price});
    return true;
}

bool Level::UpgradeRigDrill(Rig& rig, bool nested) {
    if (!RigDrillUpgradeAvailable(config, rig) || !AcceptsCommand(CommandIDs::UPGRADERIGDRILL)) return false;
    if (!CanAffordRigDrillUpgrade(*data, config)) {
        constexpr Base::Log log("Level");
        log.Warn("Could not afford rig drill upgrade (${}/${}).", data->Money.ToString(),
                 config.RigDrillPrice.ToString());
        // The free drill of a new rig may be refused because of debts. This isn't an error in a replay, because the
        // same happened when the level was recorded.
        if (nested) return false;
        return Refuse(InvalidReplayActionException("Could not afford to buy drill upgrade."));
    }
    Elbow& elbow = rig.Elbow();
    if (!nested) StoreReplay(CommandIDs::UPGRADERIGDRILL, rig.index);
    const Fix64 price = Pay(Fix64(config.RigDrillPrice), &LevelStats::SpentOnDrillUpgrade);
    elbow.HasDrill = true;
    if (elbow.ElbowDrillUpgraded) elbow.ElbowDrillUpgraded.Raise(*this, {elbow});
    PropagateElbowUpgrades(elbow);
    if (rig.RigBoughtDrillUpgrade) rig.RigBoughtDrillUpgrade.Raise(*this, {rig, price});
    return true;
}

}  // namespace Gushmere
